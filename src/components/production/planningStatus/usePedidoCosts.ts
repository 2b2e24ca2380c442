import type { PedidoDeLinea } from '@tillora/common/traceability/planificacion'
import { toastRefusal } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callComprobarSiTodosLosPalesYEnvasesDeLaLineaPedidoHanSidoReservadoAlPedido as callAreAllReserved,
  callDetenerCostesPedido,
  callIniciarCostesPedido,
  callPausarCostesPedido,
  callReanudarCostesPedido,
} from '@/js/services/traceability/gestionPedidos/costes'
import type { usePlanningStatus } from './usePlanningStatus'

const CHANGES = {
  start: {
    call: callIniciarCostesPedido,
    running: 'production.planningStatus.costs.start.running',
    done: 'production.planningStatus.costs.start.done',
  },
  stop: {
    call: callDetenerCostesPedido,
    running: 'production.planningStatus.costs.stop.running',
    done: 'production.planningStatus.costs.stop.done',
  },
  pause: {
    call: callPausarCostesPedido,
    running: 'production.planningStatus.costs.pause.running',
    done: 'production.planningStatus.costs.pause.done',
  },
  resume: {
    call: callReanudarCostesPedido,
    running: 'production.planningStatus.costs.resume.running',
    done: 'production.planningStatus.costs.resume.done',
  },
}

type Status = Pick<ReturnType<typeof usePlanningStatus>, 'erp' | 'linea' | 'load' | 'orEmptied'>
type Ask = (title: string, text: string, onFinish: () => unknown, onPause: () => unknown) => void

/** The state of the costs is the ERP's: every change ends with a reload. */
export function usePedidoCosts({ erp, linea, load, orEmptied }: Status, askFinishOrPause: Ask) {
  const change = (kind: keyof typeof CHANGES, pedido: PedidoDeLinea, idLinea = linea.value!.Id) =>
    erp.operation(async steps => {
      const { call, running, done } = CHANGES[kind]
      const respuesta = await steps.writeReply(() => call(pedido.IdParteProduccionReal, idLinea), {
        subject: `linea:${idLinea}`,
        preloader: t(running),
        cancellable: true,
      })
      if (!respuesta) return
      if (respuesta.Valor) BkNotification.Toast(t(done))
      else toastRefusal(respuesta)
      await load()
    })

  async function requestStop(pedido: PedidoDeLinea) {
    const idLinea = linea.value!.Id
    const areAllReserved = await erp.operation(steps =>
      steps.readAction(() => callAreAllReserved(pedido.IdParteProduccionReal, pedido.IdLineaPedidoVenta), {
        preloader: t('production.planningStatus.costs.checking'),
        cancellable: true,
        stillWanted: () => !steps.isCancelled() && linea.value?.Id === idLinea,
        ...orEmptied,
      }),
    )
    if (areAllReserved === undefined) return
    if (areAllReserved === true) return change('stop', pedido, idLinea)
    askFinishOrPause(
      t('PalesNoCompletados'),
      t('PaleNoCompletadoMensajeFinalizacion', { pedido: pedido.Pedido }),
      () => change('stop', pedido, idLinea),
      () => change('pause', pedido, idLinea),
    )
  }

  return {
    start: (pedido: PedidoDeLinea) => change('start', pedido),
    resume: (pedido: PedidoDeLinea) => change('resume', pedido),
    requestStop,
  }
}
