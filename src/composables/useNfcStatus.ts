import { ref } from 'vue'
import { DispositivoConNFCHabilitado, DispositivoSoportaNFC } from '@/js/common/BkNFCSupport'

/** Both are false until `checkNFCStatus` has its answers. */
export function useNfcStatus() {
  const hasDeviceNFCSupport = ref(false)
  const isDeviceNFCEnabled = ref(false)

  async function checkNFCStatus() {
    const isSupported = await DispositivoSoportaNFC()
    isDeviceNFCEnabled.value = await DispositivoConNFCHabilitado()
    hasDeviceNFCSupport.value = isSupported
  }

  return { hasDeviceNFCSupport, isDeviceNFCEnabled, checkNFCStatus }
}
