import { findRecord, sameRecord } from '@tillora/common/entidad'
import type { Respuesta } from '@tillora/common/respuesta'
import { EstadoListin, type ListinVenta, type ListinVentaLineaCustom } from '@tillora/common/sales/subasta'
import { computed, shallowRef } from 'vue'
import { reasonOf, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t, withColon } from '@/js/i18n'
import { callCreateSalesListing, callSaveSalesListing } from '@/js/services/auctions/listings'
import { entorno } from '@/js/stores/entorno'
import { joinNames } from '@/js/utils/joinNames'
import { formatNumber } from '@/js/utils/number'
import { findPartidas, hasToCheckAuthorized } from '../auctionLookups'
import { barcodeOf, readRow, rowsOf } from '../rules/lineas'
import {
  clienteText,
  differingFields,
  FIELD_NAMES,
  headChangedHere,
  headOf,
  isSameListin,
  mergeHead,
  missingFields,
  requestOf,
  shownValue,
  titleOf,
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

/** A new listing as it was sent. */
interface Entry {
  entry: string
  head: Head
}

/** Gets the listing as it is stored by then, and may give up. */
type ChangeOf = (stored: ListinVenta) => ListinChange | undefined | Promise<ListinChange | undefined>
/** What the operator has judged by. */
type JudgedBy = (listin: ListinVenta) => { [name: string]: string | number | null | undefined }

/** The save of a listing with its checks. Each is called in its turn of the queue. */
export function useListinSave(listines: Listines, { ask, goBack, clearEntry }: Page) {
  const { erp, list, shown, head, firstRow, entry, placeOf, show, put, reloadQuietly } = listines
  /** The head that is on its way, also when nobody waits for it any more. */
  const sending = shallowRef<{ Id: number; head: Head }>()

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
  async function readNow(steps: ErpSteps, listin: ListinVenta, judgedBy: JudgedBy) {
    const read = () => listines.readOpen(steps, listin)
    const stored = await steps.onNow({ read, shown: listin, judgedBy })
    if (listines.position.value < 0 && sameRecord(shown.value, listin)) await goBack()
    return stored
  }

  const requestFor = (stored: ListinVenta | null, change: ListinChange) =>
    requestOf(stored, change, entorno()!, hasToCheckAuthorized())

  const onRefused = (refusal: Pick<Respuesta, 'Mensaje'>) =>
    BkNotification.Alert(reasonOf(refusal), t('alhondiga.auctions.info.errorSaveListin'))

  /** Gives whether the ERP has it. */
  async function send(steps: ErpSteps, stored: ListinVenta, change: ListinChange) {
    const request = requestFor(stored, change)
    const isThere = ({ Partida, BultosVendidos }: ListinVentaLineaCustom) =>
      rowsOf(findRecord(list.value, stored)?.Lineas).some(
        row => sameRecord(row.Partida, Partida) && row.BultosVendidos === BultosVendidos,
      )
    const reply = await steps.writeAction(() => callSaveSalesListing(request), {
      preloader: false,
      onRefused,
      look: async () => ((await reloadQuietly()) ? !!change.row && isThere(change.row) : undefined),
    })
    if (!reply) return false
    if (!reply.Tag) return reloadQuietly()
    const saved = inHundredths(reply.Tag)
    put(saved)
    if (sameRecord(shown.value, saved)) shown.value = saved
    return true
  }

  /** Shows the stored values, but keeps what the clerk has changed meanwhile for the next save. */
  const settleHead = (sent: Head) =>
    shown.value && Object.assign(head, mergeHead(head, sent, headOf(shown.value)))

  const isStillShown = (sent: Entry) => !shown.value && sent.entry === entry()

  /** Undefined when the ERP does not say. */
  const findStored = async ({ head }: Entry) =>
    (await reloadQuietly())
      ? (list.value.find(other => isSameListin(headOf(other), head)) ?? null)
      : undefined

  /** An entry that the ERP has is stored from now on; what the clerk has changed in it since corrects it. */
  function adopt(sent: Entry, stored: ListinVenta) {
    if (!isStillShown(sent)) return
    shown.value = stored
    firstRow.value = undefined
    settleHead(sent.head)
  }

  async function settle(sent: Entry, reply?: { Tag?: ListinVenta | null }) {
    const saved = reply?.Tag && inHundredths(reply.Tag)
    if (saved) put(saved)
    const stored = saved || (await findStored(sent))
    if (stored) adopt(sent, stored)
  }

  /** After no reply. One that was changed since is no other listing: it is corrected next. */
  async function look(sent: Entry) {
    const stored = await findStored(sent)
    if (!stored) return stored === null ? false : undefined
    if (!isStillShown(sent) || !differingFields(head, sent.head).length) return true
    adopt(sent, stored)
    return false
  }

  /** Of a stored listing. Half a head waits until it is whole, and what could not be saved stays on screen. */
  async function saveHead() {
    const listin = shown.value
    const before = headOf(listin)
    const entered = { ...head }
    if (!listin || !isHeadUnsaved() || missingFields(entered, hasToCheckAuthorized()).length) return

    async function save(steps: ErpSteps, listin: ListinVenta) {
      const stored =
        (await isVentaOpen(steps)) && (await readNow(steps, listin, headChangedHere(entered, before)))
      if (!stored) return
      const sent = mergeHead(entered, before, headOf(stored))
      const equal = await findEqualListin(steps, sent)
      if (!equal) return
      const repeated = t('alhondiga.auctions.info.listinExistForProCliPriCut')
      if (!equal.Valor) return BkNotification.Failure(equal.Mensaje || repeated)
      if (equal.Tag && equal.Tag.Id !== stored.Id) return BkNotification.Failure(repeated)

      if (!(await send(steps, stored, { head: sent })) || !sameRecord(shown.value, stored)) return
      settleHead(entered)
      if (hasToCheckAuthorized() && stored.LineaPedidoVenta && !shown.value?.LineaPedidoVenta)
        tellOtherBuyer(stored.LineaPedidoVenta)
    }

    await erp.operation(
      async steps => {
        sending.value = { Id: listin.Id, head: entered }
        await save(steps, listin).finally(() => (sending.value = undefined))
      },
      { what: titleOf(listin), subject: placeOf(listin) },
    )
  }

  /** Whether the general tab shows of a stored listing what the ERP does not have, and will not be given. */
  const isHeadUnsaved = () =>
    !!shown.value &&
    differingFields(head, headOf(shown.value)).length > 0 &&
    !(
      sending.value &&
      sameRecord(sending.value, shown.value) &&
      !differingFields(head, sending.value.head).length
    )

  async function takeEqual(steps: ErpSteps, equal: ListinVenta, entered: Head) {
    if (equal.EstadoListin === EstadoListin.Cerrado) {
      const isWanted = await steps.ask(() =>
        ask(
          t('alhondiga.auctions.info.reopenListin'),
          t('alhondiga.auctions.info.reopenListinChangeStatus'),
          clearEntry,
        ),
      )
      if (!isWanted || !(await changeEstado(steps, [equal.Id], 0))) return
    } else if (equal.EstadoListin !== EstadoListin.Abierto)
      return BkNotification.Failure(t('alhondiga.auctions.info.listinExistForProCliPriCut'))

    const open = { ...equal, EstadoListin: EstadoListin.Abierto }
    const read = firstRow.value
    put(open)
    show(open)
    // Equal listings may differ in these, and then the batch may belong elsewhere.
    const other = (['Cause', 'Broker'] as const).find(
      field => entered[field] && head[field] && !sameRecord(entered[field], head[field]),
    )
    if (!other) firstRow.value = read
    else {
      const value = `${withColon(t(FIELD_NAMES[other]))} ${shownValue(head[other])}`
      BkNotification.Alert(t('alhondiga.auctions.info.listinExistWithOther', { value }))
    }
  }

  /** The batch that was read for it, with what other tablets have left of it. */
  async function readFirstRow(steps: ErpSteps, { Article }: Head) {
    const partida = firstRow.value?.Partida
    if (!partida) return { row: undefined }
    const found = await steps.read(() => findPartidas(Article?.Id ?? 0, barcodeOf(partida)), {
      preloader: false,
    })
    const row = found?.[0] && readRow(found[0])
    if (found) firstRow.value = row
    if (row) return { row }
    if (found)
      BkNotification.Alert(t('alhondiga.auctions.info.generalOperations.articleByBarcodeNoAvailable'))
  }

  /** Creates the listing, or gives way to the one that has its values. Otherwise the entry stays. */
  function saveEntry() {
    const { Article, Client, Price } = head
    const sent: Entry = { head: { ...head }, entry: entry() }
    return erp.operation(
      async (steps, { head }) => {
        if (shown.value) return false // An earlier try is there.
        const equal = (await isVentaOpen(steps)) && (await findEqualListin(steps, head))
        if (!equal) return false
        if (!equal.Valor) BkNotification.Failure(reasonOf(equal))
        else if (equal.Tag) await takeEqual(steps, inHundredths(equal.Tag), head)
        if (!equal.Valor || equal.Tag) return false

        const first = await readFirstRow(steps, head)
        if (!first) return false
        const request = requestFor(null, { head, ...first })
        return steps.writeAction(() => callCreateSalesListing(request), { preloader: false, onRefused })
      },
      {
        subject: placeOf(),
        counts: {
          as: 'listin',
          what: joinNames(Article?.Nombre, clienteText(Client), formatNumber(Price / 100)),
          sent,
          entries: [sent.entry],
          onDone: (sent, reply) => settle(sent, reply || undefined),
          look,
        },
      },
    )
  }

  async function closeFull(steps: ErpSteps, { Id }: ListinVenta) {
    const isClosed = await changeEstado(steps, [Id], 1)
    if (!isClosed) await reloadQuietly()
    if (isClosed || listines.position.value < 0) await goBack() // Closed, though the reply was lost.
  }

  /**
   * All but the head. Another tablet may sell while the clerk is asked, and then what they have `agreed` to is worked
   * out anew. Gives whether the ERP has it.
   */
  async function saveChange(
    steps: ErpSteps,
    listin: ListinVenta,
    changeOf: ChangeOf,
    judgedBy: JudgedBy = () => ({}),
    agreed?: string,
  ): Promise<boolean | undefined> {
    const stored = (agreed || (await isVentaOpen(steps))) && (await readNow(steps, listin, judgedBy))
    const change = stored && (await changeOf(stored))
    if (!change) return
    const { row, question } = await fitToOrderLine(steps, stored, change.row)
    if (!question || question === agreed) return send(steps, stored, { ...change, row })
    const isAgreed = await steps.ask(() => ask(t('alhondiga.auctions.info.orderLineComplete'), question))
    if (!isAgreed) return
    if (row) return saveChange(steps, listin, changeOf, judgedBy, question)
    await closeFull(steps, stored)
  }

  return {
    saveHead,
    saveEntry,
    saveChange,
    isHeadUnsaved,
    isSaving: computed(() => erp.busy.value || !!sending.value),
  }
}
