import type { LineaProduccion } from '@tillora/common/traceability/linea'
import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { loadPhotos, photos } from '@/components/common/workerPhotos'
import { useErpCall, type ErpCall } from '@/composables/useErpCall'
import { usePolling } from '@/composables/usePolling'
import { shieldTaps } from '@/js/common/feedback/dialogs'
import { callMarkingIncidents } from '@/js/services/presence/clockings'
import { nowText } from '../clocking/marcaje'
import { callWorkersOn } from './callWorkersOn'
import { entriesOf, inSelection, sortEntries, type LineEntry } from './lineEntries'
import { useToiletLeaves } from './useToiletLeaves'

const AUTOMATIC_UPDATE = { enabled: false, ms: 120_000 }

/** Who is on the supervised line now, and who of them is selected. */
export function useLineWorkers() {
  const linea = shallowRef<LineaProduccion | null>(null)
  const erp: ErpCall = useErpCall({
    subject: () => linea.value && `linea:${linea.value.Id}`,
    reload: refresh,
  })
  const toilets = useToiletLeaves(erp, linea, refresh)
  const loaded = ref<LineEntry[]>([])
  const isLoading = ref(false)
  const hasFailed = ref(false)
  let sortPath = 'FechaInicio'
  onScopeDispose(() => photos.clear())

  /** After a failed load nothing shows, but the ticks are kept for the next one. */
  const entries = computed(() => (hasFailed.value ? [] : loaded.value))
  const selected = computed(() => inSelection(entries.value).filter(({ checked }) => checked))

  async function loadIncidencias(idLinea: number) {
    const stillWanted = () => linea.value?.Id === idLinea
    const incidencias = await erp.read(() => callMarkingIncidents(idLinea, nowText()), {
      background: true,
      latest: 'incidencias',
      stillWanted,
    })
    if (!incidencias) return
    for (const entry of loaded.value)
      entry.Incidencias = incidencias.filter(({ Trabajador }) => Trabajador?.Id === entry.Trabajador.Id)
  }

  function tellFailure() {
    isLoading.value = false
    hasFailed.value = true
    toilets.Clear()
  }

  /** Keeps the ticks: whoever was left out must not be in the next action unseen. */
  async function refresh(): Promise<true | undefined> {
    const line = linea.value
    hasFailed.value = false
    isLoading.value = !!line
    if (!line) return void erp.forget('workers')

    const reply = await erp.read(() => callWorkersOn(line, nowText()), {
      latest: 'workers',
      preloader: false,
      tellFailure,
    })
    if (!reply) return
    const before = loaded.value
    loaded.value = sortEntries(entriesOf(reply, before), sortPath)
    // Who was clocked goes to the end, and a tap that is on its way would tick another one.
    if (before.some((entry, n) => entry.Trabajador.Id !== loaded.value[n]?.Trabajador.Id)) shieldTaps()
    isLoading.value = false
    void loadPhotos(erp, () => loaded.value)
    void loadIncidencias(line.Id)
    void toilets.Refresh()
    return true
  }

  /** Ticks everybody. */
  function chooseLinea(chosen: LineaProduccion | null) {
    linea.value = chosen
    loaded.value = []
    photos.clear()
    toilets.Clear()
    return refresh()
  }

  // Each load starts the interval again.
  usePolling(refresh, () =>
    AUTOMATIC_UPDATE.enabled && linea.value && !isLoading.value ? AUTOMATIC_UPDATE.ms : 0,
  )

  const sortBy = (path: string) => sortEntries(loaded.value, (sortPath = path))
  return {
    erp,
    toilets,
    linea,
    loaded,
    entries,
    selected,
    isLoading,
    hasFailed,
    chooseLinea,
    refresh,
    sortBy,
  }
}
