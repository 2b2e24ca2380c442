import { findRecord, sameRecord } from '@tillora/common/entidad'
import {
  EstadoListin,
  type ListinBreve,
  type ListinVenta,
  type ListinVentaLineaCustom,
} from '@tillora/common/sales/subasta'
import { reasonOf, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t, withColon } from '@/js/i18n'
import { callCreateSalesListing } from '@/js/services/auctions/listings'
import { entorno } from '@/js/stores/entorno'
import { joinNames } from '@/js/utils/joinNames'
import { formatNumber } from '@/js/utils/number'
import { findPartidas, hasToCheckAuthorized } from '../auctionLookups'
import { barcodeOf, readRow } from '../rules/lineas'
import {
  clienteText,
  differingFields,
  FIELD_NAMES,
  headOf,
  isSameListin,
  requestOf,
  shownValue,
  type Head,
} from '../rules/listin'
import { alertNotSaved, changeEstado, findEqualListin, isVentaOpen, type GoBack } from './listinChecks'
import type { Listines } from './useListines'

/** A new listing as it was sent. */
interface Entry {
  entry: string
  head: Head
}

/** The save of a new listing, as its steps hand it on. */
interface Save {
  steps: ErpSteps
  head: Head
  row?: ListinVentaLineaCustom
}

/** Gives whether the listing is still to be created. */
type Step = (save: Save) => Promise<unknown>

/** The save of a new listing. Called in its turn of the queue. */
export function useNewListin(listines: Listines, goBack: GoBack, clearEntry: () => void) {
  const {
    erp,
    list,
    shown,
    head,
    firstRow,
    entry,
    placeOf,
    show,
    settleHead,
    reload,
    reloadQuietly,
    readOpen,
  } = listines

  const checkVenta: Step = ({ steps }) => isVentaOpen(steps, goBack)

  async function mayReopen(steps: ErpSteps, { Id, EstadoListin: estado }: ListinBreve) {
    if (estado === EstadoListin.Abierto) return true
    if (estado !== EstadoListin.Cerrado)
      return BkNotification.Failure(t('alhondiga.auctions.info.listinExistForProCliPriCut'))
    const isWanted = await steps.ask(() =>
      confirm({
        title: t('alhondiga.auctions.info.reopenListin'),
        text: t('alhondiga.auctions.info.reopenListinChangeStatus'),
        ok: t('common.continue'),
        onSheet: true,
        onCancel: clearEntry,
      }),
    )
    return isWanted && changeEstado(steps, [Id], 0)
  }

  /** To the listing that has these values already. It takes the batch that was read for the new one. */
  const giveWayToEqual: Step = async ({ steps, head: entered }) => {
    const equal = await findEqualListin(steps, entered)
    if (!equal) return false
    if (!equal.Valor) return BkNotification.Failure(reasonOf(equal))
    if (!equal.Tag) return true
    if (!(await mayReopen(steps, equal.Tag))) return false

    const open = await readOpen(steps, equal.Tag)
    if (!open) return false
    const read = firstRow.value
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
  const readFirstRow: Step = async save => {
    const partida = firstRow.value?.Partida
    if (!partida) return true
    const idArticulo = save.head.Article?.Id ?? 0
    const found = await save.steps.read(() => findPartidas(idArticulo, barcodeOf(partida)), {
      preloader: false,
    })
    if (!found) return false
    save.row = firstRow.value = found[0] && readRow(found[0])
    if (!save.row)
      BkNotification.Alert(t('alhondiga.auctions.info.generalOperations.articleByBarcodeNoAvailable'))
    return !!save.row
  }

  const STEPS = [checkVenta, giveWayToEqual, readFirstRow]

  const isStillShown = (sent: Entry) => !shown.value && sent.entry === entry()

  /** Other sellers may have the same for sale. */
  const findSent = ({ head }: Entry) =>
    list.value.find(
      other =>
        isSameListin(headOf(other), head) &&
        (!other.Vendedor || sameRecord(other.Vendedor, entorno()?.Vendedor)),
    )

  /** An entry that the ERP has is stored from now on; what the clerk has changed in it since corrects it. */
  function adopt(sent: Entry, stored: ListinVenta) {
    if (!isStillShown(sent)) return
    shown.value = stored
    firstRow.value = undefined
    settleHead(stored, sent.head)
  }

  async function settle(sent: Entry, reply?: { Tag?: ListinBreve | null }) {
    const stored =
      (await reload({ preloader: false })) && (findRecord(list.value, reply?.Tag) ?? findSent(sent))
    if (stored) adopt(sent, stored)
  }

  /** After no reply. One that was changed since is no other listing: it is corrected next. */
  async function look(sent: Entry) {
    if (!(await reloadQuietly())) return undefined
    const stored = findSent(sent)
    if (!stored) return false
    if (!isStillShown(sent) || !differingFields(head, sent.head).length) return true
    adopt(sent, stored)
    return false
  }

  /** What is not saved stays on screen. */
  return function saveEntry() {
    const { Article, Client, Price } = head
    const sent: Entry = { head: { ...head }, entry: entry() }
    return erp.operation(
      async (steps, { head }) => {
        if (shown.value) return false // An earlier try is there.
        const save: Save = { steps, head }
        for (const step of STEPS) if (!(await step(save))) return false
        const request = requestOf(null, { head, row: save.row }, entorno()!, hasToCheckAuthorized())
        return steps.writeAction(() => callCreateSalesListing(request), {
          preloader: false,
          onRefused: alertNotSaved,
        })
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
}
