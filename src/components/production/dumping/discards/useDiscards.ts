/*
 * Registers, replaces or deletes the discarded kilos of the selected dump. Choosing a container
 * makes the editor work out the kilos, and `action` derives from its numbers whether a press would
 * register or delete. `RegistrarDestrio` reads the recorded kilos again, compares them with those
 * shown, writes, and on success announces the change and goes back. The default container is
 * requested as soon as this is set up.
 */
import { findRecord } from '@tillora/common/entidad'
import { cargaLegibleDe } from '@tillora/common/respuesta'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { ElementoRecuperable } from '@tillora/common/traceability/volcado'
import { computed, nextTick, ref, shallowRef, watch, type Ref } from 'vue'
import { toastRefusal, useErpCall, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import eventBus from '@/js/event-bus'
import { t } from '@/js/i18n'
import { callObtenerEnvasePorDefectoDestrioXFamilia } from '@/js/services/traceability/articulos'
import {
  callObtenerElementosRecuperablesDeUnaPartida,
  callRegistrarDestrio,
} from '@/js/services/traceability/volcado/recuperacion'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { formatNumber } from '@/js/utils/number'
import { takeDumpPlace } from '../dumpPlace'
import { useDumpNavigation, type ListedFor } from '../useDumpNavigation'

/** The quantities editor. Null: the field holds no number. */
interface Editor {
  envases: number | null
  kilos: number | null
  AutocalcularCantidadKilos: () => void
}

export function useDiscards(editor: Readonly<Ref<Editor | null>>, { idPartida, numeroSerie }: ListedFor) {
  const { backFromPart } = useDumpNavigation()
  const { punto } = takeDumpPlace()
  // Read once at setup: another selection in the store later does not change the dump handled
  // here.
  const volcado = useTraceabilityStore().volcadoSeleccionado as ElementoRecuperable | null
  const erp: ErpCall = useErpCall({ subject: volcado && `volcado:${volcado.Id}`, reload: loadRecorded })
  /** What the next ones replace. */
  const kilosRecorded = ref(volcado?.CantidadDestrio ?? 0)
  const recorded = computed(() =>
    kilosRecorded.value
      ? t('production.dump.discards.recorded', { kilos: formatNumber(kilosRecorded.value) })
      : undefined,
  )

  /** Null when the ERP no longer lists the dump. */
  async function readRecorded({ readAction }: Pick<ErpSteps, 'readAction'>, options = {}) {
    const elementos = await readAction(
      () => callObtenerElementosRecuperablesDeUnaPartida(punto!.Id, idPartida, numeroSerie),
      { ...options, mayBeNone: true },
    )
    if (elementos === undefined) return
    const own = findRecord(elementos, volcado)
    return own && { kilos: own.CantidadDestrio ?? 0 }
  }

  async function loadRecorded() {
    // When the read brings nothing or the dump is no longer listed, the kilos shown so far stay.
    const now = await readRecorded(erp, { background: true })
    if (now) kilosRecorded.value = now.kilos
  }

  const envase = shallowRef<Articulo | null>(null)
  /** The editor starts at 0 kilos, which must not read as "delete". */
  const hasKilos = ref(false)

  // The flag goes down first, so `action` is undefined while the kilos still belong to the
  // previous container. The tick lets the view take in the new one before the editor calculates.
  // With no container the flag stays down.
  watch(envase, async chosen => {
    hasKilos.value = false
    await nextTick()
    if (chosen) editor.value?.AutocalcularCantidadKilos()
    hasKilos.value = !!chosen
  })

  /** Undefined while there is nothing to send. */
  const action = computed(() => {
    const { envases = null, kilos = null } = editor.value ?? {}
    if (!hasKilos.value || envases === null || kilos === null) return
    // With 3 containers, 12 kilos register 3 and 12, while 0 kilos delete and send 0 for both. An
    // empty field has already ended above, so it never counts as 0.
    return kilos > 0 ? { deletes: false, envases, kilos } : { deletes: true, envases: 0, kilos: 0 }
  })

  async function ObtenerEnvasePorDefectoProducto() {
    const familia = volcado?.Producto?.Familia
    if (!familia) return
    const proposed = await erp.readAction(() => callObtenerEnvasePorDefectoDestrioXFamilia(familia.Id), {
      preloader: t('production.dump.discards.loading.preloader.text'),
      backText: t('common.searchCancelled'),
      onRefused: toastRefusal,
    })
    // A container chosen while the request ran is kept.
    envase.value ??= proposed ?? null
  }

  // The press that leaves the kilos field can change the button under the finger. It then does nothing.
  let deletedAtPress: boolean | undefined
  const notePress = () => void (deletedAtPress = !!action.value?.deletes)

  async function RegistrarDestrio() {
    // Noted as register (false) and now a delete (true), the press is dropped. Without a noted
    // press there is nothing to compare, and it goes on.
    const hasChanged = deletedAtPress !== undefined && deletedAtPress !== action.value?.deletes
    // Cleared even when the press is dropped, so that an old note cannot judge a later one.
    deletedAtPress = undefined
    if (hasChanged || !action.value || !volcado || !envase.value) return
    // Copied before the first wait, so edits made during the requests do not alter what is sent.
    const { deletes, envases, kilos } = action.value
    const idEnvase = envase.value.Id

    const name = deletes
      ? t('production.dump.discards.buttons.delete.buttonText')
      : t('production.dump.discards.title')
    const announce = () => eventBus.emit('destrioModificado')
    const preloader = t(
      deletes
        ? 'production.dump.discards.buttons.delete.action.preloader.text'
        : 'production.dump.discards.buttons.register.action.preloader.text',
    )
    // What the user saw at the press, kept apart from `kilosRecorded`, which a reload may change
    // meanwhile.
    const shown = { kilos: kilosRecorded.value }
    const done = await erp.operation(
      async steps => {
        const isAsShown = await steps.onNow({
          read: () => readRecorded(steps, { preloader }),
          shown,
          judgedBy: now => ({ [t('common.kilos')]: now.kilos }),
        })
        // Without a yes from the comparison nothing is written.
        if (!isAsShown) return
        return steps.writeAction(() => callRegistrarDestrio(volcado.Id, idEnvase, envases, kilos), {
          preloader,
          onRefused: toastRefusal,
        })
      },
      {
        what: `${name} · ${volcado.NumeroSerie || volcado.IdentificadorPartida}`,
        // Unlike the reload given to `useErpCall`, this one also emits `destrioModificado`.
        reload() {
          announce()
          return loadRecorded()
        },
      },
    )
    if (!done) return

    BkNotification.Toast(
      deletes
        ? t('production.dump.discards.buttons.delete.successToastText')
        : t('production.dump.discards.buttons.register.successToastText', {
            serialNumber: cargaLegibleDe(done)?.NumeroSerie ?? '',
          }),
    )
    // Emitted before the way back starts, so listeners have heard of the change by then.
    announce()
    await backFromPart()
  }

  void ObtenerEnvasePorDefectoProducto()

  return { volcado, recorded, envase, action, notePress, RegistrarDestrio }
}
