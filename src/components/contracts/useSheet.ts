import { shallowReactive } from 'vue'

/** A sheet keeps its record while it slides away. */
export function useSheet<Record>() {
  const sheet = shallowReactive({
    opened: false,
    record: undefined as Record | undefined,
    open: (record: Record) => void Object.assign(sheet, { record, opened: true }),
    close: () => void (sheet.opened = false),
  })
  return sheet
}
