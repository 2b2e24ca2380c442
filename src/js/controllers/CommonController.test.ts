/*
 * Checks how the user's production lines from the ERP reach the store and the device's setting,
 * and how document codes are told apart and read. The service is mocked, so each case supplies its
 * own reply and then compares the number of lines stored with the id of the default line.
 */
import { resetLocalSettings, useSettingRef } from '@tillora/settings'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { endSession } from '@/js/common/session'
import { callUsuarioLineaProduccionXUsuario } from '@/js/services/traceability/procedimientos/maestros'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { CommonController } from './CommonController'

vi.mock('@/js/services/traceability/procedimientos/maestros')

beforeEach(() => {
  setActivePinia(createPinia())
  resetLocalSettings({ considerResetOnLogout: false })
})

const fila = (Id: number, LineaPorDefecto: boolean) => ({ LineaProduccion: { Id }, LineaPorDefecto }) as never

it.each([
  ['the first default row sets the line', async () => [fila(1, false), fila(2, true), fila(3, true)], 3, 2],
  ["without a default row the device's line stays", async () => [fila(1, false)], 1, 9],
  ['a reply after the sign-out is dropped', async () => (endSession(), [fila(1, true)]), 0, 9],
])('%s', async (_, reply, lines, defaultLine) => {
  const setting = useSettingRef('Volcado.LineaProduccionEstablecidaPorDefecto')
  // The line chosen on the device, which may give way only to a default row.
  setting.value = { Id: 9, Codigo: 'L9', Nombre: '', DescripcionCorta: '', Id_FincaRelacionada: 0 }
  vi.mocked(callUsuarioLineaProduccionXUsuario).mockImplementation(reply)
  await CommonController.LoadUserProductionLineConfiguration()
  expect([useTraceabilityStore().getLineasProduccion.length, setting.value?.Id]).toEqual([lines, defaultLine])
})

// The prefix and the last digit are cut off: 1001000000425 leaves 0000042, which loses one zero
// and keeps six digits. The last two codes fail by their length of 12 and by an unknown prefix.
it.each([
  ['1000912345670', 1, '1234567'],
  ['1001000000425', 2, '000042'],
  ['1001200000425', 4, '000042'],
  ['1000401234560', 5, '123456'],
  ['100091234567', 0, null],
  ['1000512345670', 0, null],
])('the code %s is of kind %i, with id %j', (code, kind, id) => {
  expect([CommonController.DeterminateBarCodeType(code), CommonController.DocumentIdOf(code)]).toEqual([
    kind,
    id,
  ])
})
