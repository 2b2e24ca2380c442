import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { PaleEnRetrabajo } from '@tillora/common/traceability/multipunto'
import { forgetUnconfirmed, toastRefusal, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callObtenerExistenciasDeUnPaleParaRetrabajo } from '@/js/services/traceability/paletizado/pales'
import { desglosarExistencias } from './libro/existencias'
import { asignarEnvasado, estaEnRetrabajo, puestoDe, terminarRetrabajo } from './libro/libro'
import { incluir } from './libro/mercancia'
import type { Envasado } from './useEnvasado'
import type { Multipunto } from './useMultipunto'

/** Bringing a made pallet back to a point. The ERP hears of it only with the finish. */
export function useRetrabajo(pagina: Multipunto, envasado: Envasado) {
  const { libro } = pagina
  const erp = useErpCall()

  function sePuedeReabrir(punto: PuntoPaletizado, pale: PaleEnRetrabajo) {
    const { mercancia, paleEnRetrabajo } = puestoDe(libro, punto)
    if (mercancia.length) BkNotification.Toast(t('PaleNoReabiertoExisteUnPaleEncurso'))
    else if (paleEnRetrabajo || estaEnRetrabajo(libro, pale.Id))
      BkNotification.Toast(t('PaleNoReabiertoExisteUnPaleEncursoRetrabajo'))
    else return true
  }

  async function ReabrirPaleConfeccionadoEnPuntoDePaletizado(pale: PaleEnRetrabajo) {
    const punto = pagina.seleccionado?.punto
    if (!punto || !pagina.linea) return BkNotification.Toast(t('NecesarioEstablecerLineaYPunto'))
    if (!sePuedeReabrir(punto, pale)) return
    const LineaDeProduccion = { Id: pagina.linea.Id }

    const unidad = await pagina.pendiente(
      erp.readAction(() => callObtenerExistenciasDeUnPaleParaRetrabajo(pale.Id), {
        preloader: t('ObteniendoDetallePartidasDelPale'),
        onRefused: toastRefusal,
      }),
    )
    if (unidad === undefined) return
    const desglose = desglosarExistencias(unidad?.Existencias ?? [])
    if (!desglose || desglose.incompleto) BkNotification.Toast(t('production.multipoint.noValidContainer'))
    const asignado = desglose && (await envasado.conCapacidad(punto, desglose.envasado))
    // The back key ends the preloaders, so the point may have been given other work by now.
    if (!asignado || !sePuedeReabrir(punto, pale)) return

    forgetUnconfirmed(`retrabajo:${pale.Id}`) // The goods are now those that the ERP holds.
    asignarEnvasado(libro, asignado, pale)
    for (const registro of desglose.mercancia)
      libro.mercancia = incluir(libro.mercancia, { LineaDeProduccion, PuntoDePaletizado: punto, ...registro })
  }

  function cancelarRetrabajo(punto: PuntoPaletizado) {
    const { paleEnRetrabajo, mercancia } = puestoDe(libro, punto)
    if (!paleEnRetrabajo || pagina.isAwaitingFin(punto)) return
    terminarRetrabajo(libro, punto, mercancia)
    envasado.restaurarEnvasado(punto)
    pagina.soltar(punto)
  }

  return { ReabrirPaleConfeccionadoEnPuntoDePaletizado, cancelarRetrabajo }
}
