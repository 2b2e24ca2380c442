/*
 * Sends the goods gathered at a palletizing point to the ERP as a finished pallet, and brings the
 * ledger into line once the outcome is known. The returned function checks the point, takes its
 * station from the ledger and chooses between two paths: a new pallet or a reopened one. Both run
 * as an operation on the point's subject, with the goods sent and the function that settles them
 * passed in `counts`. Settling changes the ledger first, then reloads the panels, then releases
 * the point. Along both paths a text means made, false means not made, and undefined means that
 * nobody knows.
 */
import { cargaLegibleDe, hasCodigo } from '@tillora/common/respuesta'
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { PaleEnRetrabajo } from '@tillora/common/traceability/multipunto'
import { useErpCall, type ErpSteps } from '@/composables/useErpCall'
import { changeSince } from '@/js/common/erp/onNow'
import { BkNotification, NOT_CANCELLABLE } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callFinalizarPaleConInformacionDeExistencias,
  callFinalizarPaleRetrabajoConInformacionDeExistencias,
} from '@/js/services/traceability/paletizado/finPale'
import { callObtenerExistenciasDeUnPaleParaRetrabajo } from '@/js/services/traceability/paletizado/pales'
import { joinNames } from '@/js/utils/joinNames'
import { formatNumber } from '@/js/utils/number'
import { confirmReservedPales, RESERVED_PALES } from '../reservedPales'
import { puntoSubject } from '../puntoSubject'
import {
  settleAsMade,
  finishOf,
  stationOf,
  endRetrabajo,
  takeOver,
  type Finish,
  type Station,
} from './ledger/ledger'
import { breakDownExistencias, contenidoOf } from './ledger/existencias'
import { asRecords, clavesOf, hasGrown, matchesCapacidad, isMixed, totalsOf } from './ledger/mercancia'
import type { PuntoEnvasado } from './usePuntoEnvasado'
import type { Multipoint } from './useMultipoint'

/**
 * The pallet's id travels with the goods, so that a late confirmation can be checked against the
 * pallet that the point holds by then.
 */
interface Rework extends Pick<Finish, 'punto' | 'mercancia'> {
  idPale: number
  byKilos: boolean
}

type Contenido = ReturnType<typeof contenidoOf>

const { Failure, Toast } = BkNotification

/**
 * Empty parts are dropped before joining, so a success text without a serial number has no
 * trailing space: `joined('Done', null)` gives 'Done'.
 */
const joined = (...parts: (string | null | undefined)[]) => parts.filter(Boolean).join(' ')

/**
 * The last argument is true only for goods that belong to an order. Without `idPedido` it is
 * false, whatever `checksReservas` says.
 */
const callFinish = (finish: Finish, checksReservas: boolean) =>
  callFinalizarPaleConInformacionDeExistencias(
    finish.punto.Id,
    finish.idTipoPale,
    finish.idPedido,
    finish.idLineaPedido,
    asRecords(finish.mercancia),
    checksReservas && !!finish.idPedido,
  )

const describe = ({ punto, mercancia }: Pick<Finish, 'punto' | 'mercancia'>) => {
  const { envases, kilos } = totalsOf(mercancia)
  return t('production.multipoint.unconfirmed.what', {
    point: punto.Codigo,
    envases,
    kilos: formatNumber(kilos),
  })
}

/** After no reply, only the operator can tell whether the pallet came out, and whether the goods added since are on it. */
const countsOnce = <Sent extends Pick<Finish, 'punto' | 'mercancia'>>(sent: Sent) => ({
  what: describe(sent),
  sent,
  entries: clavesOf(sent.mercancia),
  // Offers the earlier goods as a choice of their own only if goods were added since. With 40
  // boxes sent before and 50 now, the extra entry reads 40 and sends the earlier record, not the
  // present one.
  others(earlier: Sent) {
    if (!hasGrown(earlier.mercancia, sent.mercancia)) return []
    const { envases } = totalsOf(earlier.mercancia)
    return [{ text: t('production.multipoint.unconfirmed.sendEarlier', { envases }), send: earlier }]
  },
})

