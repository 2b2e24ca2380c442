import type { Respuesta } from '@tillora/common/respuesta'
import { EstadoListin, type ListinVenta } from '@tillora/common/sales/subasta'
import { reasonOf, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callCreateSalesListing, callSaveSalesListing } from '@/js/services/auctions/listings'
import { entorno } from '@/js/stores/entorno'
import { formatNumber } from '@/js/utils/number'
import { hasToCheckAuthorized } from '../auctionLookups'
import {
  clienteText,
  differingFields,
  hasSameBuyer,
  headOf,
  isSameListin,
  mergeHead,
  missingFields,
  requestOf,
  type Head,
  type ListinChange,
} from '../rules/listin'
import { inHundredths } from '../rules/precios'
import {
  changeEstado,
  findEqualListin,
  fitToOrderLine,
  isVentaStillUsable,
  tellOtherBuyer,
  type Ask,
} from './listinChecks'
import type { Listines } from './useListines'

interface Page {
  ask: Ask
  goBack: (loadUserEnviroment?: boolean) => unknown
  clearEntry: () => void
}

/** Gets the listing as it is stored by then, and may give up. */
type ChangeOf = (
  stored: ListinVenta,
  steps: ErpSteps,
) => ListinChange | undefined | Promise<ListinChange | undefined>

