/*
 * Holds the custom buttons of the current entity and runs the one that is pressed. A watcher
 * refills the list when the entity or the grouped data changes, either out of `datos` or with a
 * request for this entity alone. A press may ask for confirmation, then writes the action, reports
 * the outcome through `avisar` and reads the list again.
 */
import { sameRecord, type ConId } from '@tillora/common/entidad'
import type {
  BotonPersonalizado,
  OperacionesDeEntidad,
  OperacionPersonalizada,
} from '@tillora/common/personalizacion'
import { computed, ref, shallowRef, watch } from 'vue'
import { toastConnectionFailed, useErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification, ConfirmDialogQX } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callEjecurarAccionPersonalizada,
  callObtenerOperacionesPersonalizadasEntidad,
} from '@/js/services/personalizaciones'
import { ExistePersonalizacion } from '@/js/services/soportePersonalizacion'

interface Origen {
  activo: boolean
  entidad: ConId | null
  parametros: (string | number)[]
  formularioPadre: string
  componenteAplicacion: string
  tipoEntidad: number
  modoConsultaAgrupada: boolean
  datos: OperacionesDeEntidad[] | null
}

export type EventoAccion = 'action-ok' | 'action-ko' | 'action-end'

const LISTA = 'operaciones'

/** The operations of one entity, and the running of their buttons. */
export function useOperacionesPersonalizadas(props: Origen, avisar: (evento: EventoAccion) => void) {
  const { readAction, operation, forget } = useErpCall()
  const operaciones = shallowRef<OperacionPersonalizada[]>([])
  const consultando = ref(false)
  const ejecutando = ref(false)
  const entidad = computed(() => (props.activo ? props.entidad : null))

  async function consultar(preloader: string | false = false) {
    if (!entidad.value) return
    const consulta = {
      TipoEntidad: props.tipoEntidad,
      ComponenteDeAplicacion: props.componenteAplicacion,
      Formulario: props.formularioPadre,
      Entidad: { Id: entidad.value.Id },
    }
    // Only `mostrar` sets this back, so the refusal and failure handlers below call it with an
    // empty list; otherwise `cargando` would stay true.
    consultando.value = true
    const lista = await readAction(() => callObtenerOperacionesPersonalizadasEntidad(consulta), {
      preloader,
      latest: LISTA,
      onRefused: () => mostrar([]),
      tellFailure() {
        toastConnectionFailed()
        mostrar([])
      },
    })
    // Undefined leaves the list as it is, while null counts as an empty one.
    if (lista !== undefined) mostrar(lista ?? [])
  }

  function mostrar(lista: OperacionPersonalizada[]) {
    operaciones.value = lista
    consultando.value = false
  }

  /** The grouped reply has one entry for each operation of an entity. */
  const delGrupo = () =>
    (props.datos ?? [])
      .filter(({ Entidad }) => sameRecord(Entidad, entidad.value))
      .flatMap(({ OperacionesPersonalizadas }) => OperacionesPersonalizadas?.[0] ?? [])

  function inicializar() {
    forget(LISTA)
    if (props.modoConsultaAgrupada) return mostrar(delGrupo())
    // Takes the former entity's buttons away before the new ones are asked for.
    mostrar([])
    if (ExistePersonalizacion(props.formularioPadre, props.componenteAplicacion)) void consultar()
  }

  // A card writes its entity in the template, so each redraw of the list hands it a new record.
  const sujeto = () => (props.modoConsultaAgrupada ? entidad.value?.Id : entidad.value)
  // Grouped mode compares the Id, so a new record with the same Id restarts nothing. Otherwise a
  // new record object is enough to read again.
  watch([sujeto, () => props.datos], inicializar, { immediate: true })

  // Sends `action-ok` or `action-ko` first, and `action-end` once the list has been read again. A
  // declined question sends none of them.
  async function ejecutar(erp: ErpSteps, boton: BotonPersonalizado) {
    const { Nombre, AccionEjecucion, ConfirmacionPreviaAccion = true, PreloaderBloqueante } = boton
    const parametros = [...props.parametros] // The screen may move on to another entity during the question.
    const pregunta = t('production.customOperations.click.confirmationAlert.text')
    // A missing flag counts as true and asks; null or false runs the action at once.
    if (ConfirmacionPreviaAccion === true && !(await ConfirmDialogQX(pregunta, Nombre))) return

    function fallar() {
      avisar('action-ko')
      BkNotification.Toast(t('production.customOperations.click.loading.errorToastText'))
    }
    const preloader =
      !!PreloaderBloqueante && t('production.customOperations.click.loading.preloaderText', { name: Nombre })
    ejecutando.value = true
    const aceptada = await erp.writeAction(
      () => callEjecurarAccionPersonalizada(AccionEjecucion, parametros),
      {
        preloader,
        onRefused: fallar,
        tellFailure() {
          toastConnectionFailed()
          fallar()
        },
      },
    )
    if (aceptada) avisar('action-ok')
    // Reads again after a refusal too, and in grouped mode directly for this entity. `ejecutando`
    // stays true meanwhile, so `cargando` does not drop between the action and the new list.
    await consultar(preloader)
    ejecutando.value = false
    avisar('action-end')
  }

  return {
    operaciones,
    cargando: computed(() => consultando.value || ejecutando.value),
    pulsar: (boton: BotonPersonalizado) => operation(erp => ejecutar(erp, boton)),
  }
}
