import { useSettingRef } from '@tillora/settings'
import { computed } from 'vue'

/** Whether the fields that a scanner feeds open the on-screen keyboard. */
export function useAuctionsSearch() {
  const showVirtualKeyboard = useSettingRef('GestionSubasta.ActivarTecladoEnDatosConLecturaDeCodigosDeBarras')
  const searchInputMode = computed(() => (showVirtualKeyboard.value ? undefined : ('none' as const)))
  return { showVirtualKeyboard, searchInputMode }
}
