/*
 * Plays a sound whose address is read anew at each `play`, and releases it when the component
 * unmounts.
 */
import { getCurrentInstance, onUnmounted, toValue, type MaybeRefOrGetter } from 'vue'
import { sound, type SoundOptions } from '@/js/device/sound'

export function useSound(url: MaybeRefOrGetter<string>, options?: SoundOptions) {
  if (getCurrentInstance()) onUnmounted(sound.release)
  return { play: () => sound.play(toValue(url), options), pause: sound.pause, stop: sound.stop }
}
