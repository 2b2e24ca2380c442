import { configsSettings, useSettingRef } from '@tillora/settings'
import { computed } from 'vue'

const BARS = { ...configsSettings.sideNavbar.properties, ...configsSettings.informationBar.properties }

/** The order of a bar's items. An old installation may have left anything in its place. */
export function useBarOrder(key: `${'BarraNavegacionLateral' | 'BarraInformacion'}.OrdenElementos`) {
  const stored = useSettingRef(key)
  return computed({
    get: () => (Array.isArray(stored.value) ? stored.value : BARS[key].defaultValue),
    set: order => (stored.value = order),
  })
}
