import { sameRecord } from '@tillora/common/entidad'
import { groupBy } from '@tillora/common/objects'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import type { InfoDistribucionPlanificacion } from '@tillora/common/traceability/planificacion'
import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { newEntry, reasonOf, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shieldUntilSeen } from '@/js/common/feedback/dialogs'
import { t, withColon } from '@/js/i18n'
import { joinNames } from '@/js/utils/joinNames'
import { callDistribuirPlanificacionXLineasProduccion } from '@/js/services/traceability/gestionPedidos/planificacion'
import type { Card } from '../board/boardCards'
import { numberOf, readPending } from '../planningWrite'

export interface DistributionProps {
  productionLine: LineaProduccion | null
  salesOrderLine: Card
  erp: ErpCall
  /** Reloads the board. */
  reload: () => Promise<unknown>
  /** What the board has pending of the order line; undefined while it does not know. */
  pendingPales: (card: Card) => number | undefined
}

/** One tap on "add". */
interface Addition {
  entry: string
  linea: LineaProduccion
  pales: number
}

/** `onChange`: the ERP has them, or has been found to have them, and nothing else is left to send. */
export function useDistribution(props: DistributionProps, onChange: () => void) {
  const additions = shallowRef<Addition[]>([])
  const destination = shallowRef<LineaProduccion | null>(null)
  /** Since the order line was opened. */
  const alreadySent = ref(0)
  /** What was pending before the latest was sent, and what that took: by the next tap, a reload may already show it. */
  let latest: { pending: number; pales: number } | undefined
  let isGone = false
  onScopeDispose(() => (isGone = true))
  const palesOf = (list: Addition[]) => list.reduce((sum, { pales }) => sum + pales, 0)
  /** Another tablet may have taken some since. */
  const cantidadMaxima = computed(() =>
    Math.min(
      (props.salesOrderLine.CantidadPalet ?? 0) - alreadySent.value,
      props.pendingPales(props.salesOrderLine) ?? Infinity,
    ),
  )
  const cantidadDistribuida = computed(() => palesOf(additions.value))
  const cantidadDisponible = computed(() => Math.max(0, cantidadMaxima.value - cantidadDistribuida.value))

  /** One for each line. */
  const rows = computed((): InfoDistribucionPlanificacion[] => {
    const { IdLineaPedidoVenta: Id, ParteProduccionPrevistoSalida } = props.salesOrderLine
    return [...groupBy(additions.value, ({ linea }) => linea.Id).values()].map(ofLinea => ({
      LineaPedidoVenta: { Id },
      ParteProduccionPrevistoSalida,
      Cantidad: palesOf(ofLinea),
      LineaProduccionDestino: ofLinea[0]!.linea,
    }))
  })

  function chooseDestination(linea: LineaProduccion | null) {
    const isOrigin = sameRecord(linea, props.productionLine)
    if (isOrigin)
      BkNotification.Failure(
        t('production.manageProductionLines.distributeOrderPopup.validation.sameLineToastText'),
      )
    destination.value = isOrigin ? null : linea
  }

  function add(pales: number) {
    const linea = destination.value
    if (!linea)
      return BkNotification.Failure(
        t('production.manageProductionLines.distributeOrderPopup.validation.noLineSelectedToastText'),
      )
    if (!pales)
      return BkNotification.Failure(
        t('production.manageProductionLines.distributeOrderPopup.validation.minQuantityToastText'),
      )
    additions.value = [...additions.value, { entry: newEntry(), linea, pales }]
    shieldUntilSeen() // The stepper now has all that is left, and one more tap would add it.
  }

  function remove({ LineaProduccionDestino }: InfoDistribucionPlanificacion) {
    additions.value = additions.value.filter(({ linea }) => !sameRecord(linea, LineaProduccionDestino))
  }

  /** What has been added since stays. */
  function takeOff(sent: string[]) {
    const left = additions.value.filter(({ entry }) => !sent.includes(entry))
    const isOwn = left.length < additions.value.length
    alreadySent.value += cantidadDistribuida.value - palesOf(left)
    additions.value = left
    if (isOwn && !left.length) onChange()
    else void props.reload()
  }

  /** Why what the screen shows is not what would be sent. */
  function missing() {
    const chosen = destination.value
    if (!rows.value.length)
      return t('production.manageProductionLines.distributeOrderPopup.validation.minMovementsToastText')
    if (chosen && !rows.value.some(row => sameRecord(row.LineaProduccionDestino, chosen)))
      return t('production.manageProductionLines.distributeOrderPopup.validation.notAddedToastText', {
        line: chosen.Nombre,
      })
  }

  async function send() {
    const reason = missing()
    if (reason) return BkNotification.Failure(reason)
    const card = props.salesOrderLine
    const [distribution, pales] = [rows.value, cantidadDistribuida.value]
    const entries = additions.value.map(({ entry }) => entry)
    const idLinea = props.productionLine?.Id ?? 0
    const preloader = t('production.manageProductionLines.distributeOrderPopup.action.preloaderText')
    const what = joinNames(
      numberOf(card),
      ...distribution.map(row => `${withColon(row.LineaProduccionDestino.Nombre)} ${row.Cantidad}`),
    )
    const isDone = await props.erp.operation(
      async steps => {
        const pending = await readPending(steps, card, pales, idLinea, preloader)
        if (!pending) return
        latest = { pending: pending.pales, pales }
        return steps.writeAction(() => callDistribuirPlanificacionXLineasProduccion(distribution), {
          preloader,
          onRefused: respuesta =>
            BkNotification.Failure(
              t('production.manageProductionLines.distributeOrderPopup.action.errorToastText', {
                error: reasonOf(respuesta),
              }),
            ),
        })
      },
      {
        subject: `planificacion:${card.IdLineaPedidoVenta}`,
        counts: {
          as: 'distribuir',
          what,
          sent: entries,
          entries,
          onDone: takeOff,
          async look(sent) {
            const isReloaded = props.reload()
            // What has been entered since, here or in the popup of the reloaded card, may be the same once more.
            if (isGone || additions.value.some(({ entry }) => !sent.includes(entry))) return
            await isReloaded
            const after = props.pendingPales(card)
            if (!latest || after === undefined) return
            if (after === latest.pending) return false
            // Fewer may be another tablet's.
            return latest.pending - after >= latest.pales || undefined
          },
        },
      },
    )
    if (isDone)
      BkNotification.Toast(
        joinNames(t('production.manageProductionLines.distributeOrderPopup.action.successToastText'), what),
      )
  }

  return {
    rows,
    destination,
    cantidadMaxima,
    cantidadDistribuida,
    cantidadDisponible,
    chooseDestination,
    add,
    remove,
    send,
    clear: () => (additions.value = []),
  }
}
