import type { MercanciaIncluidaEnPale } from '@tillora/common/traceability/paletizado'
import type { ChangedQuantities } from '@/components/common/calculator/envaseKilos'
import { alertConnectionFailed, toastRefusal, useErpCall } from '@/composables/useErpCall'
import { PATIENCE_MS } from '@/js/common/erp/attempt'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shieldUntilSeen } from '@/js/common/feedback/dialogs'
import { t } from '@/js/i18n'
import { callImprimirEtiquetaIncluirPartidaEnPaleDePuntoPaletizado } from '@/js/services/traceability/paletizado/etiquetas'
import { sleep } from '@/js/utils/sleep'
import type { Station } from './ledger/ledger'
import { difference, isOfOtherFamilia, include } from './ledger/mercancia'
import type { Multipoint } from './useMultipoint'

/** Each label is a call of its own, so that a slow printer holds up neither the next label nor a finish. */
function printEtiqueta(included: MercanciaIncluidaEnPale) {
  const what = t('production.multipoint.label', {
    point: included.PuntoDePaletizado.Codigo,
    envases: included.CantidadEnvases,
  })
  return useErpCall().print(
    () =>
      callImprimirEtiquetaIncluirPartidaEnPaleDePuntoPaletizado(
        included.PuntoDePaletizado.Id,
        included.Partida.Id,
        included.TipoEnvasado.Envase.Id,
        included.CantidadKilos,
        included.CantidadEnvases,
      ),
    {
      what,
      onRefused: toastRefusal,
      // Unnamed, it would read as if the goods had not been taken.
      tellFailure: error => alertConnectionFailed(error, what),
    },
  )
}

/** Putting goods of the selected batch on the pallet of the selected point. */
export function useMercanciaEntry(page: Multipoint) {
  function CantidadKilosEnvasesMoficiada(report: ChangedQuantities<Station['punto']>) {
    const station = page.selected
    if (!station?.envasado || report.Tag.Id !== station.punto.Id) return
    const updated = { envases: report.CantidadEnvasesModificado, kilos: report.CantidadKilosModificado }
    const { envases, kilos } = difference(updated, station.totals)
    // The calculator also reports the totals that it starts from.
    if (envases || kilos || page.draft) page.draft = updated
  }

  /** Also while a total is typed: the tap on the button leaves its field. */
  const canConfirm = () =>
    (page.isTyping || (!!page.draft && page.draft.envases > 0 && page.draft.kilos > 0)) &&
    !page.panels()?.isLoadingPartidas()

  function CancelarEnvasesYKilosModificados() {
    shieldUntilSeen() // Other buttons take the place of the one that was tapped.
    if (page.selected) page.release(page.selected.punto)
  }

  function ConfirmarEnvasesYKilosModificados() {
    const { selected: station, draft, linea, ledger } = page
    if (!station?.envasado || !draft || !linea || !canConfirm()) return
    if (page.isAwaitingAssignment(station.punto)) return
    const Partida = page.partida?.Partida
    const { envases, kilos } = difference(draft, station.totals)
    if (!Partida) return BkNotification.Failure(t('NecesarioSeleccionarPartida'))
    if (envases <= 0) return BkNotification.Failure(t('CantidadEnvasesInferiorExistentePale'))
    if (kilos <= 0) return BkNotification.Failure(t('CantidadKilosInferiorExistentePale'))
    if (isOfOtherFamilia(Partida, station.envasado))
      return BkNotification.Failure(t('EnvasesNoIncluidosFamiliaErronea'))

    CancelarEnvasesYKilosModificados()
    const included = {
      LineaDeProduccion: { Id: linea.Id },
      PuntoDePaletizado: station.punto,
      Partida,
      CantidadEnvases: envases,
      CantidadKilos: kilos,
      TipoEnvasado: station.envasado,
      MovimientoDeRetrabajo: false,
    }
    ledger.mercancia = include(ledger.mercancia, included)
    void page.holdingLinea(Promise.race([printEtiqueta(included), sleep(PATIENCE_MS)])) // A printer may never answer.
  }

  return {
    setTyping: (isTyping: boolean) => void (page.isTyping = isTyping),
    CantidadKilosEnvasesMoficiada,
    canConfirm,
    ConfirmarEnvasesYKilosModificados,
    CancelarEnvasesYKilosModificados,
  }
}
