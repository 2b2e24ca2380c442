/*
 * Keeps the custom operations of one entity on show and runs the action behind a pressed button. A
 * watcher calls `reload` when the entity or the grouped data change; the list then comes from
 * `datos` in grouped mode, or else from a call. `press` wraps `run`, which asks if needed, sends
 * the action, reports the outcome through events and fetches the operations anew. Lists are put on
 * show through `show`, which also ends the loading state.
 */
import { sameRecord, type ConId } from '@tillora/common/entidad'
import type {
  BotonPersonalizado,
  OperacionesDeEntidad,
  OperacionPersonalizada,
} from '@tillora/common/personalizacion'
import { computed, ref, shallowRef, watch } from 'vue'
import { toastConnectionFailed, useErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { connectivity } from '@/js/device/connectivity'
import { t } from '@/js/i18n'
import {
  callEjecurarAccionPersonalizada,
  callObtenerOperacionesPersonalizadasEntidad,
} from '@/js/services/personalizaciones'
import { ExistePersonalizacion } from '@/js/services/soportePersonalizacion'

interface Source {
  activo: boolean
  entidad: ConId | null
  parametros: (string | number)[]
  formularioPadre: string
  componenteAplicacion: string
  tipoEntidad: number
  modoConsultaAgrupada: boolean
  datos: OperacionesDeEntidad[] | null
}

export type ActionEvent = 'action-ok' | 'action-ko' | 'action-end'

/**
 * Ties the fetch to the `forget` in `reload`; both must use the same name.
 */
const LIST = 'operaciones'

/** The operations of one entity, and the running of their buttons. */
export function useCustomOperations(props: Source, emit: (event: ActionEvent) => void) {
  // Passed as functions, since `entidad` and `fetchOperations` are read later: `entidad` is
  // declared further down.
  const { readAction, operation, forget } = useErpCall({
    subject: () => entidad.value && `operacion:${props.componenteAplicacion}-${entidad.value.Id}`,
    reload: (): unknown => fetchOperations(),
  })
  // Shallow, so a list has to be replaced whole, as `show` does, to be redrawn.
  const operaciones = shallowRef<OperacionPersonalizada[]>([])
  const isFetching = ref(false)
  const isRunning = ref(false)
  // An inactive widget counts as one without an entity: nothing is fetched and the list is empty.
  const entidad = computed(() => (props.activo ? props.entidad : null))

  async function fetchOperations(preloader: string | false = false) {
    if (!entidad.value) return
    const query = {
      TipoEntidad: props.tipoEntidad,
      ComponenteDeAplicacion: props.componenteAplicacion,
      Formulario: props.formularioPadre,
      Entidad: { Id: entidad.value.Id },
    }
    isFetching.value = true
    const list = await readAction(() => callObtenerOperacionesPersonalizadasEntidad(query), {
      preloader,
      latest: LIST,
      onRefused: () => show([]),
      tellFailure(error) {
        toastConnectionFailed(error)
        show([])
      },
    })
    // A null reply counts as an empty list. Undefined changes nothing here; refusal and failure
    // empty the list in their own callbacks.
    if (list !== undefined) show(list ?? [])
  }

  function show(list: OperacionPersonalizada[]) {
    operaciones.value = list
    isFetching.value = false
  }

  /** The grouped reply has one entry for each operation of an entity. */
  const fromGroup = () =>
    (props.datos ?? [])
      .filter(({ Entidad }) => sameRecord(Entidad, entidad.value))
      .flatMap(({ OperacionesPersonalizadas }) => OperacionesPersonalizadas?.[0] ?? [])

  // In single mode the list is emptied before the fetch, so that the buttons of the former entity
  // cannot be pressed for the next one while it loads.
  function reload() {
    forget(LIST)
    if (props.modoConsultaAgrupada) return show(fromGroup())
    show([])
    if (ExistePersonalizacion(props.formularioPadre, props.componenteAplicacion)) void fetchOperations()
  }

  // A card writes its entity in the template, so each redraw of the list hands it a new record.
  const subject = () => (props.modoConsultaAgrupada ? entidad.value?.Id : entidad.value)
  // Runs at once, during setup, so what `reload` uses has to be declared above this line.
  watch([subject, () => props.datos], reload, { immediate: true })

  async function run(erp: ErpSteps, boton: BotonPersonalizado) {
    // The default covers undefined alone: a button that does not say asks first, while null or
    // false goes straight on.
    const { Nombre, AccionEjecucion, ConfirmacionPreviaAccion = true, PreloaderBloqueante } = boton
    const parametros = [...props.parametros] // The screen may move on to another entity during the question.
    const text = t('production.customOperations.click.confirmationAlert.text')
    // Asked before `isRunning` is set and before any event, so a refusal here leaves no trace.
    if (ConfirmacionPreviaAccion === true && !(await erp.ask(() => confirm({ title: Nombre, text })))) return

    // Either the text or false; the fetch after the action uses the same one.
    const preloader =
      !!PreloaderBloqueante && t('production.customOperations.click.loading.preloaderText', { name: Nombre })
    isRunning.value = true
    const isAccepted = await erp.writeAction(
      () => callEjecurarAccionPersonalizada(AccionEjecucion, parametros),
      {
        preloader,
        onRefused({ Mensaje }) {
          emit('action-ko')
          const failed = t('production.customOperations.click.loading.errorToastText')
          BkNotification.Failure([failed, Mensaje].filter(Boolean).join(' '))
        },
        tellFailure(error) {
          emit('action-ko')
          toastConnectionFailed(error)
        },
      },
    )
    // The outcome has been told by then, but `action-end` is not sent in this case.
    if (!isAccepted && !connectivity.isOnline()) return // A reload would only take away what is shown.
    if (isAccepted) emit('action-ok')
    // Awaited before `action-end`, so a listener to that event comes after the new list. A refused
    // action that is still online takes this way too: `action-ko`, fetch, `action-end`.
    await fetchOperations(preloader)
    emit('action-end')
  }

  async function press(boton: BotonPersonalizado) {
    // `run` sees to the reload.
    await operation(erp => run(erp, boton), { what: boton.Nombre, reload() {} })
    isRunning.value = false // Also when it is slow: it runs on.
  }

  return {
    operaciones,
    isLoading: computed(() => isFetching.value || isRunning.value),
    press,
  }
}
