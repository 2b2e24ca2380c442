import type { Modulo } from '@tillora/common/entorno'
import { onMounted } from 'vue'
import { usePage } from '@/js/common/pageStack'
import { formatDate } from '@/js/utils/date'
import { logError } from '@/js/utils/log'
import { formatNumber } from '@/js/utils/number'
import { whenIdle } from '@/js/utils/sleep'

const offers = (path: string, { Procesos, SubModulos }: Modulo): boolean =>
  !!(Procesos?.some(({ Formulario }) => Formulario === path) || SubModulos?.some(sub => offers(path, sub)))

/** While the user reads the menu, does what the first tap on it would have to wait for. */
export function useLoadAhead(menu: () => Modulo[]) {
  const { routes } = usePage().stack

  onMounted(async () => {
    await whenIdle()
    // The first of each makes the browser read its tables of languages and time zones.
    formatNumber(0)
    formatDate(new Date(), 'H')
    for (const { path, page, loadAhead } of routes)
      if (loadAhead && menu().some(modulo => offers(loadAhead === true ? path : loadAhead, modulo)))
        await page().catch(logError)
  })
}
