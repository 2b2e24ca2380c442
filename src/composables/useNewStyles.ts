import { watch } from 'vue'
import type { PageStack } from '@/js/common/pageStack'

/** A release build links each set as a file, with a hash; a development build injects it as a style block. */
function switchSheet(name: 'new-styles' | 'old-styles' | 'old-styles-classes', isOn: boolean) {
  const file = new RegExp(`/${name}(\\.[\\w-]+)?\\.css$`)
  for (const sheet of document.styleSheets)
    if (file.test(sheet.href ?? (sheet.ownerNode as HTMLElement).dataset.viteDevId ?? ''))
      sheet.disabled = !isOn
}

/** Pages of the newer and of the older design have style sheets that cannot be on together. */
export function useNewStyles({ front, settled }: PageStack) {
  const isNew = (page: typeof front) => !!page.value?.route.meta?.useNewStyles

  function applyDesign() {
    switchSheet('new-styles', isNew(front))
    switchSheet('old-styles', !isNew(front))
    // An older page needs its classes until it has left the screen.
    switchSheet('old-styles-classes', !isNew(front) || !isNew(settled))
  }

  return { initNewStylesHandling: () => void watch([front, settled], applyDesign, { immediate: true }) }
}
