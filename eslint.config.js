import js from '@eslint/js'
import vue from 'eslint-plugin-vue'
import { readdirSync } from 'node:fs'
import ts from 'typescript-eslint'

/** From the bottom up: a layer imports only the layers before it. */
const layers = [
  { files: ['packages/common/**'], name: '@tillora/common' },
  { files: ['packages/{settings,params}/**'], name: '@tillora/(settings|params)' },
  { files: ['src/js/**'], ignores: ['src/js/router/**'], name: '@/js/(?!router)' },
  { files: ['src/composables/**'], name: '@/composables' },
  { files: ['src/components/**'], name: '@/components' },
  { files: ['src/pages/**'], name: '@/pages' },
  { files: ['src/js/router/**'], name: '@/js/router' },
]

const wrongWayFrom = level => [
  ...layers.slice(level + 1).map(({ name }) => ({ regex: `^${name}`, message: 'Imports go one way.' })),
  { regex: '^@tillora/demo-erp', message: 'The stand-in ERP is no part of the app.' },
  { regex: '^\\.\\./\\.\\./', message: 'Use an alias, so that the direction can be checked.' },
]

const forbid = (files, patterns, ignores = []) => ({
  files,
  ignores,
  rules: { 'no-restricted-imports': ['error', { patterns }] },
})

const layerRules = layers.map(({ files, ignores }, level) => forbid(files, wrongWayFrom(level), ignores))

const areaRules = readdirSync('src/components').map(area =>
  forbid(
    [`src/components/${area}/**`],
    [
      ...wrongWayFrom(layers.findIndex(({ name }) => name === '@/components')),
      { regex: `^@/components/(?!common/|${area}/)`, message: 'Areas share only what is in common.' },
    ],
  ),
)

export default ts.config(
  { ignores: ['dist*', 'test-results', 'android', '.cache'] },
  js.configs.recommended,
  ts.configs.recommended,
  vue.configs['flat/essential'],
  {
    languageOptions: { parserOptions: { parser: ts.parser } },
    rules: {
      'no-undef': 'off', // The type check knows better.
      'vue/multi-word-component-names': 'off',
      'vue/no-v-html': 'error',
      'vue/no-undef-components': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
    },
  },
  layerRules,
  areaRules,
)
