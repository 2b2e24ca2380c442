import { useParamRef } from '@tillora/params'
import { useErpCall, type Subject } from '@/composables/useErpCall'
import { usePage } from '@/js/common/pageStack'
import { useCommercialisationStore } from '@/js/stores/commercialisation'
import type { StaleFlag } from './useDocumentIndex'

export interface DetailsProps {
  /** The index page's: gives whether the store holds fresh figures. */
  reload?: () => Promise<boolean>
}

interface Options {
  flag: StaleFlag
  subject: () => Subject | undefined
  /** Closes what was opened on figures that a write may have changed. */
  onStale: () => void
}

/** Keeps a details page from recording anything on old figures. */
export function useLocationDetails(props: DetailsProps, { flag, subject, onStale }: Options) {
  const store = useCommercialisationStore()
  const { isActive } = usePage()
  const reload = async () => !!(await props.reload?.())
  const erp = useErpCall({
    subject,
    reload() {
      onStale()
      return reload()
    },
  })

  return {
    erp,
    reload,
    isFresh: async () => (!store[flag] || (await reload())) && isActive.value,
    /** An article is then chosen only by reading its barcode. */
    disallowLocationAdvancement: useParamRef('NoPermitirAvanzarEnGestionUbicacionesAPP'),
  }
}
