/*
 * Checks that blanks beside French marks become non-breaking, also around a filled-in value.
 */
import { expect, it } from 'vitest'
import { addTexts, t } from '.'

it('keeps French marks on the line of their word', () => {
  addTexts({ 'es-ES': { question: 'Terminer « {name} » ?' } })
  expect(t('question', { name: 'P 1' })).toBe('Terminer «\u00A0P 1\u00A0»\u00A0?')
})
