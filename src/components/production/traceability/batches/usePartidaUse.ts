import type { PartidaVolcadaSegunConsumo } from '@tillora/common/traceability/partida'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { useErpCall, type Subject } from '@/composables/useErpCall'
import { BkNotification, NOT_CANCELLABLE } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callGestionarFueraUsoColaVolcado } from '@/js/services/traceability/paletizado/partidas'

interface Change {
  fueraUso: boolean
  lineas: LineaPedidoVenta[]
}

interface Panel {
  rows: () => PartidaVolcadaSegunConsumo[]
  /** Runs after a change, whatever the ERP said. */
  reload: () => unknown
}

const subjectOf = ({ Partida }: PartidaVolcadaSegunConsumo): Subject => `partida:${Partida.Id}`

/** Takes a batch, or some of its order lines, out of use or back. */
export function usePartidaUse({ rows, reload }: Panel) {
  const { operation } = useErpCall({ subject: () => rows().map(subjectOf), reload })

  /** Once begun, all its calls go out: stopping between them would leave every ticked line out of use. */
  const change = (row: PartidaVolcadaSegunConsumo, changes: Change[]) =>
    operation(
      async erp => {
        for (const { fueraUso, lineas } of changes)
          await erp.writeAction(
            () => callGestionarFueraUsoColaVolcado(row.PuntoVolcado.Id, row.Partida.Id, fueraUso, lineas),
            {
              preloader: t('production.info.changingBatchStatus'),
              backText: NOT_CANCELLABLE,
              onRefused: ({ Mensaje }) =>
                BkNotification.Failure(Mensaje || t('production.info.couldNotChangeBatchStatus')),
              reload: () => {}, // Once, after the last call.
            },
          )
        void reload()
      },
      { subject: subjectOf(row) },
    )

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
