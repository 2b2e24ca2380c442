import type { Plugin } from 'vite'

/** Each stays a file of its own, linked in this order, so that the app can switch a design off. */
const SHEETS = {
  packages: /(kit-palette\.css|\/kit\.less|@fontsource.*\.css)$/,
  'new-styles': /\/new-styles\.css$/,
  'old-styles': /\/old-styles\.css$/,
  'old-styles-classes': /\/old-styles-classes\.css$/,
  app: /\/styles\/app\.css$/,
}

const LINK = /<link rel="stylesheet".*?\/css\/([\w-]+)\..*?>/g

/** The styles of components come after them all. */
function sortLinks(html: string) {
  const names = Object.keys(SHEETS)
  const placeOf = ([, name = '']: string[]) => (names.includes(name) ? names.indexOf(name) : names.length)
  const links = [...html.matchAll(LINK)].sort((a, b) => placeOf(a) - placeOf(b))
  return html.replace(LINK, () => links.shift()?.[0] ?? '')
}

export const styleSheets = (): Plugin => ({
  name: 'style-sheets',
  config: () => ({
    build: {
      rolldownOptions: {
        output: {
          codeSplitting: {
            groups: [
              ...Object.entries(SHEETS).map(([name, test]) => ({ name, test })),
              // All the rest that the start needs comes as one file, not as a dozen.
              { name: 'start', tags: ['$initial'] },
            ],
          },
          assetFileNames: ({ names }) =>
            names[0]?.endsWith('.css') ? 'css/[name].[hash].css' : 'assets/[name]-[hash][extname]',
        },
      },
    },
  }),
  transformIndexHtml: { order: 'post', handler: sortLinks },
})
