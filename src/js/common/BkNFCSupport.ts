import { nfc } from '@/js/device/nfc'

async function estadoNFC(pregunta: string) {
  console.log(`soporteNFC->${pregunta}`)
  const estado = await nfc.status().catch(() => undefined)
  if (estado === 'ON') console.log('Dispositivo soporta NFC')
  if (estado === 'NO_NFC') console.log(`Dispositivo NO soporta NFC: ${estado}`)
  return estado
}

/** Also while it is switched off. */
export async function DispositivoSoportaNFC() {
  const estado = await estadoNFC('DispositivoSoportaNFC')
  return estado === 'ON' || estado === 'NFC_DISABLED'
}

export async function DispositivoConNFCHabilitado() {
  const estado = await estadoNFC('DispositivoConNFCHabilitado')
  if (estado === 'NFC_DISABLED') console.log(`Dispositivo con NFC Deshabilitado: ${estado}`)
  return estado === 'ON'
}
