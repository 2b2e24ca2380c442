import type { PedidoDeLinea } from '@tillora/common/traceability/planificacion'
import { alertConnectionFailed, toastRefusal } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { shieldUntilSeen } from '@/js/common/feedback/dialogs'
import { connectivity } from '@/js/device/connectivity'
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
    what: 'production.planningStatus.costs.start.what',
    running: 'production.planningStatus.costs.start.running',
    done: 'production.planningStatus.costs.start.done',
  },
  stop: {
    call: callDetenerCostesPedido,
    what: 'production.planningStatus.costs.stop.what',
    running: 'production.planningStatus.costs.stop.running',
    done: 'production.planningStatus.costs.stop.done',
  },
  pause: {
    call: callPausarCostesPedido,
    what: 'production.planningStatus.costs.pause.what',
    running: 'production.planningStatus.costs.pause.running',
    done: 'production.planningStatus.costs.pause.done',
  },
  resume: {
    call: callReanudarCostesPedido,
    what: 'production.planningStatus.costs.resume.what',
    running: 'production.planningStatus.costs.resume.running',
    done: 'production.planningStatus.costs.resume.done',
  },
}

type Status = Pick<ReturnType<typeof usePlanningStatus>, 'erp' | 'linea' | 'load' | 'orEmptied'>

/** Within its line, so that no order has to wait for another one's slow reply. */
const subjectOf = (idLinea: number, { IdParteProduccionReal }: PedidoDeLinea) =>
  `linea:${idLinea}/${IdParteProduccionReal}` as const

/** The state of the costs is the ERP's: every change ends with a reload. */
export function usePedidoCosts({ erp, linea, load, orEmptied }: Status) {
  async function change(kind: keyof typeof CHANGES, pedido: PedidoDeLinea, idLinea = linea.value!.Id) {
    const { call, what, running, done } = CHANGES[kind]
    const respuesta = await erp.writeAction(() => call(pedido.IdParteProduccionReal, idLinea), {
      what: `${t(what)} · ${pedido.Pedido}`,
      subject: subjectOf(idLinea, pedido),
      preloader: t(running),
      onRefused: toastRefusal,
    })
    if (!respuesta) return
    // The order's card moves up or goes, and another one with the same button takes its place.
    BkNotification.Toast(`${pedido.Pedido} · ${t(done)}`)
    await load()
    shieldUntilSeen() // One more tap would start or stop that other order.
  }

  async function requestStop(pedido: PedidoDeLinea) {
    const idLinea = linea.value!.Id
    const isOffline = !connectivity.isOnline()
    const areAllReserved = await erp.operation(
      steps =>
        steps.readAction(() => callAreAllReserved(pedido.IdParteProduccionReal, pedido.IdLineaPedidoVenta), {
          preloader: t('production.planningStatus.costs.checking'),
          cancellable: true,
          stillWanted: () => linea.value?.Id === idLinea,
          ...orEmptied,
          ...(isOffline && { tellFailure: alertConnectionFailed }),
        }),
      { what: null, subject: subjectOf(idLinea, pedido) },
    )
    if (areAllReserved === undefined) return
    const isToFinish =
      areAllReserved === true ||
      (await confirm({
        title: t('PalesNoCompletados'),
        text: t('PaleNoCompletadoMensajeFinalizacion', { pedido: pedido.Pedido }),
        ok: t('common.finish'),
        cancel: t('common.pause'),
        onSheet: true,
        onCancel: () => change('pause', pedido, idLinea),
      }))
    if (isToFinish) return change('stop', pedido, idLinea)
  }

  return {
    start: (pedido: PedidoDeLinea) => change('start', pedido),
    resume: (pedido: PedidoDeLinea) => change('resume', pedido),
    requestStop,
  }
}
