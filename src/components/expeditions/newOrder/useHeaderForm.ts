import { EstadoOrdenCarga, type OrdenCarga, type Vehiculo } from '@tillora/common/sales/expedicion'
import { shallowReactive } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { formatDate } from '@/js/utils/date'
import { formatTypedNumber } from '@/js/utils/number'
import { alerted, withRefusal } from '../erpFailure'
import { LIST_PATH, type ExpeditionKind } from '../expeditionKind'
import { numberOf, subjectOf } from '../ordenCarga'
import { readTemperatura } from '../temperatura'

/** The transport data of an order. Saving creates the order while its `Id` is 0. */
export function useHeaderForm(orden: OrdenCarga, kind: ExpeditionKind, isNew: boolean) {
  const { stack, isActive } = usePage()
  const erp = useErpCall({ subject: () => subjectOf(orden) })
  const { MuelleCarga, Transportista, Conductor, Dni, Temperatura, Matricula2, Observaciones } = orden
  const fields = shallowReactive({
    MuelleCarga,
    Transportista,
    Conductor,
    Dni,
    Temperatura: typeof Temperatura === 'number' ? formatTypedNumber(Temperatura, 3) : (Temperatura ?? ''),
    Matricula2,
    Observaciones,
  })
  const plate = shallowReactive({ vehiculo: null as Vehiculo | null, typed: orden.Matricula ?? '' })
  let arrival = new Date()

  function askBeforeRepeat() {
    const clientes = orden.Lineas?.map(
      linea => (linea.Cliente ?? linea.LineaPedidoVenta?.PedidoVenta.Cliente)?.Nombre,
    )
    const goods = orden.Lineas?.map(
      ({ LineaPedidoVenta, Direccion, Producto }) =>
        LineaPedidoVenta?.Id ?? `${Direccion?.Id}-${Producto?.Id}`,
    )
    return {
      key: `ordenCarga:new:${goods}`,
      what: `${t('commercialization.common.newExpedition')}: ${[...new Set(clientes)].join(', ')}`,
      onAlreadyDone: () => stack.returnTo(LIST_PATH, { reload: true }),
    }
  }

  async function save() {
    const Temperatura = readTemperatura(fields.Temperatura)
    if (Temperatura === undefined) return
    const sent: OrdenCarga = {
      ...orden,
      ...fields,
      Temperatura,
      Matricula: plate.vehiculo?.Matricula ?? (plate.typed.trim() || null),
      EstadoOrdenCarga: EstadoOrdenCarga.Pendiente,
      FechaLlegada: arrival.toISOString(),
      FechaSalida: formatDate(new Date(), 'YYYY-MM-DD HH:mm:ss'),
    }
    async function send() {
      const reply = await withRefusal(kind.callSave(sent))
      if (!reply) throw new Error('The saved loading order has not come back')
      return reply
    }
    const done = await erp.write(send, {
      onRefused: alerted(kind.text('commercialization.info.loadingOrderNotCreated')).onRefused,
      tellFailure: alerted(t('common.error')).tellFailure, // It may have been saved all the same.
      preloader: kind.text('commercialization.info.savingLoadingOrder'),
      askBeforeRepeat: orden.Id ? undefined : askBeforeRepeat(),
    })
    if (!done) return

    const saved = done.reply
    Object.assign(orden, saved)
    if (!isActive.value)
      return BkNotification.Toast(t('commercialization.info.loadingOrderSaved', { order: numberOf(saved) }))
    // The pages that have built it go, so that no way back leads to a second order.
    await stack.returnTo(
      kind.paths.document,
      { expeditionDocument: saved, reload: true },
      isNew ? kind.paths.lines : undefined,
    )
  }

  return { fields, plate, setArrival: (date: Date) => void (arrival = date), save }
}
