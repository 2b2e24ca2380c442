import { sameRecord } from '@tillora/common/entidad'
import type { Planification } from '@tillora/common/production/planificador'
import { cargaLegibleDe, type Respuesta } from '@tillora/common/respuesta'
import { savePuntoOrder } from '@/components/common/lineOrders/puntoOrder'
import {
  failureText,
  reasonOf,
  toastConnectionFailed,
  type ErpCall,
  type ErpSteps,
  type WriteOptions,
} from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t, withColon } from '@/js/i18n'
import { assignedLineOf } from '@/js/productionPlanner/views'
import {
  callDistributePlannedOrder,
  callFetchPlanificationsBySalesOrderLine,
} from '@/js/services/production/planner/planifications'
import {
  callEliminarPedidoPlanificadoEnPuntoPaletizado,
  callPlanificarPedidoEnPuntoPaletizado,
} from '@/js/services/traceability/gestionPedidos/planificacion'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { joinNames } from '@/js/utils/joinNames'
import { change, toasting } from '../plannerErp'
import { getPlanificationDepartureDate, getPlanificationTitle } from '../plannerFormatters'
import { pendingCall } from '../useProductionPlanner'
import { ownPlaceOf, type PointPlace, type Target } from './dragAndDrop'
import { palletsIn } from './planificationParts'

/** How it is told that a write was not done. */
type Telling = Pick<WriteOptions, 'tellFailure'> & { onRefused: (refusal: Respuesta) => unknown }

const planningText = (planification: Planification) =>
  t('planner.plan.planning', { title: getPlanificationTitle(planification) })

export const reorderingOptions = (planification: Planification) => ({
  what: `${t('planner.reorder.what')} · ${getPlanificationTitle(planification)}`,
  ...toasting({ preloader: t('planner.reorder.reordering'), failed: t('planner.reorder.failed') }),
})

/** In the operator's words. `to`: a point, whose name goes with it. */
export function namePallets(planification: Planification, pallets: number, to?: PointPlace) {
  const points = useProductionPlannerStore().unfilteredLinesPlanifications.flatMap(
    ({ PuntosDePaletizado }) => PuntosDePaletizado ?? [],
  )
  const at = points.find(({ Id }) => Id === to?.palletizingPointId)?.Nombre
  return joinNames(getPlanificationTitle(planification), `${withColon(t('common.pallets'))} ${pallets}`, at)
}

/** For what counts once at the place of the order line, where the board and the outputs plan too. */
export const countingOnce = (
  planification: Planification,
  what: string,
  as: 'planificar' | 'distribuir',
) => ({
  subject: `planificacion:${planification.LineaPedidoVenta!.Id}` as const,
  // There is nothing to take off: the columns show what the ERP has.
  counts: { as, what, sent: null, onDone() {}, shownByReload: true as const },
})

/** Why it cannot be planned there, as far as the device can tell. */
export function knownRefusal(planification: Planification, to: PointPlace, quantity: number) {
  if (!planification.LineaPedidoVenta?.Id || !to.productionLineId || !to.palletizingPointId || !quantity)
    return t('planner.plan.failed')
  const assigned = assignedLineOf(planification)
  if (assigned && assigned.Id !== to.productionLineId)
    return t('planner.plan.assignedLine', { line: assigned.Nombre })
}

/** Why a card has gone back that was let go over a line. */
export function tellNotTaken(planification: Planification, lineId: number) {
  const [assigned, own] = [assignedLineOf(planification), planification.PuntoPaletizado?.LineaProduccion]
  if (own?.Id === lineId) return
  const reason =
    assigned && assigned.Id !== lineId
      ? t('planner.plan.assignedLine', { line: assigned.Nombre })
      : t(own ? 'planner.distribute.needsProductionOrder' : 'planner.plan.dropOnPoint')
  BkNotification.Failure(reason)
}

export const callPlanPallets = (planification: Planification, to: PointPlace, quantity: number) =>
  callPlanificarPedidoEnPuntoPaletizado({
    productionLineId: to.productionLineId,
    palletizingPointId: to.palletizingPointId,
    quantity,
    salesOrderLineId: planification.LineaPedidoVenta!.Id,
    productionOrderId: planification.OrdenProduccion?.Id || null,
    plannedProductionOutputPartId: planification.ParteProduccionPrevistoSalida?.Id || null,
  })

