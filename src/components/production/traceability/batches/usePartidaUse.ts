/*
 * Changes whether a batch or its ticked order lines are in use, by way of the ERP. Both public
 * functions turn the row into a list of changes, which one shared function writes in sequence
 * within a single operation before it asks the panel to reload. Each batch has its own subject,
 * built from its Id, and the texts told to the user name the order lines concerned, or the batch
 * when there are none.
 */
import type { PartidaVolcadaSegunConsumo } from '@tillora/common/traceability/partida'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { reasonOf, useErpCall, type Subject } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { FormatearIdentificadorPartida } from '@/js/common/BkNumerationSupport'
import { t } from '@/js/i18n'
import { callGestionarFueraUsoColaVolcado } from '@/js/services/traceability/paletizado/partidas'
import { lineaPedidoText } from './partidas'

interface Change {
  /**
   * The state to be set, not the present one.
   */
  fueraUso: boolean
  lineas: LineaPedidoVenta[]
}

interface Panel {
  rows: () => PartidaVolcadaSegunConsumo[]
  /** Runs after a change, whatever the ERP said. */
  reload: () => unknown
}

const subjectOf = ({ Partida }: PartidaVolcadaSegunConsumo): Subject => `partida:${Partida?.Id}`

/** Takes a batch, or some of its order lines, out of use or back. */
export function usePartidaUse({ rows, reload }: Panel) {
  // Passed as a function, so the subjects can be worked out from the rows shown at that moment.
  const { operation } = useErpCall({ subject: () => rows().map(subjectOf), reload })

  async function change(row: PartidaVolcadaSegunConsumo, changes: Change[]) {
    const partida = FormatearIdentificadorPartida(row.Partida)
    await operation(
      async erp => {
        // Each write is awaited before the next begins, so the two directions of one change are
        // not sent at once.
        for (const { fueraUso, lineas } of changes) {
          const names = lineas.length ? lineas.map(lineaPedidoText).join(', ') : partida
          await erp.writeAction(
            () => callGestionarFueraUsoColaVolcado(row.PuntoVolcado.Id, row.Partida!.Id, fueraUso, lineas),
            {
              what: fueraUso
                ? t('production.batches.works.outOfUse', { names })
                : t('production.batches.works.use', { names }),
              preloader: t('production.info.changingBatchStatus'),
              onRefused: refusal =>
                BkNotification.Failure(
                  `${t('production.info.couldNotChangeBatchStatus')} ${reasonOf(refusal)}`,
                ),
            },
          )
        }
      },
      { what: t('production.batches.works.change', { names: partida }), subject: subjectOf(row) },
    )
    // Not awaited: the returned promise can settle before the fresh rows are there.
    void reload()
  }

  // The new state is the opposite of the one in the row as given, so a stale row would ask for the
  // state the batch already has.
  const togglePartida = (partida: PartidaVolcadaSegunConsumo) =>
    change(partida, [{ fueraUso: !partida.FueraUso, lineas: [] }])

  function toggleTickedLineas(partida: PartidaVolcadaSegunConsumo) {
    const ticked = partida.Detalle?.filter(linea => linea.Seleccionada) ?? []
    // Ticked lines are split by the state they are to get. With A in use and B out of use, the
    // result is true for [A] and false for [B]; with A alone, the second group is empty and is
    // filtered out below.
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
