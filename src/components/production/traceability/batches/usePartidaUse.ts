import type { PartidaVolcadaSegunConsumo } from '@tillora/common/traceability/partida'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callGestionarFueraUsoColaVolcado } from '@/js/services/traceability/paletizado/partidas'

interface Change {
  fueraUso: boolean
  lineas: LineaPedidoVenta[]
}

/** Takes a batch, or some of its order lines, out of use or back. `onEnded` runs whatever the ERP said. */
export function usePartidaUse(onEnded: () => void) {
  const { operation } = useErpCall()

  const change = ({ PuntoVolcado, Partida }: PartidaVolcadaSegunConsumo, changes: Change[]) =>
    operation(async erp => {
      for (const { fueraUso, lineas } of changes)
        await erp.writeAction(
          () => callGestionarFueraUsoColaVolcado(PuntoVolcado.Id, Partida.Id, fueraUso, lineas),
          {
            preloader: t('production.info.changingBatchStatus'),
            cancellable: true,
            onRefused: ({ Mensaje }) =>
              BkNotification.Failure(Mensaje || t('production.info.couldNotChangeBatchStatus')),
          },
        )
      onEnded()
    })

  const togglePartida = (partida: PartidaVolcadaSegunConsumo) =>
    change(partida, [{ fueraUso: !partida.FueraUso, lineas: [] }])

  function toggleTickedLineas(partida: PartidaVolcadaSegunConsumo) {
    const ticked = partida.Detalle?.filter(linea => linea.Seleccionada) ?? []
    const changes = [true, false].map(fueraUso => ({
      fueraUso,
      lineas: ticked.filter(linea => !linea.FueraUso === fueraUso).map(linea => linea.LineaPedidoVenta),
    }))
    // To the ERP, no lines means the whole batch.
    return change(
      partida,
      changes.filter(({ lineas }) => lineas.length),
    )
  }

  return { togglePartida, toggleTickedLineas }
}
