import { cargaLegibleDe } from '@tillora/common/respuesta'
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { PaleEnRetrabajo } from '@tillora/common/traceability/multipunto'
import { useErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification, NOT_CANCELLABLE } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callFinalizarPaleConInformacionDeExistencias,
  callFinalizarPaleRetrabajoConInformacionDeExistencias,
} from '@/js/services/traceability/paletizado/finPale'
import { formatNumber } from '@/js/utils/number'
import { confirmReservedPales, RESERVED_PALES } from '../reservedPales'
import { puntoSubject } from '../puntoSubject'
import { settleAsMade, finishOf, stationOf, endRetrabajo, type Finish, type Station } from './ledger/ledger'
import { matchesCapacidad, isMixed, totalsOf } from './ledger/mercancia'
import { askAboutFinish } from './askAboutFinish'
import type { PuntoEnvasado } from './usePuntoEnvasado'
import type { Multipoint } from './useMultipoint'

interface Rework extends Pick<Finish, 'punto' | 'mercancia'> {
  idPale: number
  byKilos: boolean
}

const { Failure, Toast } = BkNotification

const joined = (...parts: (string | null | undefined)[]) => parts.filter(Boolean).join(' ')

const callFinish = (finish: Finish, checksReservas: boolean) =>
  callFinalizarPaleConInformacionDeExistencias(
    finish.punto.Id,
    finish.idTipoPale,
    finish.idPedido,
    finish.idLineaPedido,
    finish.mercancia,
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

/** Having the ERP make a point's pallet, or make a reopened one again. */
export function usePaleFinish(page: Multipoint, envasado: PuntoEnvasado) {
  const { ledger, panels } = page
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
    settleAsMade(ledger, finish)
    showMade(finish.punto)
  }

  /** The point may hold another pallet by now. */
  function takeAsReworked({ punto, idPale, mercancia }: Rework) {
    if (stationOf(ledger, punto).paleEnRetrabajo?.Id !== idPale) return reloadPanels()
    endRetrabajo(ledger, punto, mercancia)
    envasado.restoreEnvasado(punto)
    showMade(punto)
  }

  async function sendFinish(steps: ErpSteps, finish: Finish, checksReservas = true) {
    const reply = await steps.writeReply(
      async (sent: Finish) => ({ ...(await callFinish(sent, checksReservas)), sent }),
      {
        preloader: `${t('GenerandoNuevoPale')}...`,
        backText: NOT_CANCELLABLE,
        counts: {
          as: 'pale',
          what: describe(finish),
          sent: finish,
          onDone: takeAsMade,
          decide: earlier => askAboutFinish(earlier, finish),
        },
      },
    )
    if (!reply) return
    if (reply.Valor) Toast(joined(t('PaleFinalizadoCorrectamente'), cargaLegibleDe(reply)?.NumeroSerie))
    else if (reply.Codigo !== RESERVED_PALES) Failure(joined(t('NoEsPosibleFinalizarElPale'), reply.Mensaje))
    else if (await confirmReservedPales(reply.Mensaje)) await sendFinish(steps, reply.sent, false)
  }

  /** `station` is the point as it was when the finish was asked for: what came since stays for the next pallet. */
  async function FinalizarPaleComunEnPuntoPaletizado(steps: ErpSteps, station: Station) {
    const { punto } = station
    if (!station.envasado?.Pale)
      return envasado.askForEnvasado(punto, t('production.multipoint.needsPalletType'))
    if (punto.AdmiteMixtos === false && isMixed(station.mercancia))
      return Failure(t('NoEsPosibleFinalizarPaleMixto'))
    return sendFinish(steps, finishOf(station))
  }

  async function FinalizarPaleRetrabajadoEnPuntoDePaletizado(
    steps: ErpSteps,
    station: Station,
    pale: PaleEnRetrabajo,
  ) {
    const { punto, mercancia } = finishOf(station)
    const byKilos = !matchesCapacidad(station.totals, station.capacidad)
    const rework = { punto, mercancia, idPale: pale.Id, byKilos }
    const reply = await steps.writeAction(
      (sent: Rework) =>
        callFinalizarPaleRetrabajoConInformacionDeExistencias(
          sent.punto.Id,
          sent.idPale,
          sent.mercancia,
          sent.byKilos,
        ),
      {
        preloader: t('production.multipoint.finishingRework'),
        backText: NOT_CANCELLABLE,
        onRefused: ({ Mensaje }) => Failure(joined(t('NoEspobleFinalizarPaleRetrabajo'), Mensaje)),
        counts: {
          as: 'retrabajo',
          what: describe(rework),
          sent: rework,
          onDone: takeAsReworked,
          decide: earlier => askAboutFinish(earlier, rework),
        },
      },
    )
    if (reply) Toast(joined(t('PaleRetrabajoFinalizadoCorrectamente'), cargaLegibleDe(reply)?.NumeroSerie))
  }

  function finishStation(steps: ErpSteps, station: Station) {
    const { paleEnRetrabajo } = station
    return paleEnRetrabajo
      ? FinalizarPaleRetrabajadoEnPuntoDePaletizado(steps, station, paleEnRetrabajo)
      : FinalizarPaleComunEnPuntoPaletizado(steps, station)
  }

  async function FinalizarPaleEnPuntoDePaletizado(punto: PuntoPaletizado) {
    if (page.draft || !page.select(punto) || page.isAwaitingAssignment(punto)) return
    const station = stationOf(ledger, punto)
    if (!station.envasado) return envasado.askForEnvasado(punto, t('EsNecesarioEstablecerElTipoEnvasado'))
    if (!station.mercancia.length) return Failure(t('ElPaleNoContieneExistencias'))
    await page.holdingLinea(
      erp.operation(steps => finishStation(steps, station), { subject: puntoSubject(punto) }),
    )
  }

  return { FinalizarPaleEnPuntoDePaletizado }
}
