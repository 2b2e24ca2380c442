import type { Entidad } from '@tillora/common/entidad'
import type { EntornoDeTrabajo, Operacion } from '@tillora/common/entorno'
import { WorkEnvironmentOperations } from '@tillora/common/enums'
import dayjs from 'dayjs'
import { computed, reactive, ref, shallowReactive } from 'vue'
import { toastConnectionFailed, useErpCall } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { callGetUserEnvironment } from '@/js/services/shell/signIn'
import { callFetchAvailableWorkEnvironmentOperations } from '@/js/services/shell/workEnvironment'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { LEVELS, lookUp, OPERATION, PARENT, type Choice, type Level } from './workEnvironmentLevels'

/** Group, company, centre and warehouse as the user picks them, each within the one above. */
export function useWorkEnvironmentChoice() {
  const store = useAppConfigStore()
  const erp = useErpCall()
  const chosen = shallowReactive<Choice>({
    GrupoEmpresarial: null,
    Empresa: null,
    Centro: null,
    Almacen: null,
  })
  const operations = ref<Operacion[]>([])
  const loading = reactive(new Set<Level>())
  /** Counts the times that a level was emptied: a reply asked for before that is dropped. */
  const resets = { GrupoEmpresarial: 0, Empresa: 0, Centro: 0, Almacen: 0 }

  const below = (level: Level) => LEVELS.filter(other => PARENT[other] === level)

  const may = (...wanted: Operacion[]) =>
    [WorkEnvironmentOperations.WORK_ENVIRONMENT, ...wanted].every(({ Id }) =>
      operations.value.some(operacion => operacion.Id === Id),
    )

  function isEditable(level: Level) {
    const parent = PARENT[level]
    return may(OPERATION[level]) && (!parent || !!chosen[parent]) && !loading.has(level)
  }

  function empty(level: Level) {
    chosen[level] = null
    resets[level]++
    loading.delete(level)
    below(level).forEach(empty)
  }

  async function search(level: Level, above: Choice, filter?: string) {
    const asked = resets[level]
    const records = store.userEnviroment && (await lookUp(level, store.userEnviroment, above, filter))
    return records && asked === resets[level] ? records : undefined
  }

  async function onlyRecord(level: Level, above: Choice, filter?: string) {
    const asked = resets[level]
    loading.add(level)
    const records = await erp.read(() => search(level, above, filter), { background: true })
    if (asked === resets[level]) loading.delete(level)
    return records?.length === 1 ? records[0] : undefined
  }

  /** A level below that offers just one record is filled in. */
  function choose(level: Level, record: Entidad | null) {
    if (!record) return empty(level)
    chosen[level] = record
    for (const next of below(level)) void onlyRecord(next, chosen).then(only => only && choose(next, only))
  }

  /** Side by side: what is above each of them is stored too. */
  async function loadLevels(stored: EntornoDeTrabajo) {
    const started = resets.GrupoEmpresarial
    async function loadLevel(level: Level) {
      const record = stored[level]
      if (!record?.Id) return
      const found = await onlyRecord(level, stored, `code:${record.Codigo}`)
      // Left out, it would be taken away with the next change of the date.
      if (started === resets.GrupoEmpresarial) chosen[level] = found ?? record
    }
    await Promise.all(LEVELS.map(loadLevel))
    return stored
  }

  /** Gives the ERP's environment once it is shown: the stored one may be days old. */
  async function load(stillWanted: () => boolean) {
    const stored = store.userEnviroment?.EntornoDeTrabajo
    if (!stored) return
    const loaded = await erp.read(
      () =>
        Promise.all([
          callFetchAvailableWorkEnvironmentOperations(stored.Usuario.Id),
          callGetUserEnvironment(),
        ]),
      {
        preloader: t('workEnvironment.info.loadingAvailableOperations'),
        tellFailure: toastConnectionFailed,
        stillWanted,
      },
    )
    if (!loaded) return
    const [available, { EntornoDeTrabajo: held }] = loaded
    operations.value = available
    // A date that was chosen here comes back with the hours of the ERP's time zone.
    const isNewDay = dayjs(held.FechaTrabajo).diff(stored.FechaTrabajo, 'day') > 0
    const { FechaTrabajo } = isNewDay ? held : stored
    const preloader = t('workEnvironment.info.loadingCurrent')
    return erp.read(() => loadLevels({ ...held, FechaTrabajo }), { preloader, stillWanted })
  }

  return {
    chosen,
    isLoading: computed(() => loading.size > 0),
    may,
    isEditable,
    choose,
    load,
    search: (level: Level, text: string) => search(level, chosen, text && `q:${text}`),
    emptyAll: () => empty('GrupoEmpresarial'),
  }
}
