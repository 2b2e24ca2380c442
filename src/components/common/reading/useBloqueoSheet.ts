import type { InfoSheetState } from '@tillora/common/infoSheetState'
import type { Bloqueo } from '@tillora/common/sujetos'
import { reactive } from 'vue'
import { t, withColon } from '@/js/i18n'
import { decidingBloqueo } from '@/js/utils/bloqueos'

/** Tells what stands against a customer or an article. `sheet` holds the props of an `InfoSheet`. */
export function useBloqueoSheet() {
  const sheet = reactive({
    opened: false,
    title: '',
    subtitle1: '',
    state: 'CAUTION' as InfoSheetState,
    onClosing: () => void (sheet.opened = false),
  })

  /** The record, unless it may not be used. */
  function admit<Item extends { Bloqueos?: Bloqueo[] | null }>(item: Item | null | undefined, kind?: string) {
    const bloqueo = item && decidingBloqueo(item)
    if (!bloqueo) return item ?? null
    sheet.title = kind ? `${withColon(kind)} ${t(bloqueo.nameKey)}` : t(bloqueo.nameKey)
    sheet.subtitle1 = bloqueo.motivo
    sheet.state = bloqueo.refuses ? 'ERROR' : 'CAUTION'
    sheet.opened = true
    return bloqueo.refuses ? null : item
  }

  return { sheet, admit }
}
