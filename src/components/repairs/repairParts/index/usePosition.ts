/*
 * Shares one watch of the device's position among all callers. The first caller starts it, and the
 * last scope to end stops it and clears both values, so a later caller begins with no position.
 */
import { onScopeDispose, readonly, ref, shallowRef } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { geolocation, type Position } from '@/js/device/geolocation'
import { t } from '@/js/i18n'

const position = shallowRef<Position>()
const hasFailed = ref(false)
let followers = 0
let watching: Promise<() => void> | undefined

function onFix(fix: Position) {
  position.value = fix
  hasFailed.value = false
}

function onError() {
  // Errors in a row are told once; the next fix resets the flag, so a new failure after it is told
  // again.
  if (!hasFailed.value) BkNotification.Failure(t('repairs.position.failed'))
  hasFailed.value = true
}

/** The device's position, followed by one watch for as long as any caller lives. */
export function usePosition() {
  if (!followers++) watching = geolocation.watch(onFix, onError)
  onScopeDispose(() => {
    if (--followers) return
    // The stop function comes by promise and may arrive after the last caller has gone; the watch
    // is stopped even then.
    void watching?.then(stop => stop())
    position.value = undefined
    hasFailed.value = false
  })
  return { position: readonly(position), hasFailed: readonly(hasFailed) }
}
