import { cargaLegibleDe } from '@tillora/common/respuesta'
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { FinSinConfirmar, PaleEnRetrabajo } from '@tillora/common/traceability/multipunto'
import type { MercanciaIncluidaEnPale } from '@tillora/common/traceability/paletizado'
import { useErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification, NOT_CANCELLABLE } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callFinalizarPaleConInformacionDeExistencias,
  callFinalizarPaleRetrabajoConInformacionDeExistencias,
} from '@/js/services/traceability/paletizado/finPale'
import { confirmReservedPales, RESERVED_PALES } from '../reservedPales'
import { puntoSubject } from '../puntoSubject'
import {
  noteFinish,
  settleAsMade,
  finishOf,
  forgetFinish,
  stationOf,
  endRetrabajo,
  type Station,
} from './ledger/ledger'
import { matchesCapacidad, isMixed } from './ledger/mercancia'
import { askAboutFinish } from './askAboutFinish'
import type { PuntoEnvasado } from './usePuntoEnvasado'
import type { Multipoint } from './useMultipoint'

const { Failure, Toast } = BkNotification

const joined = (...parts: (string | null | undefined)[]) => parts.filter(Boolean).join(' ')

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

  function takeAsMade(finish: FinSinConfirmar) {
    settleAsMade(ledger, finish)
    showMade(finish.PuntoPaletizado)
  }

  function takeAsReworked(punto: PuntoPaletizado, mercancia: MercanciaIncluidaEnPale[]) {
    endRetrabajo(ledger, punto, mercancia)
    envasado.restoreEnvasado(punto)
    showMade(punto)
  }

  /** `station` is the point as it was when the finish was asked for: what came since stays for the next pallet. */
  async function FinalizarPaleComunEnPuntoPaletizado(
    steps: ErpSteps,
    station: Station,
    checksReservas = true,
  ) {
    const { punto, pedido } = station
    const tipoPale = station.envasado?.Pale
    if (!tipoPale) return envasado.askForEnvasado(punto, t('production.multipoint.needsPalletType'))
    if (punto.AdmiteMixtos === false && isMixed(station.mercancia))
      return Failure(t('NoEsPosibleFinalizarPaleMixto'))

    const finish = finishOf(station)
    noteFinish(ledger, finish) // Beforehand: the app may be closed before the reply.
    const reply = await steps.writeReply(
      () =>
        callFinalizarPaleConInformacionDeExistencias(
          punto.Id,
          tipoPale.Id,
          pedido?.IdPedidoVenta ?? 0,
          finish.IdLineaPedidoVenta,
          finish.Mercancia,
          checksReservas && !!pedido,
        ),
      { preloader: `${t('GenerandoNuevoPale')}...`, backText: NOT_CANCELLABLE },
    )
    if (!reply) return
    forgetFinish(ledger, punto)

    if (reply.Valor) {
      takeAsMade(finish)
      Toast(joined(t('PaleFinalizadoCorrectamente'), cargaLegibleDe(reply)?.NumeroSerie))
    } else if (reply.Codigo !== RESERVED_PALES) {
      Failure(joined(t('NoEsPosibleFinalizarElPale'), reply.Mensaje))
    } else if (await confirmReservedPales(reply.Mensaje)) {
      await FinalizarPaleComunEnPuntoPaletizado(steps, station, false)
    }
  }

  async function FinalizarPaleRetrabajadoEnPuntoDePaletizado(
    steps: ErpSteps,
    station: Station,
    pale: PaleEnRetrabajo,
  ) {
    const { punto } = station
    const { Mercancia } = finishOf(station)
    const byKilos = !matchesCapacidad(station.totals, station.capacidad)
    const reply = await steps.writeAction(
      () => callFinalizarPaleRetrabajoConInformacionDeExistencias(punto.Id, pale.Id, Mercancia, byKilos),
      {
        preloader: t('production.multipoint.finishingRework'),
        backText: NOT_CANCELLABLE,
        onRefused: ({ Mensaje }) => Failure(joined(t('NoEspobleFinalizarPaleRetrabajo'), Mensaje)),
        askBeforeRepeat: {
          key: `retrabajo:${pale.Id}`,
          sent: Mercancia,
          onAlreadyDone: sent => takeAsReworked(punto, sent),
        },
      },
    )
    if (!reply) return
    takeAsReworked(punto, Mercancia)
    Toast(joined(t('PaleRetrabajoFinalizadoCorrectamente'), cargaLegibleDe(reply)?.NumeroSerie))
  }

  async function settleEarlierFinish(steps: ErpSteps, station: Station, earlier: FinSinConfirmar) {
    switch (await askAboutFinish(station, earlier)) {
      case 'done':
        return takeAsMade(earlier)
      case 'again':
        return FinalizarPaleComunEnPuntoPaletizado(steps, { ...station, mercancia: earlier.Mercancia })
      case 'otherWay':
        return FinalizarPaleComunEnPuntoPaletizado(steps, station)
    }
  }

  function finishStation(steps: ErpSteps, station: Station) {
    const { paleEnRetrabajo, unconfirmed } = station
    if (paleEnRetrabajo) return FinalizarPaleRetrabajadoEnPuntoDePaletizado(steps, station, paleEnRetrabajo)
    if (unconfirmed) return settleEarlierFinish(steps, station, unconfirmed)
    return FinalizarPaleComunEnPuntoPaletizado(steps, station)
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
