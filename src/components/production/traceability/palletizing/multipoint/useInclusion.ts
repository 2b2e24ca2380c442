/*
 * Turns the totals that the calculator reports into goods on the pallet. A report becomes the
 * page's edicion; confirming it works out what the new totals add to the present ones, includes
 * that in the book and prints a label for it. Cancelling and a successful confirmation both let go
 * of the point.
 */
import type { MercanciaIncluidaEnPale } from '@tillora/common/traceability/paletizado'
import type { ChangedQuantities } from '@/components/common/calculator/envaseKilos'
import { toastRefusal, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shieldTaps } from '@/js/common/feedback/dialogs'
import { t } from '@/js/i18n'
import { callImprimirEtiquetaIncluirPartidaEnPaleDePuntoPaletizado } from '@/js/services/traceability/paletizado/etiquetas'
import type { Puesto } from './libro/libro'
import { diferencia, esDeOtraFamilia, incluir } from './libro/mercancia'
import type { Multipunto } from './useMultipunto'

/** Each label is a call of its own, so that a slow printer holds up neither the next label nor a finish. */
const imprimirEtiqueta = (incluida: MercanciaIncluidaEnPale) =>
  useErpCall().writeAction(
    () =>
      callImprimirEtiquetaIncluirPartidaEnPaleDePuntoPaletizado(
        incluida.PuntoDePaletizado.Id,
        incluida.Partida.Id,
        incluida.TipoEnvasado.Envase.Id,
        incluida.CantidadKilos,
        incluida.CantidadEnvases,
      ),
    { preloader: false, onRefused: toastRefusal },
  )

/** Putting goods of the selected batch on the pallet of the selected point. */
export function useInclusion(pagina: Multipunto) {
  function CantidadKilosEnvasesMoficiada(informe: ChangedQuantities<Puesto['punto']>) {
    const puesto = pagina.seleccionado
    // A report tagged with another point than the selected one is dropped, or its totals would be
    // taken for this pallet's.
    if (!puesto?.envasado || informe.Tag.Id !== puesto.punto.Id) return
    const nuevos = { envases: informe.CantidadEnvasesModificado, kilos: informe.CantidadKilosModificado }
    const { envases, kilos } = diferencia(nuevos, puesto.totales)
    // The calculator also reports the totals that it starts from.
    if (envases || kilos || pagina.edicion) pagina.edicion = nuevos
  }

  // Batches must have finished loading because the confirmed record takes its batch from the page.
  // Without panels nothing counts as loading.
  const sePuedeConfirmar = () =>
    !!pagina.edicion &&
    pagina.edicion.envases > 0 &&
    pagina.edicion.kilos > 0 &&
    !pagina.paneles()?.cargandoPartidas()

  function CancelarEnvasesYKilosModificados() {
    shieldTaps() // Other buttons take the place of the one that was tapped.
    if (pagina.seleccionado) pagina.soltar(pagina.seleccionado.punto)
  }

  function ConfirmarEnvasesYKilosModificados() {
    // Read out first, so that the values are still at hand after the point has been let go.
    const { seleccionado: puesto, edicion, linea, libro } = pagina
    if (!puesto?.envasado || !edicion || !linea || !sePuedeConfirmar()) return
    const Partida = pagina.partida?.Partida
    // With 10 containers and 125 kilos on the pallet, entering 12 and 150 gives 2 and 25. Lower or
    // equal totals give zero or less and are turned down below, with the entry left to correct.
    const { envases, kilos } = diferencia(edicion, puesto.totales)
    if (!Partida) return BkNotification.Toast(t('NecesarioSeleccionarPartida'))
    if (envases <= 0) return BkNotification.Toast(t('CantidadEnvasesInferiorExistentePale'))
    if (kilos <= 0) return BkNotification.Toast(t('CantidadKilosInferiorExistentePale'))

    CancelarEnvasesYKilosModificados()
    if (esDeOtraFamilia(Partida, puesto.envasado))
      return BkNotification.Toast(t('EnvasesNoIncluidosFamiliaErronea'))

    const incluida = {
      LineaDeProduccion: { Id: linea.Id },
      PuntoDePaletizado: puesto.punto,
      Partida,
      CantidadEnvases: envases,
      CantidadKilos: kilos,
      TipoEnvasado: puesto.envasado,
      MovimientoDeRetrabajo: false,
    }
    // A record with the same point, batch, product and container grows by these amounts; otherwise
    // a new one is appended.
    libro.mercancia = incluir(libro.mercancia, incluida)
    // Not awaited: the goods are already in the book, and a refused label is only toasted.
    void pagina.pendiente(imprimirEtiqueta(incluida))
  }

  return {
    CantidadKilosEnvasesMoficiada,
    sePuedeConfirmar,
    ConfirmarEnvasesYKilosModificados,
    CancelarEnvasesYKilosModificados,
  }
}