/** The save of a listing with its checks. Each is called in its turn of the queue. */
export function useListinSave(listines: Listines, { ask, goBack, clearEntry }: Page) {
  const { erp, list, shown, head, firstRow, show, watchShown, put, reloadQuietly } = listines

  /** Undefined when the ERP does not say. */
  async function isVentaOpen(steps: ErpSteps) {
    const isUsable = await isVentaStillUsable(steps)
    if (isUsable === false) {
      BkNotification.Failure(t('alhondiga.auctions.info.saleBlocked'))
      await goBack(true)
    }
    return isUsable
  }

  /** The listing as the ERP has it now: a save drops the lines that it lacks, and opens a closed listing again. */
  async function readShown() {
    if (!(await listines.reload({ preloader: false }))) return
    if (listines.position.value >= 0) return shown.value
    BkNotification.Failure(t('alhondiga.auctions.info.listinNotOpen'))
    await goBack()
  }

  const requestFor = (stored: ListinVenta | null, change: ListinChange) =>
    requestOf(stored, change, entorno()!, hasToCheckAuthorized())

  function onRefused(refusal: Pick<Respuesta, 'Mensaje'>) {
    BkNotification.Alert(reasonOf(refusal), t('alhondiga.auctions.info.errorSaveListin'))
    return reloadQuietly()
  }

  async function send(steps: ErpSteps, change: ListinChange) {
    const request = requestFor(shown.value, change)
    const reply = await steps.writeAction(() => callSaveSalesListing(request), {
      preloader: false,
      onRefused,
    })
    if (!reply) return
    if (!reply.Tag) return void (await reloadQuietly())
    const saved = inHundredths(reply.Tag)
    put(saved)
    shown.value = saved
  }

  /** Shows the stored values, but keeps what the clerk has changed meanwhile for the next save. */
  const settleHead = (sent: Head) =>
    shown.value && Object.assign(head, mergeHead(head, sent, headOf(shown.value)))

  async function create(steps: ErpSteps, change: ListinChange & { head: Head }) {
    const isStillShown = watchShown()

    /** An entry that the ERP has is stored from now on; what the clerk has changed in it since corrects it. */
    async function settle({ head: sent }: typeof change, reply?: { Tag?: ListinVenta | null }) {
      const saved = reply?.Tag && inHundredths(reply.Tag)
      if (saved) put(saved)
      else if (!(await reloadQuietly())) return
      const stored =
        saved || (hasSameBuyer(head, sent) && list.value.find(other => isSameListin(headOf(other), sent)))
      if (stored && !shown.value && isStillShown()) {
        shown.value = stored
        firstRow.value = undefined
        settleHead(sent)
      }
      return true
    }

    const { Article, Client, Price } = change.head
    await steps.writeAction((sent: typeof change) => callCreateSalesListing(requestFor(null, sent)), {
      preloader: false,
      onRefused,
      reload: () => settle(change),
      counts: {
        as: 'listin',
        what: [Article?.Nombre, clienteText(Client), formatNumber(Price / 100)].filter(Boolean).join(' · '),
        sent: change,
        onDone: settle,
        shownByReload: true,
      },
    })
  }

  /** Of a stored listing. Half a head waits until it is whole, and one that is refused as a repeat stays on screen. */
  async function saveHead() {
    const before = headOf(shown.value)
    const entered = { ...head }
    if (!shown.value || missingFields(entered, hasToCheckAuthorized()).length) return
    if (!differingFields(entered, before).length) return

    await erp.operation(async steps => {
      const stored = (await isVentaOpen(steps)) && (await readShown())
      if (!stored) return settleHead(entered)
      const sent = mergeHead(entered, before, headOf(stored))
      const equal = await findEqualListin(steps, sent)
      if (!equal) return
      const repeated = t('alhondiga.auctions.info.listinExistForProCliPriCut')
      if (!equal.Valor) return BkNotification.Failure(equal.Mensaje || repeated)
      if (equal.Tag && equal.Tag.Id !== stored.Id) return BkNotification.Failure(repeated)

      await send(steps, { head: sent })
      settleHead(entered)
      if (hasToCheckAuthorized() && stored.LineaPedidoVenta && !shown.value?.LineaPedidoVenta)
        tellOtherBuyer(stored.LineaPedidoVenta)
    })
  }

  async function takeEqual(steps: ErpSteps, equal: ListinVenta) {
    if (equal.EstadoListin === EstadoListin.Cerrado) {
      if (
        !(await ask(
          t('alhondiga.auctions.info.reopenListin'),
          t('alhondiga.auctions.info.reopenListinChangeStatus'),
          clearEntry,
        ))
      )
        return
      if (!(await changeEstado(steps, [equal.Id], 0))) return reloadQuietly()
    } else if (equal.EstadoListin !== EstadoListin.Abierto)
      return BkNotification.Failure(t('alhondiga.auctions.info.listinExistForProCliPriCut'))

    const open = { ...equal, EstadoListin: EstadoListin.Abierto }
    const read = firstRow.value
    put(open)
    show(open)
    firstRow.value = read
  }

  /** Creates the listing, or gives way to the one that has its values. Otherwise the entry stays. */
  const saveEntry = () =>
    erp.operation(async steps => {
      const sent = { ...head }
      const equal = (await isVentaOpen(steps)) && (await findEqualListin(steps, sent))
      if (!equal) return
      if (!equal.Valor) return BkNotification.Failure(reasonOf(equal))
      if (equal.Tag) return takeEqual(steps, inHundredths(equal.Tag))

      await create(steps, { head: sent, row: firstRow.value })
    })

  async function closeFull(steps: ErpSteps, { Id }: ListinVenta) {
    const isClosed = await changeEstado(steps, [Id], 1)
    if (!isClosed) await reloadQuietly()
    if (isClosed || listines.position.value < 0) await goBack() // Closed, though the reply was lost.
  }

  /** Another tablet may sell while the clerk is asked, and then what they have `agreed` to is worked out anew. */
  async function sendFitting(steps: ErpSteps, changeOf: ChangeOf, agreed?: string): Promise<unknown> {
    const stored = await readShown()
    const change = stored && (await changeOf(stored, steps))
    if (!change) return
    const { row, question } = await fitToOrderLine(steps, stored, change.row)
    if (!question || question === agreed) return send(steps, { ...change, row })
    if (!(await ask(t('alhondiga.auctions.info.orderLineComplete'), question))) return reloadQuietly()
    return row ? sendFitting(steps, changeOf, question) : closeFull(steps, stored)
  }

  /** All but the head. */
  const saveChange = (changeOf: ChangeOf) =>
    erp.operation(async steps => {
      if (await isVentaOpen(steps)) await sendFitting(steps, changeOf)
      Object.assign(head, headOf(shown.value))
    })

  return { saveHead, saveEntry, saveChange }
}
