/*
 * Gives the tests of the location page one set of locators and steps, so that they scan, choose
 * and look things up in the same way. What the user sees is read from the screen, where a pallet
 * stands from the ERP's data, and what waits to be sent from the browser's storage.
 */
import type { MovimientoPendiente } from '@tillora/common/traceability/ubicacion'
import { expect, type Scene } from '../fixtures'
import { searchField } from '../support/searchField'

export const LOCATIONS = '/production/traceability/locationControl/FrmLocationControlHome'
export const SYNC = '/SincronizarMovimientosCambioUbicacion'

export function locationsPage({ page, app, erp }: Scene) {
  const button = (name: string) => app.screen.getByRole('button', { name })
  const destino = searchField(app.screen, 'Destino')
  const total = app.screen.getByRole('heading', { name: 'Palés leídos' })
  const paleOf = (serie: string) => erp.datos.pales.find(({ NumeroSerie }) => NumeroSerie === serie)!

  return {
    button,
    destino,
    total,
    paleOf,
    confirm: button('Confirmar'),
    mode: app.screen.getByRole('heading', { level: 1 }),
    placeOf: (serie: string) => paleOf(serie).Ubicacion?.Codigo,
    queue: () =>
      page.evaluate(() => JSON.parse(localStorage.movimientosDeAlmacen ?? '[]') as MovimientoPendiente[]),
    async read(...series: string[]) {
      // Waits for each pallet to be listed, so the next scan cannot overtake it.
      for (const serie of series) {
        await app.scan(serie)
        await expect(app.screen.locator('.lecturas')).toContainText(serie)
      }
    },
    async choose(codigo: string) {
      if (await destino.input.inputValue()) await destino.press('Quitar')
      await destino.search(codigo)
      // The blank after the code tells TUN-1 from a longer code such as TUN-10.
      await expect(destino.input).toHaveValue(new RegExp(`^${codigo} `))
    },
    async syncNow() {
      await button('Movimientos pendientes').click()
      await app.popup.getByRole('button', { name: 'Sincronizar ahora' }).click()
    },
  }
}
