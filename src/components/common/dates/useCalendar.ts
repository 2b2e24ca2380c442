import { f7 } from 'framework7-vue'
import Calendar from 'framework7/components/calendar'
import Picker from 'framework7/components/picker'
import type { Calendar as Kit } from 'framework7/types'
import { onBeforeUnmount } from 'vue'
import { shieldTaps } from '@/js/common/feedback/dialogs'
import { useKitPart } from '@/js/common/kit'
import { locale, t } from '@/js/i18n'

interface Modal {
  close: (animate: boolean) => void
  once: (event: 'closed', handler: () => void) => void
}
/** What the kit's calendar opens, and its types leave out. */
type OpenCalendar = Kit.Calendar & { closing?: boolean; modal?: Modal } & {
  [name in `${'month' | 'year' | 'time'}PickerPopover`]?: Modal
} & { [name in (typeof OPENERS)[number]]: () => void }

const OPENERS = ['openMonthPicker', 'openYearPicker', 'openTimePicker'] as const

/** Also a popover that is sliding away: the kit then still needs the calendar for it. */
const popoversOf = ({ monthPickerPopover, yearPickerPopover, timePickerPopover }: OpenCalendar) =>
  [monthPickerPopover, yearPickerPopover, timePickerPopover].filter(popover => !!popover)

/** A second one beside the first would stay on the screen. */
function openOnePopoverAtOnce(calendar: OpenCalendar) {
  for (const name of OPENERS) {
    const openPopover = calendar[name].bind(calendar)
    calendar[name] = () => void (popoversOf(calendar).length || openPopover())
  }
}

function destroyOnceClosed(calendar: OpenCalendar) {
  const [closing = calendar.opened && calendar] = popoversOf(calendar)
  if (closing) closing.once('closed', () => destroyOnceClosed(calendar))
  else calendar.destroy()
}

/** The kit's calendar, made anew for each opening, so that it always starts on what the field shows. */
export function useCalendar(on: { open?: () => void; close: (selection: Date[]) => void }) {
  useKitPart(Calendar, Picker)
  let settings: Kit.Parameters = {}
  let calendar: OpenCalendar | undefined

  function discard() {
    const old = calendar
    calendar = undefined
    if (!old) return
    old.off('close')
    for (const modal of [...popoversOf(old), old.modal]) modal?.close(false)
    destroyOnceClosed(old)
  }

  function prepare(next: Kit.Parameters) {
    discard()
    settings = next
  }

  function open(selection: Date[]) {
    if (calendar?.opened && !calendar.closing) return
    discard()
    shieldTaps() // The calendar opens under the finger, and a double tap would pick a day.
    let isPicked = false
    calendar = f7.calendar.create({
      locale: locale.value,
      openIn: 'customModal',
      closeOnSelect: true,
      closeByOutsideClick: false,
      timePickerLabel: t('common.hour'),
      timePickerPlaceholder: t('common.chooseHour'),
      ...settings,
      value: selection.map(date => new Date(date)),
      on: {
        open: () => on.open?.(),
        dayClick: () => (isPicked = true),
        // Left to itself the kit would hand the same day back without its time.
        close: closed =>
          on.close(
            isPicked || settings.timePicker ? ((closed.getValue() as Date[] | undefined) ?? []) : selection,
          ),
      },
    }) as OpenCalendar
    openOnePopoverAtOnce(calendar)
    calendar.open()
  }

  onBeforeUnmount(discard)
  return { prepare, open }
}
