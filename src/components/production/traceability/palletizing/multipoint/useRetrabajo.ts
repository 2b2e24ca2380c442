/*
 * Puts a finished pallet back on the selected point so that its contents can be changed, or calls
 * that off again. Reopening reads the pallet's stock, derives the packaging from it and fetches
 * the capacity; the ledger is written only when all of that is there. Because the point can change
 * during these waits, its state is checked before and after them. Cancelling changes the ledger
 * and the selection and sends the ERP nothing.
 */
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { PaleEnRetrabajo } from '@tillora/common/traceability/multipunto'
import { toastRefusal, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callObtenerExistenciasDeUnPaleParaRetrabajo } from '@/js/services/traceability/paletizado/pales'
import { breakDownExistencias } from './ledger/existencias'
import { assignEnvasado, entryOf, isInRetrabajo, stationOf, endRetrabajo, takeOver } from './ledger/ledger'
import type { PuntoEnvasado } from './usePuntoEnvasado'
import type { Multipoint } from './useMultipoint'

/** Bringing a made pallet back to a point. The ERP hears of it only with the finish. */
export function useRetrabajo(page: Multipoint, envasado: PuntoEnvasado) {
  const { ledger } = page
  const erp = useErpCall()

  // Goods on the point refuse first, then a rework on it or a ledger that already has this pallet
  // in rework. A refusal shows its reason and returns undefined, which callers treat as false.
  function canReopen(punto: PuntoPaletizado, pale: PaleEnRetrabajo) {
    const { mercancia, paleEnRetrabajo } = stationOf(ledger, punto)
    if (mercancia.length) BkNotification.Failure(t('PaleNoReabiertoExisteUnPaleEncurso'))
    else if (paleEnRetrabajo || isInRetrabajo(ledger, pale.Id))
      BkNotification.Failure(t('PaleNoReabiertoExisteUnPaleEncursoRetrabajo'))
    else return true
  }

  async function ReabrirPaleConfeccionadoEnPuntoDePaletizado(pale: PaleEnRetrabajo) {
    const punto = page.selected?.punto
    if (!punto || !page.linea) return BkNotification.Failure(t('NecesarioEstablecerLineaYPunto'))
    if (!canReopen(punto, pale)) return
    // Taken before the waits, so the stock is entered under the line for which reopening was
    // asked.
    const linea = { Id: page.linea.Id }

    const unidad = await page.holdingLinea(
      erp.readAction(() => callObtenerExistenciasDeUnPaleParaRetrabajo(pale.Id), {
        preloader: t('ObteniendoDetallePartidasDelPale'),
        onRefused: toastRefusal,
      }),
    )
    if (unidad === undefined) return
    const existencias = unidad?.Existencias ?? []
    const breakdown = breakDownExistencias(existencias)
    if (!breakdown) return BkNotification.Failure(t('production.multipoint.noValidContainer'))
    const assignment = await envasado.withCapacidad(punto, breakdown.envasado)
    // The back key ends the preloaders, so the point may have been given other work by now.
    if (!assignment || !canReopen(punto, pale)) return

    // Must be read before `assignEnvasado` replaces the entry; afterwards it would be the reopened
    // pallet's own packaging.
    const EnvasadoAnterior = entryOf(ledger.envasados, punto)
    assignEnvasado(ledger, assignment)
    takeOver(ledger, linea, punto, { ...pale, EnvasadoAnterior }, existencias)
  }

  function cancelRetrabajo(punto: PuntoPaletizado) {
    const { paleEnRetrabajo, mercancia } = stationOf(ledger, punto)
    // A finish that is still unanswered blocks cancelling, as the pallet may already have been
    // made again.
    if (!paleEnRetrabajo || page.isAwaitingFinish(punto)) return
    endRetrabajo(ledger, punto, mercancia)
    envasado.restoreEnvasado(punto)
    page.release(punto)
  }

  return { ReabrirPaleConfeccionadoEnPuntoDePaletizado, cancelRetrabajo }
}
