import { findRecord, sameRecord } from '@tillora/common/entidad'
import type { ListinVenta, ListinVentaLineaCustom } from '@tillora/common/sales/subasta'
import { computed, shallowRef } from 'vue'
import type { ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { callSaveSalesListing } from '@/js/services/auctions/listings'
import { entorno } from '@/js/stores/entorno'
import { hasToCheckAuthorized } from '../auctionLookups'
import { rowsOf } from '../rules/lineas'
import {
  differingFields,
  headChangedHere,
  headOf,
  mergeHead,
  missingFields,
  requestOf,
  titleOf,
  type Head,
  type ListinChange,
} from '../rules/listin'
import {
  alertNotSaved,
  changeEstado,
  findEqualListin,
  fitToOrderLine,
  isVentaOpen,
  tellOtherBuyer,
  type GoBack,
} from './listinChecks'
import type { Listines } from './useListines'

/** The save of a stored listing, as its steps hand it on. */
interface Save {
  steps: ErpSteps
  /** As the clerk saw it, and from `readNow` on as the ERP has it. */
  listin: ListinVenta
  /** Gets the listing as the ERP has it, and may give up. */
  changeOf: (stored: ListinVenta) => ListinChange | undefined | Promise<ListinChange | undefined>
  /** What the clerk has judged by. */
  judgedBy: (listin: ListinVenta) => { [name: string]: string | number | null | undefined }
  change: ListinChange
  /** The question that the clerk has said yes to. */
  agreed?: string
}

/** Gives whether the save goes on. One that does not apply lets it. */
type Step = (save: Save) => Promise<unknown>

/** The saves of a stored listing. Each is called in its turn of the queue. */
export function useListinSave(listines: Listines, goBack: GoBack) {
  const { erp, list, shown, head, position, placeOf, settleHead, reloadQuietly, readOpen } = listines
  /** The head that is on its way, also when nobody waits for it any more. */
  const sending = shallowRef<{ Id: number; head: Head }>()

  /** A save drops the lines that it lacks, and opens a closed listing again. */
  const readNow: Step = async save => {
    const { steps, listin, judgedBy } = save
    const [isOpen, now] = await Promise.all([
      isVentaOpen(steps, goBack),
      steps.onNow({ read: () => readOpen(steps, listin), shown: listin, judgedBy }),
    ])
    if (!isOpen) return false
    if (position.value < 0 && sameRecord(shown.value, listin)) await goBack()
    const change = now && (await save.changeOf(now))
    if (!change) return false
    save.listin = now
    save.change = change
    return true
  }

  const refuseEqual: Step = async ({ steps, listin, change }) => {
    if (!change.head) return true
    const equal = await findEqualListin(steps, change.head)
    if (!equal) return false
    if (equal.Valor && (!equal.Tag || equal.Tag.Id === listin.Id)) return true
    const reason = !equal.Valor && equal.Mensaje
    BkNotification.Failure(reason || t('alhondiga.auctions.info.listinExistForProCliPriCut'))
  }

  async function closeFull({ steps, listin }: Save) {
    const isClosed = await changeEstado(steps, [listin.Id], 1)
    if (!isClosed) await reloadQuietly()
    if (isClosed || position.value < 0) await goBack() // Closed, though the reply was lost.
  }

  const fitOrderLine: Step = async save => {
    const { steps, listin, change, agreed } = save
    const { row, question } = await fitToOrderLine(steps, listin, change.row)
    if (!question || question === agreed) {
      save.change = { ...change, row }
      return true
    }
    const title = t('alhondiga.auctions.info.orderLineComplete')
    const isAgreed = await steps.ask(() =>
      confirm({ title, text: question, ok: t('common.continue'), onSheet: true }),
    )
    if (!isAgreed) return false
    if (!row) return closeFull(save)
    // Another tablet may have sold meanwhile, and then what the clerk has agreed to is worked out anew.
    save.agreed = question
    return (await readNow(save)) && fitOrderLine(save)
  }

  const send: Step = async ({ steps, listin, change }) => {
    const request = requestOf(listin, change, entorno()!, hasToCheckAuthorized())
    const isThere = ({ Partida, BultosVendidos }: ListinVentaLineaCustom) =>
      rowsOf(findRecord(list.value, listin)?.Lineas).some(
        row => sameRecord(row.Partida, Partida) && row.BultosVendidos === BultosVendidos,
      )
    const reply = await steps.writeAction(() => callSaveSalesListing(request), {
      preloader: false,
      onRefused: alertNotSaved,
      look: async () => ((await reloadQuietly()) ? !!change.row && isThere(change.row) : undefined),
    })
    // The reply tells less than the list does. A head that the list cannot show as saved is sent once more.
    return !!reply && ((await reloadQuietly()) || !change.head)
  }

  const STEPS = [readNow, refuseEqual, fitOrderLine, send]

  /** Gives whether the ERP has it. */
  async function goThrough(save: Save) {
    for (const step of STEPS) if (!(await step(save))) return false
    return true
  }

  /** All but the head. */
  const saveChange = (
    steps: ErpSteps,
    listin: ListinVenta,
    changeOf: Save['changeOf'],
    judgedBy: Save['judgedBy'] = () => ({}),
  ) => goThrough({ steps, listin, changeOf, judgedBy, change: {} })

  /** Whether the general tab shows of a stored listing what the ERP does not have, and will not be given. */
  function isHeadUnsaved() {
    const isSent =
      sameRecord(sending.value, shown.value) && !differingFields(head, sending.value!.head).length
    return !!shown.value && !isSent && differingFields(head, headOf(shown.value)).length > 0
  }

  /** Half a head waits until it is whole, and what could not be saved stays on screen. */
  async function saveHead() {
    const listin = shown.value
    const before = headOf(listin)
    const entered = { ...head }
    if (!listin || !isHeadUnsaved() || missingFields(entered, hasToCheckAuthorized()).length) return

    async function work(steps: ErpSteps) {
      const changeOf = (stored: ListinVenta) => ({ head: mergeHead(entered, before, headOf(stored)) })
      const save: Save = {
        steps,
        listin: listin!,
        changeOf,
        judgedBy: headChangedHere(entered, before),
        change: {},
      }
      if (!(await goThrough(save)) || !shown.value || !sameRecord(shown.value, listin)) return
      settleHead(shown.value, entered)
      const orderLine = save.listin.LineaPedidoVenta
      if (hasToCheckAuthorized() && orderLine && !shown.value.LineaPedidoVenta) tellOtherBuyer(orderLine)
    }
    await erp.operation(
      steps => {
        sending.value = { Id: listin.Id, head: entered }
        return work(steps).finally(() => (sending.value = undefined))
      },
      { what: titleOf(listin), subject: placeOf(listin) },
    )
  }

  return { saveHead, saveChange, isHeadUnsaved, isSaving: computed(() => erp.busy.value || !!sending.value) }
}