/** Having the ERP make a point's pallet, or make a reopened one again. */
export function usePaleFinish(page: Multipoint, envasado: PuntoEnvasado) {
  const { ledger, panels } = page
  // The subject is a function because the stations change while the page is open; a fixed list
  // would miss points that come later.
  const erp = useErpCall({
    subject: () => page.stations.map(({ punto }) => puntoSubject(punto)),
    reload: reloadPanels,
  })

  /** Without a verdict, the latest pallets show whether the pallet is there. */
  function reloadPanels() {
    panels()?.loadPales()
    panels()?.loadPartidas()
  }

  function showMade(punto: PuntoPaletizado) {
    reloadPanels() // First: the latest pallets are asked for the selected point.
    page.release(punto)
  }

  function takeAsMade(finish: Finish) {
    const { pedido } = stationOf(ledger, finish.punto)
    settleAsMade(ledger, finish)
    showMade(finish.punto)
    if (pedido && pedido.IdLineaPedidoVenta === finish.idLineaPedido)
      void envasado.recount(finish.punto, pedido)
  }

  /** The point may hold another pallet by now. */
  function takeAsReworked({ punto, idPale, mercancia }: Rework) {
    // If the point holds another pallet, its ledger entry is left alone and only the panels are
    // reloaded.
    if (stationOf(ledger, punto).paleEnRetrabajo?.Id !== idPale) return reloadPanels()
    // The rework has to end first: `restoreEnvasado` does nothing while the station still has a
    // `paleEnRetrabajo`.
    endRetrabajo(ledger, punto, mercancia)
    envasado.restoreEnvasado(punto)
    showMade(punto)
  }

  /** Undefined when in doubt. */
  async function sendFinish(
    steps: ErpSteps<true>,
    finish: Finish,
    checksReservas = true,
  ): Promise<string | false | undefined> {
    const reply = await steps.writeReply(() => callFinish(finish, checksReservas), {
      preloader: `${t('GenerandoNuevoPale')}...`,
      backText: NOT_CANCELLABLE,
    })
    // No reply must stay undefined. Returning false here would claim that no pallet was made.
    if (!reply) return
    if (reply.Valor) return joined(t('PaleFinalizadoCorrectamente'), cargaLegibleDe(reply)?.NumeroSerie)
    // Reserved pallets are the one refusal that can be overruled. If the operator agrees, the same
    // goods are sent again with `checksReservas` false; otherwise the result is false without a
    // further message.
    if (!hasCodigo(reply, RESERVED_PALES)) Failure(joined(t('NoEsPosibleFinalizarElPale'), reply.Mensaje))
    else if (await steps.ask(() => confirmReservedPales(reply.Mensaje)))
      return sendFinish(steps, finish, false)
    return false
  }

  /**
   * Boxes of a reopened pallet may have been dumped or moved since, and would be in two places. Then the point is
   * given what the pallet holds now, for the next finish.
   */
  async function isAsReopened(steps: ErpSteps<true>, { punto, mercancia }: Rework, pale: PaleEnRetrabajo) {
    // A pallet without recorded contents has nothing to be compared with, so the finish goes
    // ahead.
    if (!pale.Contenido) return true
    const unidad = await steps.readAction(() => callObtenerExistenciasDeUnPaleParaRetrabajo(pale.Id), {
      preloader: t('ObteniendoDetallePartidasDelPale'),
    })
    const existencias = unidad?.Existencias ?? []
    const reopened = {
      shown: pale.Contenido,
      judgedBy: ({ envases, kilos }: Contenido) => ({
        [t('common.packages')]: formatNumber(envases),
        [t('common.kilos')]: formatNumber(kilos),
      }),
    }
    const isSame = await steps.onNow({
      what: t('production.multipoint.reopened', { serialNumber: pale.NumeroSerie }),
      // A missing `unidad` is passed on as it is. Turned into contents, it would look like a
      // pallet that had been emptied.
      read: async () => unidad && contenidoOf(existencias),
      // With nothing to take over, the point keeps what has gone elsewhere: sent anyway, it would be booked twice.
      ...(breakDownExistencias(existencias)
        ? reopened
        : { objection: (now: Contenido) => changeSince(reopened, now) }),
    })
    // The station is looked up again because time has passed in the reads and the question. If the
    // point has another pallet by now, this one's stock must not be put there.
    if (!isSame && stationOf(ledger, punto).paleEnRetrabajo?.Id === pale.Id)
      takeOver(ledger, mercancia[0]!.LineaDeProduccion, punto, pale, existencias)
    return !!isSame
  }

  async function sendRework(steps: ErpSteps<true>, rework: Rework, pale: PaleEnRetrabajo) {
    // The comparison comes before the write, since the goods in `rework` may be out of date. False
    // ends this attempt with nothing sent.
    if (!(await isAsReopened(steps, rework, pale))) return false
    const reply = await steps.writeReply(
      () =>
        callFinalizarPaleRetrabajoConInformacionDeExistencias(
          rework.punto.Id,
          rework.idPale,
          asRecords(rework.mercancia),
          rework.byKilos,
        ),
      { preloader: t('production.multipoint.finishingRework'), backText: NOT_CANCELLABLE },
    )
    if (reply?.Valor)
      return joined(t('PaleRetrabajoFinalizadoCorrectamente'), cargaLegibleDe(reply)?.NumeroSerie)
    // Checked apart from a refusal: without a reply the pallet may exist, so neither the failure
    // message nor false would be right.
    if (!reply) return
    Failure(joined(t('NoEspobleFinalizarPaleRetrabajo'), reply.Mensaje))
    return false
  }

  // Holds the line until the operation ends. Only a success text is shown, together with the
  // point's code; false and undefined bring no toast here.
  async function tellMade(operation: Promise<string | false | undefined>, { Codigo }: PuntoPaletizado) {
    const made = await page.holdingLinea(operation)
    if (made) Toast(joinNames(made, Codigo))
  }

  /** `station` is the point as it was when the finish was asked for: what came since stays for the next pallet. */
  function FinalizarPaleComunEnPuntoPaletizado(station: Station) {
    const { punto } = station
    if (!station.envasado?.Pale)
      return envasado.askForEnvasado(punto, t('production.multipoint.needsPalletType'))
    // Compared with false itself, so a point where `AdmiteMixtos` is null or undefined still
    // accepts mixed goods.
    if (punto.AdmiteMixtos === false && isMixed(station.mercancia))
      return Failure(t('NoEsPosibleFinalizarPaleMixto'))
    // The steps below work with their `sent` argument and not with this record, because
    // `countsOnce` can offer an earlier one to send instead.
    const finish = finishOf(station)
    return tellMade(
      erp.operation((steps, sent: Finish) => sendFinish(steps, sent), {
        subject: puntoSubject(punto),
        counts: { as: 'pale', ...countsOnce(finish), onDone: takeAsMade },
      }),
      punto,
    )
  }

  function FinalizarPaleRetrabajadoEnPuntoDePaletizado(station: Station, pale: PaleEnRetrabajo) {
    const { punto, mercancia } = finishOf(station)
    // Totals that do not match the capacity are finished by kilos. This is settled once, from the
    // same station as the goods, so boxes added during the wait cannot change it.
    const byKilos = !matchesCapacidad(station.totals, station.capacidad)
    const rework = { punto, mercancia, idPale: pale.Id, byKilos }
    return tellMade(
      erp.operation((steps, sent: Rework) => sendRework(steps, sent, pale), {
        subject: puntoSubject(punto),
        counts: { as: 'retrabajo', ...countsOnce(rework), onDone: takeAsReworked },
      }),
      punto,
    )
  }

  async function FinalizarPaleEnPuntoDePaletizado(punto: PuntoPaletizado) {
    // The order matters: `select` can change the selection, so it is not tried during a draft, and
    // the station is read only after it has succeeded.
    if (page.draft || !page.select(punto) || page.isAwaitingAssignment(punto)) return
    const station = stationOf(ledger, punto)
    if (!station.envasado) return envasado.askForEnvasado(punto, t('EsNecesarioEstablecerElTipoEnvasado'))
    if (!station.mercancia.length) return Failure(t('ElPaleNoContieneExistencias'))
    // A reopened pallet has to leave here. On the common path its goods would be sent as a new
    // pallet.
    if (station.paleEnRetrabajo)
      return FinalizarPaleRetrabajadoEnPuntoDePaletizado(station, station.paleEnRetrabajo)
    return FinalizarPaleComunEnPuntoPaletizado(station)
  }

  return { FinalizarPaleEnPuntoDePaletizado }
}
