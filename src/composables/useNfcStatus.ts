import { ref } from 'vue'
import { DispositivoConNFCHabilitado, DispositivoSoportaNFC } from '@/js/common/BkNFCSupport'

// Shared: what one screen finds out starts the readers of the others. Both are false until the first answer.
const hasDeviceNFCSupport = ref(false)
const isDeviceNFCEnabled = ref(false)

async function checkNFCStatus() {
  const isSupported = await DispositivoSoportaNFC()
  isDeviceNFCEnabled.value = await DispositivoConNFCHabilitado()
  hasDeviceNFCSupport.value = isSupported
}

export const useNfcStatus = () => ({ hasDeviceNFCSupport, isDeviceNFCEnabled, checkNFCStatus })
