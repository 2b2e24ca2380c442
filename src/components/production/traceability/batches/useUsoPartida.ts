/*
 * Writes changes of use for a dumped batch to the ERP, either for the whole batch or for the order
 * lines ticked in it. Both entry points reduce the row to a list of changes and hand it to one
 * function, which sends them one after another inside a single operation. The caller's callback
 * closes that operation, so it runs after the last write has been awaited.
 */
import type { PartidaVolcadaSegunConsumo } from '@tillora/common/traceability/partida'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callGestionarFueraUsoColaVolcado } from '@/js/services/traceability/paletizado/partidas'

interface Cambio {
  fueraUso: boolean
  lineas: LineaPedidoVenta[]
}

/** Takes a batch, or some of its order lines, out of use or back. `alTerminar` runs whatever the ERP said. */
export function useUsoPartida(alTerminar: () => void) {
  const { operation } = useErpCall()

  const cambiar = ({ PuntoVolcado, Partida }: PartidaVolcadaSegunConsumo, cambios: Cambio[]) =>
    operation(async erp => {
      // At most two rounds: one for what goes out of use, one for what comes back.
      for (const { fueraUso, lineas } of cambios)
        await erp.writeAction(
          () => callGestionarFueraUsoColaVolcado(PuntoVolcado.Id, Partida.Id, fueraUso, lineas),
          {
            preloader: t('production.info.changingBatchStatus'),
            cancellable: true,
            // The ERP's own reason is shown if it gives one; an empty message falls back to the
            // general text.
            onRefused: ({ Mensaje }) =>
              BkNotification.Failure(Mensaje || t('production.info.couldNotChangeBatchStatus')),
          },
        )
      alTerminar()
    })

  const cambiarPartida = (partida: PartidaVolcadaSegunConsumo) =>
    cambiar(partida, [{ fueraUso: !partida.FueraUso, lineas: [] }])

  function cambiarLineasMarcadas(partida: PartidaVolcadaSegunConsumo) {
    // With nothing ticked, or no detail at all, the list of changes ends up empty: no write is
    // sent, but the callback still runs.
    const marcadas = partida.Detalle?.filter(linea => linea.Seleccionada) ?? []
    // A line in use falls under true, to be taken out, and one out of use under false, to be
    // brought back.
    const cambios = [true, false].map(fueraUso => ({
      fueraUso,
      lineas: marcadas.filter(linea => !linea.FueraUso === fueraUso).map(linea => linea.LineaPedidoVenta),
    }))
    // To the ERP, no lines means the whole batch.
    return cambiar(
      partida,
      cambios.filter(({ lineas }) => lineas.length),
    )
  }

  return { cambiarPartida, cambiarLineasMarcadas }
}
