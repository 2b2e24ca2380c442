/*
 * Builds the lint setup for JavaScript, TypeScript and Vue code, and registers a local plugin so
 * that the project's own import rule can run.
 */
import js from '@eslint/js'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'
import { importRules } from './build/importRules.js'

/**
 * Later entries override earlier ones, so the project's rules come last; an object with `ignores`
 * alone excludes those paths from every entry.
 */
export default ts.config(
  { ignores: ['dist*', 'test-results', 'android', '.cache'] },
  js.configs.recommended,
  ts.configs.recommended,
  vue.configs['flat/essential'],
  {
    languageOptions: { parserOptions: { parser: ts.parser } },
    plugins: { tillora: { rules: { imports: importRules } } },
    rules: {
      'tillora/imports': 'error',
      'no-undef': 'off', // The type check knows better.
      'vue/multi-word-component-names': 'off',
      'vue/no-v-html': 'error',
      'vue/no-undef-components': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
    },
  },
)
