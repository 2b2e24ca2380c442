/*
 * Stores a pallet's gross weight and prints its label, both as POSTs. The print call carries the
 * unit's id alone, so a new weight has to be saved first.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import { ApiModule, resource } from '@/js/services/api'

const pesaje = resource(`${ApiModule.Production}/PalletWeighing`)

export const callUpdatePalletWeight = (logisticUnitId: number, grossWeight: number) =>
  pesaje.post<Respuesta>('/UpdatePalletWeight', { logisticUnitId, grossWeight })

export const callPrintPalletLabel = (logisticUnitId: number) =>
  pesaje.post<Respuesta>('/PrintPalletLabel', { logisticUnitId })
