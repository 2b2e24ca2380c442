import { useErpReads } from '@/composables/useErpReads'

/** Takes the last user's work off the device. False when the stores, which the start leaves out, could not be loaded. */
export async function dropUserWork(preloader?: string) {
  const resetUserWork = await useErpReads().read(
    async () => (await import('@/composables/session/userWork')).loadUserWorkReset(),
    { preloader },
  )
  resetUserWork?.()
  return !!resetUserWork
}
