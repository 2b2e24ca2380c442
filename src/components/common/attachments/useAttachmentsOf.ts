import { ref, watch } from 'vue'
import { useEntityAttachmentsData } from '@/composables/useEntityAttachmentsData'
import { useLazyPopup } from '@/composables/useLazyPopup'

export interface AttachmentsProps {
  entityId?: number | null
  entityType?: string
  /** Until then nothing is loaded. */
  isActive?: boolean
}

/** Follows the entity of a widget. One that was chosen while the widget was not active loads when it is. */
export function useAttachmentsOf(props: AttachmentsProps, onLoadingError: () => void) {
  const data = useEntityAttachmentsData()
  const browser = useLazyPopup(() => import('@/components/common/UCPhotoBrowser.vue'))
  const hasFailed = ref(false)
  let shownId: number | null | undefined

  async function follow() {
    const { entityId, entityType = '', isActive } = props
    if (!isActive || entityId === shownId) return
    shownId = entityId
    hasFailed.value = false
    data.clearAttachments()
    if (!entityId || (await data.loadAttachmentsData(entityId, entityType)) !== false) return
    shownId = undefined // The next opening tries again.
    hasFailed.value = true
    onLoadingError()
  }
  watch([() => props.entityId, () => props.isActive], follow, { immediate: true })
  watch(data.album, () => browser.open())

  return { ...data, browser, hasFailed, retry: follow }
}
