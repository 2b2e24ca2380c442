/*
 * Cuts a list into runs of the same calendar day, with a heading for each. Sorting comes first,
 * because an entity is only compared with the last group.
 */
import dayjs from 'dayjs'
import { locale, t } from '@/js/i18n'

export interface DayGroup<Entity> {
  /** Missing on the last group, of the entities whose date cannot be read. */
  heading?: { name: string; key: string }
  item: Entity[]
}

/**
 * Later than real dates, so entities without one sort to the end.
 */
const NO_DATE = Number.MAX_SAFE_INTEGER

const dayKeyOf = (time: number) => dayjs(time).format('D/M/YYYY')

function dayNameOf(time: number) {
  if (dayjs().isSame(time, 'day')) return t('common.today').toUpperCase()
  if (dayjs().add(1, 'day').isSame(time, 'day')) return t('common.tomorrow').toUpperCase()
  return new Date(time).toLocaleDateString(locale.value, { weekday: 'long' }).toUpperCase()
}

/** Sorts the list itself by time, and cuts it into days. */
export function groupByDay<Entity>(entities: Entity[], dateOf: (entity: Entity) => unknown) {
  function timeOf(entity: Entity) {
    // dayjs takes undefined for the present moment but null for an invalid date, so a missing date
    // must become null.
    const date = dayjs((dateOf(entity) as dayjs.ConfigType) ?? null)
    return date.isValid() ? date.valueOf() : NO_DATE
  }

  const groups: DayGroup<Entity>[] = []
  for (const entity of entities.sort((a, b) => timeOf(a) - timeOf(b))) {
    const time = timeOf(entity)
    const key = time === NO_DATE ? undefined : dayKeyOf(time)
    const last = groups.at(-1)
    // Undated entities have no key, and undefined equals undefined, so they share one group.
    if (last && last.heading?.key === key) last.item.push(entity)
    else groups.push({ heading: key ? { key, name: dayNameOf(time) } : undefined, item: [entity] })
  }
  return groups
}
