import { f7 } from 'framework7-vue'
import Calendar from 'framework7/components/calendar'
import Picker from 'framework7/components/picker'
import type { Calendar as Kit } from 'framework7/types'
import { onBeforeUnmount } from 'vue'
import { useKitPart } from '@/js/common/kit'
import { locale, t } from '@/js/i18n'

interface Modal {
  close: (animate: boolean) => void
}
/** What the kit's calendar opens, and its types leave out. */
type Modals = Partial<Record<'modal' | `${'month' | 'year' | 'time'}PickerPopover`, Modal>>

/** The kit's calendar, made when it is first opened. It keeps its own selection until the next `prepare`. */
export function useCalendar(on: { open: () => void; close: (selection: Date[]) => void }) {
  useKitPart(Calendar, Picker)
  let settings: Kit.Parameters = {}
  let calendar: (Kit.Calendar & Modals) | undefined

  function discard() {
    const old = calendar
    calendar = undefined
    if (!old) return
    old.off('close')
    for (const modal of [old.monthPickerPopover, old.yearPickerPopover, old.timePickerPopover, old.modal])
      modal?.close(false)
    // One that is still sliding away has handlers to run.
    if (old.opened) old.once('closed', () => old.destroy())
    else old.destroy()
  }

  function prepare(next: Kit.Parameters) {
    discard()
    settings = next
  }

  function open() {
    calendar ??= f7.calendar.create({
      locale: locale.value,
      closeOnSelect: true,
      closeByOutsideClick: false,
      timePickerLabel: t('common.hour'),
      timePickerPlaceholder: t('common.chooseHour'),
      ...settings,
      on: { open: on.open, close: closed => on.close((closed.getValue() as Date[] | undefined) ?? []) },
    })
    calendar.open()
  }

  onBeforeUnmount(discard)
  return { prepare, open }
}
