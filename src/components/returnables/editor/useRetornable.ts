import { findRecord } from '@tillora/common/entidad'
import type { Almacen } from '@tillora/common/entorno'
import type { LineaRetornable, Retornable } from '@tillora/common/sales/retornables'
import dayjs from 'dayjs'
import { onScopeDispose, ref, shallowRef } from 'vue'
import {
  openWrites,
  reasonOf,
  toastConnectionFailed,
  useErpCall,
  type ErpCall,
} from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { callMovimientosRetornables, callPedidosRetornables } from '@/js/services/returnables/lookups'
import { callGetBalanceAndLimitReturnableMovement } from '@/js/services/returnables/movements'
import { callGetBalanceAndLimitReturnableOrder } from '@/js/services/returnables/orders'
import {
  allOf,
  isReturnableOrder,
  isReturnableOrderLine,
  RETURNABLE_PATHS,
  subjectOf,
  type Recharge,
} from '../retornable'
import { askedBy, getDefaultWarehouse } from '../retornableLookups'
import {
  balancesOf,
  lineaOf,
  lineasOf,
  mergedLineas,
  movedIn,
  withConceptos,
  type LineaForm,
} from './lineasRetornables'

export interface RetornableProps {
  mainData?: Retornable
  rechargue?: Recharge
  /** What the list had asked for. None for a new movement. */
  listedBy?: Recharge
}

export type HeldRetornable = ReturnType<typeof useRetornable>

async function withBalances(record: Retornable) {
  if (!isReturnableOrder(record)) return callGetBalanceAndLimitReturnableMovement(record)
  const reply = await callGetBalanceAndLimitReturnableOrder(record)
  return { ...reply, Tag: reply.Tag && withConceptos(reply.Tag, record) }
}

/** The order or movement on screen and its lines. Nothing here is stored. */
export function useRetornable({ mainData, rechargue, listedBy }: RetornableProps) {
  const { stack } = usePage()
  const record = shallowRef<Retornable>()
  const balances = shallowRef<LineaRetornable[]>([])
  /** What a new line starts with. */
  const almacen = shallowRef<Almacen | null>(null)
  const hasChange = ref(false)
  const isOrder = !!mainData && isReturnableOrder(mainData)
  const isNewMovement = !isOrder && !mainData?.Lineas?.length

  let isLeft = false
  onScopeDispose(() => (isLeft = true))

  async function goBack() {
    if (isLeft) return
    isLeft = true
    await stack.returnTo(RETURNABLE_PATHS.list, { recharge: rechargue }).catch(() => (isLeft = false))
  }

  const subject = mainData && subjectOf(mainData)
  const erp: ErpCall = useErpCall({ subject, reload })

  /** The record as the ERP had it when it was last read. None for a movement that this page has made. */
  const fromErp = shallowRef(isNewMovement ? undefined : mainData)
  /** The stored lines that were edited here. */
  const edited = new Set<number>()

  /** The ERP lists records only by a day, which need not be their `Fecha`. Null when this one is gone. */
  async function fetchStored(): Promise<Retornable | null> {
    const asked = askedBy(listedBy ?? allOf(dayjs(mainData?.Fecha).toDate()))
    return findRecord<Retornable>(
      isOrder ? await callPedidosRetornables(...asked) : await callMovimientosRetornables(...asked),
      record.value,
    )
  }

  /** The record as it is `now`, with what has been entered `here` since it was as `before`. */
  const withLocalWork = (now: Retornable, before = fromErp.value, here = record.value) =>
    ({ ...now, Lineas: mergedLineas(lineasOf(now), lineasOf(before), lineasOf(here), edited) }) as Retornable

  /** Then a reload would offer it once more, on top of what the ERP has. Without one the next try asks first. */
  const mayBeStored = (entered: Retornable) =>
    openWrites<{ record: Retornable }>('retornable', subject).some(
      ({ stage, sent }) => stage !== 'done' || movedIn(sent.record) === movedIn(entered),
    )

  async function reload() {
    if (!fromErp.value || !record.value || (hasChange.value && mayBeStored(record.value))) return
    const now = await erp.read(fetchStored, { background: true })
    if (now === null && !hasChange.value) return goBack()
    if (!now) return
    record.value = withLocalWork(now)
    fromErp.value = now
    await loadBalances(record.value)
  }

  const setLineas = (Lineas: LineaRetornable[]) =>
    void (record.value = { ...record.value, Lineas } as Retornable)

  /** A reply that comes after a further edit would undo it. */
  async function loadBalances(posted: Retornable) {
    const held = record.value
    const reply = await erp.readReply(() => withBalances(posted), {
      preloader: t('returnables.loading'),
      stillWanted: () => record.value === held,
      ...(held && { tellFailure: toastConnectionFailed }),
    })
    if (reply && !reply.Tag) BkNotification.Alert(reasonOf(reply), t('common.error'))
    if (!reply?.Tag) return
    record.value = reply.Tag
    balances.value = balancesOf(lineasOf(reply.Tag))
  }

  async function load() {
    if (mainData) await loadBalances(mainData)
    if (!record.value) return false
    const byDefault =
      isOrder || isNewMovement
        ? await erp.read(getDefaultWarehouse, {
            preloader: t('returnables.loading'),
            tellFailure: toastConnectionFailed,
          })
        : undefined
    if (isOrder && byDefault)
      setLineas(lineasOf(record.value).map(linea => ({ ...linea, Almacen: byDefault })))
    almacen.value = lineasOf(mainData)[0]?.Almacen ?? byDefault ?? null
    return true
  }

  /** Without a position the line is added. */
  function putLinea(form: LineaForm, position?: number) {
    const lineas = lineasOf(record.value)
    const at = position ?? lineas.length
    setLineas(lineas.toSpliced(at, 1, lineaOf(form, isOrder, lineas[at])))
    edited.add(lineas[at]?.Id ?? 0)
    hasChange.value = true
    return loadBalances(record.value!)
  }

  function deleteLinea(position: number) {
    setLineas(lineasOf(record.value).toSpliced(position, 1))
    hasChange.value = true
  }

  /** How much of an order's line earlier movements have served. */
  function servedBefore(linea?: LineaRetornable) {
    const before = linea && findRecord(lineasOf(fromErp.value), linea)
    return before && isReturnableOrderLine(before) ? before.CantidadServida : 0
  }

  return {
    erp,
    subject,
    mainData,
    record,
    balances,
    almacen,
    hasChange,
    isOrder,
    isNewMovement,
    fromErp,
    edited,
    fetchStored,
    withLocalWork,
    servedBefore,
    load,
    setLineas,
    putLinea,
    deleteLinea,
    goBack,
    isLeft: () => isLeft,
  }
}
