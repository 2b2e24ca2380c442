/*
 * Answers whether the device has NFC and whether it is switched on; both questions go through one
 * reader, which asks for the status anew each time.
 */
import { nfc } from '@/js/device/nfc'

async function readNfcStatus(caller: string) {
  console.log(`soporteNFC->${caller}`)
  // A rejected query becomes undefined, which both callers answer with false.
  const status = await nfc.status().catch(() => undefined)
  if (status === 'ON') console.log('Dispositivo soporta NFC')
  if (status === 'NO_NFC') console.log(`Dispositivo NO soporta NFC: ${status}`)
  return status
}

/** Also while it is switched off. */
export async function DispositivoSoportaNFC() {
  const status = await readNfcStatus('DispositivoSoportaNFC')
  return status === 'ON' || status === 'NFC_DISABLED'
}

export async function DispositivoConNFCHabilitado() {
  const status = await readNfcStatus('DispositivoConNFCHabilitado')
  if (status === 'NFC_DISABLED') console.log(`Dispositivo con NFC Deshabilitado: ${status}`)
  return status === 'ON'
}
