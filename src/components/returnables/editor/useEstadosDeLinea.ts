/*
 * Changes the state of one line or of all lines of an order in the ERP and shows it on the page
 * once the write has succeeded. Both returned functions go through change, which posts the ids and
 * then puts the new state into the held lines. A refusal or a failure leaves those lines as they
 * were.
 */
import { findRecord } from '@tillora/common/entidad'
import type { LineaRetornable } from '@tillora/common/sales/retornables'
import { reasonOf } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callChangeOrderStatus } from '@/js/services/returnables/orders'
import { useReturnablePackages } from '../useReturnablePackages'
import { lineasOf } from './lineasRetornables'
import type { HeldRetornable } from './useRetornable'

/** The states of an order's lines, which change in the ERP at once. A line added on this page has none there. */
export function useEstadosDeLinea({ erp, record, setLineas }: HeldRetornable) {
  const { OrderLineStatuses } = useReturnablePackages()

  // Starts from the lines as they are when the reply arrives and replaces the state alone, so
  // other edits made in the meantime survive.
  const showEstados = (changed: Pick<LineaRetornable, 'Id' | 'EstadoLinea'>[]) =>
    setLineas(
      lineasOf(record.value).map(linea => ({
        ...linea,
        EstadoLinea: (findRecord(changed, linea) ?? linea).EstadoLinea,
      })),
    )

  async function change(lineas: LineaRetornable[], EstadoLinea: number, refused: string, failed: string) {
    // Added lines have Id 0 and drop out: ids 4, 0 and 7 are posted as "4,7", and the added line
    // keeps its state.
    const ids = lineas.map(({ Id }) => Id).filter(Boolean)
    const what = [t('returnables.order'), record.value?.Id, OrderLineStatuses.value[EstadoLinea]].join(' ')
    const isDone = await erp.writeAction(() => callChangeOrderStatus(ids.join(), EstadoLinea), {
      what,
      preloader: false,
      onRefused: refusal => BkNotification.Failure([refused, reasonOf(refusal)].join('. ')),
      tellFailure: () => BkNotification.Failure(failed),
    })
    if (isDone) showEstados(ids.map(Id => ({ Id, EstadoLinea })))
    return !!isDone
  }

  async function changeLineaEstado(linea: LineaRetornable, estado: number) {
    const failed = t('returnables.state.lineFailed')
    if (linea.Id) await change([linea], estado, failed, failed)
  }

  async function changePedidoEstado(estado: number | null) {
    const lineas = record.value?.Lineas
    // Compared with null, so that a state of 0 is accepted as a choice.
    if (!lineas || estado === null) return void BkNotification.Failure(t('returnables.state.needed'))
    const isDone = await change(
      lineas,
      estado,
      t('returnables.state.orderRefused'),
      t('returnables.state.orderFailed'),
    )
    if (isDone) BkNotification.Toast(t('returnables.state.orderChanged'))
    return isDone
  }

  return { changeLineaEstado, changePedidoEstado }
}
