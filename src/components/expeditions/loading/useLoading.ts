/*
 * Reserves and loads pallets on the line, either in separate steps or in one request in which the
 * ERP chooses the slots. Reserving checks the pallet's current status, takes a free slot, writes,
 * and then updates the shared line; loading works on rows that already have a slot. The methods
 * that take steps run inside an operation opened by the caller, while the Ticked ones open their
 * own for pallets chosen on the page. A refusal that hints at an outdated page also starts a
 * reload.
 */
import { EstadoPosicion, type EstadoPaleParaCarga, type PaleACargar } from '@tillora/common/sales/expedicion'
import { cantidadOf } from '@tillora/common/traceability/existencias'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import { byAlert, connectionText, type ErpSteps, type WriteOptions } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t, withColon } from '@/js/i18n'
import {
  callChangeStatusPale,
  callInfoStatusXSerialNumberForExpedition,
  callReservarYCargarPaleXOrdenCarga,
} from '@/js/services/expeditions/loading'
import { numberOf, onPales, whatFor } from '../ordenCarga'
import { firstFreeOf, type PaleRow } from './posiciones'
import type { LineaState } from './useLinea'

/**
 * Covers the inner steps as well as the Ticked methods, because the reading of pallets builds its
 * own operations from them.
 */
export type Loading = ReturnType<typeof useLoading>

