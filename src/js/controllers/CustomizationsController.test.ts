/*
 * Checks that customisations go from the ERP's reply into the store, and that the lookups find
 * them there by form and component. The other cases cover what is left in the store when the reply
 * is a refusal, is unreadable, never comes or comes too late. A fake ERP gives the answers.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { endSession } from '@/js/common/session'
import { fakeErp } from '@/js/services/fakeErp'
import { ExistePersonalizacion, ExistePersonalizacionFlag } from '@/js/services/soportePersonalizacion'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { CustomizationsController } from './CustomizationsController'

const erp = fakeErp()
// The failing cases log errors. Without `void` the spy would be returned, and Vitest would run it
// as a clean-up function.
beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))

/**
 * The form comes twice, first without any elements, so a lookup must neither fail on that entry
 * nor stop at it.
 */
const aceptada = {
  Valor: true,
  Mensaje: JSON.stringify([
    { Formulario: 'frmPaletizado' },
    {
      Formulario: 'frmPaletizado',
      ElementosPersonalizados: [
        { TipoComponente: 1, Valor: 'Texto' },
        { TipoComponente: 4, Valor: 'Urgente', ComponentesDeAplicacion: ['Tarjeta'] },
      ],
    },
  ]),
}

it('tells by their exact names which components and flags are customised', async () => {
  erp.answer = () => aceptada
  await CustomizationsController.Initialize()
  expect(ExistePersonalizacion('frmPaletizado', 'Tarjeta')).toBe(true)
  expect(ExistePersonalizacion('FrmPaletizado', 'Tarjeta')).toBe(false)
  expect(ExistePersonalizacion('frmPaletizado', 'Tarj')).toBe(false)
  expect(ExistePersonalizacionFlag('frmPaletizado', 'Urgente')).toBe(true)
  // This value does exist on the form, but with component type 1 and not 4, so it is no flag.
  expect(ExistePersonalizacionFlag('frmPaletizado', 'Texto')).toBe(false)
})

it.each([
  ['a refusal', () => ({ ...aceptada, Valor: false })],
  ['a text that is no JSON', () => ({ Valor: true, Mensaje: 'Hecho' })],
  ['no reply', () => Promise.reject(new Error('offline'))],
])('drops those of the sign-in before after %s', async (_, answer) => {
  // Filled beforehand, since null at the end would otherwise prove nothing.
  useAppConfigStore().personalizacionesFormularios = [{ Formulario: 'frmPaletizado' }]
  erp.answer = answer
  await CustomizationsController.Initialize()
  expect(useAppConfigStore().personalizacionesFormularios).toBeNull()
})

it('stores nothing that comes after a logout', async () => {
  erp.answer = () => aceptada
  // Not awaited, so that the session ends while the request is still under way.
  const loading = CustomizationsController.Initialize()
  endSession()
  await loading
  expect(useAppConfigStore().personalizacionesFormularios).toBeNull()
})
