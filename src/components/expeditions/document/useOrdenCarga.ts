/*
 * Keeps the state of one loading order for the document page and the parts that work on it. The
 * order handed over identifies it and stands in until the ERP's version arrives in orden.
 * Reloading runs whenever the page is shown and is also given to the ERP call object, so that it
 * can refresh the order itself.
 */
import type { OrdenCarga } from '@tillora/common/sales/expedicion'
import { useParamRef } from '@tillora/params'
import { computed, ref, shallowRef } from 'vue'
import { failureText, useErpCall, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { onPageShown } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { callOrdenCargaPendienteEnOtroCentro } from '@/js/services/expeditions/procedures'
import type { ExpeditionKind } from '../expeditionKind'
import { fetchOrden, isFinalizada, subjectOf } from '../ordenCarga'

export type OrdenCargaState = ReturnType<typeof useOrdenCarga>

/** The order of the document page: as it was handed over, and as the ERP has it. */
export function useOrdenCarga(handed: OrdenCarga, kind: ExpeditionKind) {
  // reload is a hoisted function declaration, so it can be passed here although it uses erp and
  // the refs defined below.
  const erp: ErpCall = useErpCall({ subject: subjectOf(handed), reload })
  const continuousParam = useParamRef('LecturaContinuaCargasExpediciones')
  /** Undefined until it has been loaded, null when it is gone. */
  const orden = shallowRef<OrdenCarga | null>()
  const isLoading = ref(true)
  const hasFailed = ref(false)
  const pendienteEnOtroCentro = ref(false)
  // Needs both the parameter and a kind with conPedido; either one alone leaves it off.
  const isContinuous = computed(() => kind.conPedido && !!continuousParam.value)
  // Falls back to the handed order while orden is undefined, and also when it is null.
  const isFinished = computed(() => isFinalizada(orden.value ?? handed))

  async function reload() {
    isLoading.value = true
    hasFailed.value = false
    const loaded = await erp.read(() => fetchOrden(handed), {
      latest: 'orden',
      preloader: !isContinuous.value && kind.text('common.loadingData'),
      // isLoading must be reset here, as the undefined result returns before the reset at the end.
      tellFailure(error) {
        isLoading.value = false
        hasFailed.value = true
        // After a write it must not read as if that had failed.
        const text = `${t('commercialization.info.loadingOrderNotLoaded')}. ${failureText(error)}`
        BkNotification.Alert(text, kind.text('common.warning'))
      },
    })
    // Leaves the order loaded earlier on the page. Null goes on, because it records that the order
    // is gone.
    if (loaded === undefined) return
    orden.value = loaded
    isLoading.value = false
  }

  // Without a reply the flag becomes false, and the message is all that tells the user that the
  // check failed.
  async function checkOtherCentros() {
    const cargas = await erp.read(() => callOrdenCargaPendienteEnOtroCentro(handed.Id), {
      preloader: false,
      tellFailure: () =>
        BkNotification.Failure(kind.text('commercialization.info.notPossibleToCheckCargoAnotherCenter')),
    })
    pendienteEnOtroCentro.value = !!cargas?.length
  }

  // Asked once at setup and not on each reload, and only for an unfinished order that has a
  // Matricula.
  if (handed.Matricula && !isFinalizada(handed)) void checkOtherCentros()
  onPageShown(reload)

  return {
    handed,
    kind,
    erp,
    orden,
    isLoading,
    hasFailed,
    isContinuous,
    isFinished,
    pendienteEnOtroCentro,
    reload,
  }
}
