/*
 * Sets up the development server, the production build and the Vitest run together. Import aliases
 * come from the TypeScript paths, the oldest supported Chrome from the shell's settings and the
 * version from the package manifest, so each is stated once.
 */
import vue from '@vitejs/plugin-vue'
import { resolve } from 'node:path'
import { defineConfig } from 'vitest/config'
import { demoErp } from './build/demoErp.ts'
import { kitPalette } from './build/kitPalette.ts'
import { kitTrim } from './build/kitTrim.ts'
import { styleSheets } from './build/styleSheets.ts'
import { textsAndIcons } from './build/textsAndIcons.ts'
import shell from './capacitor.config.ts'
import manifest from './package.json' with { type: 'json' }
import tsconfig from './tsconfig.json' with { type: 'json' }

const alias = Object.entries(tsconfig.compilerOptions.paths).map(([name, [path = '']]) => ({
  find: name.replace('/*', ''),
  replacement: resolve(path.replace('/*', '')),
}))

/**
 * `define` pastes its values in as source code, so the version needs the quotes that
 * `JSON.stringify` adds.
 */
export default defineConfig({
  plugins: [vue(), kitPalette(), kitTrim(), styleSheets(), textsAndIcons(), demoErp()],
  cacheDir: '.cache/vite',
  resolve: { alias },
  server: { watch: { ignored: ['**/dist*/**'] } }, // A build beside it would reload the page, which signs out.
  build: {
    target: [`chrome${shell.android.minWebViewVersion}`, 'firefox114', 'safari16.4'],
    chunkSizeWarningLimit: 1500, // A browser test guards the size of the start.
    rolldownOptions: { checks: { bundlerTimings: false } },
  },
  define: {
    'import.meta.env.APP_VERSION': JSON.stringify(manifest.version),
    __VUE_I18N_LEGACY_API__: false,
    __VUE_I18N_FULL_INSTALL__: false,
  },
  test: { include: ['{src,packages,shell}/**/*.test.ts'], environment: 'happy-dom', restoreMocks: true },
})