/** One part of an operation that counts as a whole. */
async function planPallets(
  steps: ErpSteps,
  planification: Planification,
  to: Target,
  quantity: number,
  telling?: Telling,
) {
  const planned = await steps.writeAction(() => callPlanPallets(planification, to, quantity), {
    what: namePallets(planification, quantity, to),
    counts: 'inOperation',
    ...toasting({ preloader: planningText(planification), failed: t('planner.plan.failed') }),
    ...telling,
  })
  const id = planned && cargaLegibleDe(planned)
  if (id && to.before?.length)
    await savePuntoOrder(
      steps,
      to.palletizingPointId,
      [{ id, before: to.before, hasGrown: true }],
      reorderingOptions(planification),
    )
  return planned
}

/**
 * Whether its pallets are still pending as they were `shown`, so that they can be planned, distributed or released.
 * Others plan too. More than are `needed` make no difference.
 */
export const arePending = (
  steps: ErpSteps,
  planification: Planification,
  callPending: ReturnType<typeof pendingCall>,
  shown: Planification[],
  needed = Infinity,
) =>
  steps.onNow({
    what: getPlanificationTitle(planification),
    read: () =>
      steps.read(callPending, {
        preloader: planningText(planification),
        tellFailure: toastConnectionFailed,
      }),
    shown,
    judgedBy: pending => ({ [t('common.pallets')]: Math.min(palletsIn(pending, planification), needed) }),
  })

/** The same of a planned one: the floor makes pallets of it. */
const isStillPlanned = (steps: ErpSteps, planification: Planification) =>
  steps.onNow({
    what: getPlanificationTitle(planification),
    read: () =>
      steps.read(() => callFetchPlanificationsBySalesOrderLine(planification.LineaPedidoVenta!.Id), {
        preloader: planningText(planification),
        tellFailure: toastConnectionFailed,
      }),
    shown: [planification],
    judgedBy: planned => ({
      [t('common.pallets')]: planned.find(
        ({ IdPartesProduccionPrevistoSalidaPuntoPaletizado: id }) =>
          id === planification.IdPartesProduccionPrevistoSalidaPuntoPaletizado,
      )?.CantidadPalet,
    }),
  })

/** Plans pallets of a pending card. `reload`: the columns that it changes. */
export function planOrder(
  erp: ErpCall,
  planification: Planification,
  to: Target,
  quantity: number,
  reload: () => Promise<unknown>,
) {
  const refusal = knownRefusal(planification, to, quantity)
  if (refusal) return BkNotification.Failure(refusal)
  const [callPending, shown] = [pendingCall(), useProductionPlannerStore().allPendingPlanifications]
  const about = namePallets(planification, quantity, to)
  return change(
    erp,
    async steps =>
      (await arePending(steps, planification, callPending, shown)) &&
      planPallets(steps, planification, to, quantity),
    countingOnce(planification, about, 'planificar'),
    { done: t('planner.plan.done'), about, reload },
  )
}

/** With what leads to it among the pending orders. */
const nameWithDay = (planification: Planification) =>
  `${getPlanificationTitle(planification)} (${t('planner.orderLine.departure')} ${getPlanificationDepartureDate(planification)})`

/** Of several only the days: a line may have held dozens. */
function nameNotListed(hidden: Planification[]) {
  if (hidden.length === 1) return nameWithDay(hidden[0]!)
  const days = new Set(hidden.map(order => getPlanificationDepartureDate(order, 'DD/MM/YYYY')))
  return `${t('planner.unplanAll.orders', { count: hidden.length })} (${t('planner.orderLine.departure')} ${[...days].join(', ')})`
}

const nameUnplanning = (planification: Planification) =>
  `${t('planner.unplan.button')} · ${getPlanificationTitle(planification)}`

export async function deletePlanification(
  steps: ErpSteps,
  planification: Planification,
  { preloader, ...options }: Pick<WriteOptions, 'reload' | 'tellFailure'> & { preloader: string },
) {
  const {
    IdPartesProduccionPrevistoSalidaPuntoPaletizado: id,
    PuntoPaletizado,
    LineaPedidoVenta,
  } = planification
  const texts = { preloader, failed: t('planner.unplan.failed') }
  if (!id || !PuntoPaletizado || !LineaPedidoVenta) return void BkNotification.Failure(texts.failed)
  return steps.writeAction(
    () => callEliminarPedidoPlanificadoEnPuntoPaletizado(id, PuntoPaletizado.Id, LineaPedidoVenta.Id),
    { what: nameUnplanning(planification), ...toasting(texts), ...options },
  )
}

