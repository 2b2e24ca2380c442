import { valueAt } from '@/js/utils/valueAt'
import type { SearchListProps } from './searchTypes'

type Fields = Record<string, unknown> | null | undefined
type Paths = string | readonly string[] | undefined

const listOf = (paths: Paths) => (paths ? [paths].flat() : [])
const textOf = (value: unknown) => String(value ?? '')

export const idOf = (entity: unknown) => (entity as Fields)?.Id

/** Records without an `Id`, such as e-mail addresses, can only be told apart as objects. */
export const isSameRecord = (one: unknown, other: unknown) => (idOf(one) ?? one) === (idOf(other) ?? other)

export const displayText = (entity: unknown, paths: Paths, separators: readonly string[] = []) =>
  listOf(paths)
    .map((path, index) => (index ? separators[index - 1] || ' ' : '') + textOf(valueAt(entity, path)))
    .join('')

/** For what is typed: few people type accents, and the keyboard puts a blank behind a word that it proposes. */
export const searchable = (text: string) => text.trim().normalize('NFD').replace(/\p{M}/gu, '').toUpperCase()

export const containsTyped = (text: string | undefined, typed: string) =>
  searchable(text ?? '').includes(searchable(typed))

/** The search of a list on the device. A label carries a record's whole code or barcode: a part matches nothing. */
export function recordsContaining<T>(list: readonly T[], paths: Paths, text: string, isScanned = false) {
  const fields = [...listOf(paths).slice(0, 2), ...(isScanned ? ['CodigoBarras'] : [])]
  const comparable = isScanned ? (value: string) => value.toUpperCase() : searchable
  const wanted = comparable(text)
  const matches = (value: string) =>
    isScanned ? comparable(value) === wanted : comparable(value).includes(wanted)
  return list.filter(entity => fields.some(field => matches(textOf((entity as Fields)?.[field]))))
}

export const titleOf = <T>(entity: T, list: SearchListProps<T>) =>
  displayText(entity, list.propertyEntityShownListTitle, list.separationCharacter)

export function subtitlesOf<T>(entity: T, list: SearchListProps<T>) {
  const paths = listOf(list.propertyEntityShownListSubtitle)
  const given = list.prePropertyEntityShownListSubtitle
  const labels = given?.length === paths.length ? given : []
  return paths.map((path, index) => {
    const value = valueAt(entity, path)
    return { value, label: labels[index], text: textOf(value || '') }
  })
}

/** What the list's filter reads of a row: one line for each part, so that no match spans two. */
export function filterTextOf<T>(entity: T, list: SearchListProps<T>) {
  const subtitles = listOf(list.propertyEntityShownListSubtitle)
  const partText = (part: string) =>
    part === '.item-title'
      ? titleOf(entity, list)
      : displayText(entity, subtitles[Number(part.replace('.subtitle', ''))])
  return searchable((list.searchIn ?? ['.item-title', '.subtitle0']).map(partText).join('\n'))
}
