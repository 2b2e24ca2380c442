import type { IntervaloNumeroTrabajadores } from '@tillora/common/traceability/planificacion'
import { computed, ref, watch, type Ref } from 'vue'
import { toastRefusal, type ErpCall } from '@/composables/useErpCall'
import { useFieldErrors } from '@/composables/useFieldErrors'
import { isDayOver, isFormInUse, useNewDay } from '@/composables/useNewDay'
import soporteFechaYHora from '@/js/common/BKConversionSupport'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t, withColon } from '@/js/i18n'
import { formatDate } from '@/js/utils/date'
import { logError } from '@/js/utils/log'
import { countOf, isToCome, momentoOf, type WorkerCount } from './workerCounts'

interface Options {
  erp: ErpCall
  opened: Ref<boolean>
  /** None for a line whose workers are not entered by hand. */
  workers: () => WorkerCount | undefined
  /** Whose workers they are. */
  name: () => string
  onChanged: () => void
}

/** A worker count as dated intervals. Nothing is carried over from one opening to the next. */
export function useWorkerCount({ erp, opened, workers, name, onChanged }: Options) {
  const openedAt = ref(new Date())
  const initialStart = computed(() => workers()?.startsAt ?? openedAt.value)
  const current = ref<number>()
  const intervals = ref<IntervaloNumeroTrabajadores[]>()
  const isLoading = ref(false)
  /** Undefined until the user touches the field. */
  const entered = ref<number | null>()
  const day = ref<Date | null>(null)
  const time = ref<string | null>(null)

  const count = computed({
    get: () => (entered.value === undefined ? (current.value ?? null) : entered.value),
    set: value => (entered.value = value),
  })
  const start = () =>
    [
      day.value ?? initialStart.value,
      time.value ?? soporteFechaYHora.obtenerHorasYMinutos(initialStart.value),
    ] as const
  const momento = () => momentoOf(...start())
  let initialMomento = ''
  const isUnchanged = () =>
    (entered.value === undefined || entered.value === current.value) && momento() === initialMomento
  const errors = useFieldErrors({
    count: () => count.value === null && !isUnchanged() && t('production.planningStatus.workers.needsNumber'),
  })

  watch(opened, isOpen => {
    if (!isOpen) return
    openedAt.value = new Date()
    entered.value = undefined
    day.value = time.value = null
    initialMomento = momento()
    errors.reset()
    void load()
  })

  // Left open overnight, it would count from the evening.
  useNewDay(
    () => {
      if (momento() === initialMomento && isDayOver(openedAt.value)) opened.value = false
    },
    { isOccupied: () => isFormInUse(openedAt.value) },
  )

  let latestLoad: symbol
  async function load() {
    const source = workers()
    const turn = (latestLoad = Symbol())
    const options = { preloader: false, stillWanted: () => turn === latestLoad } as const
    current.value = intervals.value = undefined
    isLoading.value = !!source
    if (!source) return

    const [counted, list] = await Promise.all([
      erp.readAction(source.count, { ...options, onRefused: toastRefusal }),
      erp.readAction(source.intervals, { ...options, onRefused: logError }),
    ])
    if (!options.stillWanted()) return
    if (counted !== undefined) current.value = countOf(counted)
    intervals.value = list === null ? [] : list
    isLoading.value = false
  }

  /** After a write that was refused, or has no reply. */
  function reload() {
    onChanged()
    return load()
  }

  /** A reply that comes after the popup was opened anew does not close it. */
  function finish(opening: Date) {
    onChanged()
    if (opening === openedAt.value) opened.value = false
  }

  async function save() {
    // While the popup slides away its buttons still take an Enter.
    if (!opened.value || !errors.check()) return
    const [source, newCount, start, opening] = [workers(), count.value, momento(), openedAt.value]
    if (!source || newCount === null || isUnchanged()) {
      opened.value = false
      return
    }
    const isSaved = await erp.writeAction(() => source.save(newCount, start), {
      what: `${withColon(name())} ${newCount}`,
      subject: source.subject,
      preloader: source.savingText(),
      onRefused({ Mensaje }) {
        BkNotification.Failure(source.refusalText(Mensaje ?? ''))
        void reload()
      },
      reload,
    })
    if (isSaved) finish(opening)
  }

  async function remove(interval: IntervaloNumeroTrabajadores) {
    const { remove: call, subject } = workers() ?? {}
    const opening = openedAt.value
    const title = t('production.planningStatus.workers.deleteTitle')
    const which = `${formatDate(interval.Fecha, 'DD/MM/YYYY')} ${formatDate(interval.HoraInicio, 'HH:mm')}`
    const text = `${which}\n${t('production.planningStatus.workers.deleteQuestion')}`
    if (!call || !(await confirm({ title, text, danger: true, onSheet: true }))) return
    const isRemoved = await erp.writeAction(() => call(interval), {
      what: `${title} · ${name()}`,
      subject,
      preloader: t('EliminandoIntervaloNumeroTrabajadores'),
      onRefused({ Mensaje }) {
        BkNotification.Failure(
          [t('IntervaloTrabajadoresNoPusoDerEliminado'), Mensaje].filter(Boolean).join('. '),
        )
        void reload()
      },
      reload,
    })
    if (!isRemoved) return
    BkNotification.Toast(t('IntervaloTrabajadoresEliminado'))
    finish(opening)
  }

  return {
    openedAt,
    initialStart,
    current,
    count,
    day,
    time,
    isStartToCome: computed(() => isToCome(...start())),
    errors,
    intervals,
    isLoading,
    save,
    remove,
  }
}
