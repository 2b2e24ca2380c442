import { useParamRef } from '@tillora/params'
import { useSettingRef } from '@tillora/settings'
import { computed, ref } from 'vue'
import type { FoundElement } from '@/components/common/productionElement/useProductionElement'
import { refuseForNow } from '@/components/common/reading/readingPlaces'
import { useBusEvent } from '@/composables/useBusEvent'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { useDumpNavigation } from '../useDumpNavigation'

export const codigoOf = ({ Tipo, ElementoProduccion: elemento }: FoundElement) =>
  Tipo === 'p' ? (elemento.IdentificadorUnicoCodigoDeBarras ?? t('common.batch')) : elemento.NumeroSerie

/**
 * Hands the reader's finds to `take`, one at a time and only while this page is in front: a late one must not
 * change the selection under the page that an earlier one has opened. Gives the reader's props.
 */
export function useElementoReadings(take: (elemento: FoundElement) => unknown, isBlocked = () => false) {
  const { isActive } = usePage()
  const { isInDumping } = useDumpNavigation()
  const readsBarcodes = useSettingRef('Volcado.LecturaCodigoBarrasPorDefecto')
  const bySerialNumber = useParamRef('trabajarConNumerosDeSerie')
  const isTaking = ref(false)

  useBusEvent('elementoDeProduccionEstablecido', async elemento => {
    if (!isInDumping.value) return // From another area's reader.
    if (!isActive.value || isTaking.value || isBlocked()) return refuseForNow(codigoOf(elemento))
    isTaking.value = true
    await Promise.resolve(take(elemento)).finally(() => (isTaking.value = false))
  })

  return computed(() => ({
    activo: isActive.value && !isBlocked(),
    mostrarTitulo: false,
    autofocusOnInput: readsBarcodes.value,
    modoLecturaInit: readsBarcodes.value ? ('Codigo' as const) : ('uc' as const),
    trabajarConNumerosDeSerie: !!bySerialNumber.value,
  }))
}