/** The lines hold the orders of all days, but the pending column shows one: what is unplanned may be out of sight. */
export function tellNotListed(unplanned: Planification[]) {
  const { allPendingPlanifications: shown, isPendingOutdated } = useProductionPlannerStore()
  const hidden = unplanned.filter(
    one => !shown.some(other => sameRecord(other.LineaPedidoVenta, one.LineaPedidoVenta)),
  )
  if (hidden.length && !isPendingOutdated)
    BkNotification.Toast(t('planner.unplan.notListed', { orders: nameNotListed(hidden) }), 8000)
}

export const unplanOrder = (
  erp: ErpCall,
  planification: Planification,
  preloader: string,
  reload: () => Promise<unknown>,
) =>
  change(
    erp,
    steps => deletePlanification(steps, planification, { preloader }),
    { what: nameUnplanning(planification) },
    {
      done: t('planner.unplan.done'),
      about: getPlanificationTitle(planification),
      reload: () => reload().then(() => tellNotListed([planification])),
    },
  )

/** Its pallets have been taken off their point: that must not pass by as a toast. */
function tellingOfLeft(planification: Planification): Telling {
  const left = t('planner.plan.left', { title: nameWithDay(planification) })
  const tell = (reason: string) => BkNotification.Alert(`${reason}\n\n${left}`, t('common.error'))
  return {
    onRefused: refusal => tell(reasonOf(refusal)),
    tellFailure: error => tell(failureText(error)),
  }
}

/**
 * The ERP cannot move pallets between the points of a line: all are unplanned, `quantity` is planned at the
 * new point and the rest at the old one. What is left unplanned by a refusal is back among the pending ones.
 */
async function moveWithinLine(
  steps: ErpSteps,
  planification: Planification,
  from: Target,
  to: Target,
  quantity: number,
) {
  const telling = tellingOfLeft(planification)
  const { tellFailure } = telling
  const preloader = t('planner.unplan.unplanning')
  if (!(await deletePlanification(steps, planification, { preloader, tellFailure }))) return
  const planned = await planPallets(steps, planification, to, quantity, telling)
  const rest = planification.CantidadPalet - quantity
  return planned && rest > 0 ? planPallets(steps, planification, from, rest, telling) : planned
}

const callDistribute = (planification: Planification, to: PointPlace, quantity: number) =>
  callDistributePlannedOrder({
    productionOrderId: planification.OrdenProduccion!.Id,
    salesOrderLineId: planification.LineaPedidoVenta!.Id,
    pendingPalletId: planification.IdPartesProduccionPrevistoSalidaPuntoPaletizado!,
    productionLineId: to.productionLineId,
    palletizingPointId: to.palletizingPointId,
    quantity,
  })

/** Moves pallets of a planned card to another point. */
export function movePallets(
  erp: ErpCall,
  planification: Planification,
  to: Target,
  quantity: number,
  reload: () => Promise<unknown>,
) {
  const isSameLine = planification.PuntoPaletizado?.LineaProduccion?.Id === to.productionLineId
  const refusal = isSameLine && knownRefusal(planification, to, quantity)
  if (refusal) return BkNotification.Failure(refusal)
  const from = ownPlaceOf(useProductionPlannerStore().unfilteredLinesPlanifications, planification)
  async function move(steps: ErpSteps) {
    if (!(await isStillPlanned(steps, planification))) return
    if (isSameLine) return moveWithinLine(steps, planification, from, to, quantity)
    return steps.writeAction(() => callDistribute(planification, to, quantity), {
      counts: 'inOperation',
      ...toasting({
        preloader: t('planner.distribute.distributing'),
        failed: t('planner.distribute.failed'),
      }),
    })
  }
  const about = namePallets(planification, quantity, to)
  return change(erp, move, countingOnce(planification, about, 'planificar'), {
    done: t(isSameLine ? 'planner.plan.done' : 'planner.distribute.done'),
    about,
    reload,
  })
}