/** Putting pallets on the line. Each step tells its own failure. */
export function useLoading(state: LineaState) {
  const { orden, kind, erp, outcome, isContinuous, linea, changePosicion, reload, reloadDelPedido } = state
  const { text } = kind
  /** For pallets whose reservation is under way. */
  const chosenSlots = new Set<number>()

  /** The pallet has been dealt with elsewhere, and so the page may be out of date. */
  function refuse(...sentences: string[]): undefined {
    BkNotification.Alert(sentences.join('. '), text('common.information'))
    // Not waited for. The method gives undefined, so callers can return its result as their own
    // "nothing was done".
    erp.reload()
  }

  // Gives the sentence to show, or undefined when the reservation may go on. A pallet that another
  // order has reserved but not loaded is no obstacle here.
  function obstacleToReserving({ OrdenCargaReserva, CargadoOrdenCarga }: EstadoPaleParaCarga) {
    if (OrdenCargaReserva?.Id === orden.Id)
      return CargadoOrdenCarga
        ? `${text('commercialization.info.indicatedPalletAlreadyLoadedInThisLoadingOrder')}.`
        : `${text('commercialization.info.indicatedPalletAlreadyReservedInThisLoadingOrder')}.`
    if (CargadoOrdenCarga)
      return text('commercialization.info.palletAlreadyLoadedInOtherLoadingOrder', {
        order: numberOf(OrdenCargaReserva),
      })
  }

  /** The line's first free slot. That there is none is told. */
  const freeFor = ({ NumeroSerie: pallet }: UnidadContenedora) =>
    firstFreeOf(linea.value, chosenSlots) ??
    refuse(
      text('commercialization.info.couldNotReservePallet', { pallet }),
      text('commercialization.info.totalLoadHasBeenReached'),
    )

  /** In the line's first free slot, which it gives. */
  async function reserve(steps: ErpSteps, pale: UnidadContenedora): Promise<PaleRow | undefined> {
    const pallet = pale.NumeroSerie
    const options = {
      what: whatFor(t('commercialization.common.reservePallet'), [pale]),
      ...byAlert(text('common.information')),
      preloader: text('commercialization.info.reservingPallet', { pallet }),
    }
    const estado = await steps.read(() => callInfoStatusXSerialNumberForExpedition(pale.Id), options)
    // Undefined is a failed read, which ends quietly here; an empty answer means that the ERP gave
    // no status, and that is told.
    if (estado === undefined) return
    if (!estado)
      return refuse(text('commercialization.info.notPossibleToGetPalletInformationToReserve', { pallet }))
    const obstacle = obstacleToReserving(estado)
    if (obstacle) return refuse(text('commercialization.info.couldNotReservePallet', { pallet }), obstacle)

    const free = freeFor(pale)
    if (!free) return
    // No await stands between finding the slot and marking it, so two reservations at once cannot
    // get the same one. With slots 11 and 12 free, the second pallet gets 12 while the first still
    // waits for its reply.
    chosenSlots.add(free.Id)
    const done = await steps.writeAction(() => kind.callReserve(pale.Id, free.Id, orden.Id), options)
    // The mark goes after a refusal too, or the slot would stay taken. On success the line is
    // updated before any other code can run, so the slot does not look free in between.
    chosenSlots.delete(free.Id)
    if (!done) return
    // The id in the reply comes first; if it is 0 or absent, the slot keeps the id it had.
    const posicion = {
      Id: done.id || free.Id,
      Estado: EstadoPosicion.Reservada,
      TemperaturaPale: 0,
      UnidadContenedora: pale,
    }
    changePosicion(posicion)
    // Has the shape of a row in the lists, so that it can be passed on to loadReserved directly.
    return { ...posicion, disabled: false }
  }

  /** `tell` gets why it is not loaded. */
  async function loadOne(steps: ErpSteps, row: PaleRow, hasSound: boolean, tell: (reason: string) => void) {
    const { Id, NumeroSerie: pallet } = row.UnidadContenedora
    // The whole reply is needed, since a refusal is recognised below by its empty Valor and told
    // with its Mensaje.
    const reply = await steps.writeReply(
      () => callChangeStatusPale(Id, row.Id, orden.Id, EstadoPosicion.Cargada),
      {
        what: whatFor(t('commercialization.common.loadPallet'), [row.UnidadContenedora]),
        preloader: text('commercialization.info.loadingPalletText', { pallet }),
        tellFailure: error => tell(`${withColon(pallet)} ${connectionText(error)}`),
      },
    )
    if (!reply) return
    if (!reply.Valor) {
      const couldNot = text('commercialization.info.couldNotLoadPalletText', { pallet })
      // Without a Mensaje only the first sentence is left, with no stray full stop after it.
      return tell([couldNot, reply.Mensaje].filter(Boolean).join('. '))
    }
    changePosicion({ Id: row.Id, Estado: EstadoPosicion.Cargada })
    outcome.success(text('commercialization.info.onePalletLoadedSuccessfully', { pallet }), { hasSound })
  }

  /** All are tried, and those that are not loaded are told at once. */
  async function loadReserved(steps: ErpSteps, rows: PaleRow[]) {
    // Collected over all rows, so that three failures give one message of three lines instead of
    // three alerts.
    const reasons: string[] = []
    // With a sales order, several pallets load without a sound for each; a single one has it.
    const load = (row: PaleRow) =>
      loadOne(steps, row, !kind.conPedido || rows.length === 1, reason => reasons.push(reason))
    // Kinds with a sales order load one pallet after another, in the order of the rows; the others
    // send all requests together.
    if (kind.conPedido) for (const row of rows) await load(row)
    else await Promise.all(rows.map(load))
    if (!reasons.length) return
    // Continuous reading reports through the outcome, so no alert is opened between scans.
    if (isContinuous.value) outcome.failure(reasons.join('\n'))
    else BkNotification.Alert(reasons.join('\n'), text('common.warning'))
  }

  /** In one request: the ERP finds the slots. */
  async function reserveAndLoad(steps: ErpSteps, pales: PaleACargar[], options: WriteOptions) {
    const { Id = 0, LineaPedidoVenta } = linea.value
    const reply = await steps.writeReply(
      () => callReservarYCargarPaleXOrdenCarga(pales, Id, orden.Id, LineaPedidoVenta?.Id ?? 0),
      options,
    )
    const [pale, ...others] = pales
    // A code can name the outcome only when there is a single pallet; with two or more it stays
    // undefined.
    const codigo = others.length ? undefined : (pale?.NumeroSerie ?? pale?.CodigoBarrasPale)
    const loaded = reply ? outcome.ofLoad(reply, codigo) : []
    // Only the slots that the outcome gives as loaded are changed, so a partly accepted request
    // leaves the other pallets as they were.
    for (const posicion of loaded) changePosicion({ ...posicion, Estado: EstadoPosicion.Cargada })
    // One loaded pallet is enough: 1 of 3 gives true, while no reply gives an empty list and so
    // false.
    return loaded.length > 0
  }

  // A total of 0 is worked out again from the pallet's contents, just like a missing one.
  const withTotals = (pale: UnidadContenedora) => ({
    ...pale,
    CantidadEnvases: pale.CantidadEnvases || cantidadOf(pale, 'Envase'),
    CantidadProducto: pale.CantidadProducto || cantidadOf(pale, 'Producto'),
  })

  async function reserveTicked(pales: UnidadContenedora[]) {
    const areReserved = await erp.operation(
      async steps => {
        // One after another, and the first failure ends it. If the second of three fails, the
        // first stays reserved and the third is not tried.
        for (const pale of pales) if (!(await reserve(steps, pale))) return false
        return true
      },
      onPales(orden, t('commercialization.common.reservePallet'), pales),
    )
    if (!areReserved) return
    outcome.success(t('commercialization.info.reservationsCompleted'))
    void reloadDelPedido()
  }

  async function reserveAndLoadTicked(pales: UnidadContenedora[]) {
    const { ended } = erp.begin(
      steps =>
        reserveAndLoad(steps, pales.map(withTotals), {
          preloader: t('commercialization.info.reservingAndLoadingPallets'),
        }),
      onPales(orden, t('commercialization.common.reserveAndLoadPallet'), pales),
    )
    // The line is read again because the ERP chose the slots. Quiet, since the user has already
    // seen the preloader of the write.
    if ((await ended).how === 'done') await reload({ isQuiet: true })
  }

  const loadTicked = (rows: PaleRow[]) =>
    erp.operation(
      steps => loadReserved(steps, rows),
      onPales(
        orden,
        t('commercialization.common.loadPallet'),
        rows.map(({ UnidadContenedora }) => UnidadContenedora),
      ),
    )

  return {
    refuse,
    freeFor,
    reserve,
    loadReserved,
    reserveAndLoad,
    reserveTicked,
    reserveAndLoadTicked,
    loadTicked,
  }
}
