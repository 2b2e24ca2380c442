import { cargaLegibleDe } from '@tillora/common/respuesta'
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { FinSinConfirmar, PaleEnRetrabajo } from '@tillora/common/traceability/multipunto'
import { useErpCall } from '@/composables/useErpCall'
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

  async function FinalizarPaleComunEnPuntoPaletizado(station: Station, checksReservas = true) {
    const { punto, pedido } = station
    const tipoPale = station.envasado?.Pale
    if (!tipoPale) return envasado.askForEnvasado(punto, t('production.multipoint.needsPalletType'))
    if (punto.AdmiteMixtos === false && isMixed(station.mercancia))
      return Failure(t('NoEsPosibleFinalizarPaleMixto'))

    const finish = finishOf(station)
    function call() {
      noteFinish(ledger, finish) // Beforehand: the app may be closed before the answer comes.
      return callFinalizarPaleConInformacionDeExistencias(
        punto.Id,
        tipoPale!.Id,
        pedido?.IdPedidoVenta ?? 0,
        finish.IdLineaPedidoVenta,
        finish.Mercancia,
        checksReservas && !!pedido,
      )
    }
    const reply = await page.holdingLinea(
      erp.writeReply(call, {
        subject: puntoSubject(punto),
        preloader: `${t('GenerandoNuevoPale')}...`,
        backText: NOT_CANCELLABLE,
      }),
    )
    if (!reply) return
    if (reply.Valor) {
      settleAsMade(ledger, finish)
      Toast(joined(t('PaleFinalizadoCorrectamente'), cargaLegibleDe(reply)?.NumeroSerie))
      return showMade(punto)
    }
    forgetFinish(ledger, punto)
    if (reply.Codigo !== RESERVED_PALES) Failure(joined(t('NoEsPosibleFinalizarElPale'), reply.Mensaje))
    else if (await confirmReservedPales(reply.Mensaje))
      await FinalizarPaleComunEnPuntoPaletizado(station, false) // The pallet that was asked about, not what came since.
  }

  async function FinalizarPaleRetrabajadoEnPuntoDePaletizado(station: Station, pale: PaleEnRetrabajo) {
    const { punto } = station
    const { Mercancia } = finishOf(station)
    const byKilos = !matchesCapacidad(station.totals, station.capacidad)
    function showReworked(sent: typeof Mercancia) {
      endRetrabajo(ledger, punto, sent)
      envasado.restoreEnvasado(punto)
      showMade(punto)
    }
    const reply = await page.holdingLinea(
      erp.writeAction(
        () => callFinalizarPaleRetrabajoConInformacionDeExistencias(punto.Id, pale.Id, Mercancia, byKilos),
        {
          subject: puntoSubject(punto),
          preloader: t('production.multipoint.finishingRework'),
          backText: NOT_CANCELLABLE,
          onRefused: ({ Mensaje }) => Failure(joined(t('NoEspobleFinalizarPaleRetrabajo'), Mensaje)),
          askBeforeRepeat: { key: `retrabajo:${pale.Id}`, sent: Mercancia, onAlreadyDone: showReworked },
        },
      ),
    )
    if (!reply) return
    showReworked(Mercancia)
    Toast(joined(t('PaleRetrabajoFinalizadoCorrectamente'), cargaLegibleDe(reply)?.NumeroSerie))
  }

  async function settleEarlierFinish(station: Station, finish: FinSinConfirmar) {
    const choice = await askAboutFinish(station, finish)
    if (choice === 'otherWay') await FinalizarPaleComunEnPuntoPaletizado(station)
    if (choice === 'again')
      await FinalizarPaleComunEnPuntoPaletizado({ ...station, mercancia: finish.Mercancia })
    if (choice !== 'done') return
    settleAsMade(ledger, finish)
    showMade(station.punto)
  }

  async function FinalizarPaleEnPuntoDePaletizado(punto: PuntoPaletizado) {
    if (page.draft || !page.select(punto) || page.isAwaitingFinish(punto)) return
    const station = stationOf(ledger, punto)
    if (!station.envasado) return envasado.askForEnvasado(punto, t('EsNecesarioEstablecerElTipoEnvasado'))
    if (!station.mercancia.length) return Failure(t('ElPaleNoContieneExistencias'))
    if (station.paleEnRetrabajo)
      return FinalizarPaleRetrabajadoEnPuntoDePaletizado(station, station.paleEnRetrabajo)
    if (station.unconfirmed) return settleEarlierFinish(station, station.unconfirmed)
    await FinalizarPaleComunEnPuntoPaletizado(station)
  }

  return { FinalizarPaleEnPuntoDePaletizado }
}
