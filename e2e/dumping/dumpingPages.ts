/*
 * Drives the dumping and recovery screens for tests. The default line and point go into the ERP
 * data before the home opens; from there a test enters a reader, scans codes or taps cards, and
 * types quantities. The moves enter, read, tapCard and back finish in expectPage, so the next step
 * starts on a page with its heading, no preloader and no pending change in mainStack.
 */
import { envasesDe } from '@tillora/demo-erp/packing/existencias'
import { expect, type Erp, type Scene } from '../fixtures'
import { pale } from '../support/pale'

export const HOME = '/production/traceability/dumpAndRecoverMerchandise/FrmDumpMerchandiseLogisticUnitHome'

export const envasesOn = (erp: Erp, serie: string) => envasesDe(pale(erp, serie))
export const volcadosOf = (erp: Erp, serie: string) =>
  erp.datos.volcados.filter(({ idPale }) => idPale === pale(erp, serie).Id)

export function dumpingPages({ page, app, erp }: Scene) {
  const settled = () => page.waitForFunction(() => !window.mainStack!.changes.value)
  const button = (name: string) => app.screen.getByRole('button', { name, exact: true })
  // Cards under an inert ancestor do not match, so a covered page that is inert cannot lend a card
  // to tapCard.
  const cards = app.screen.locator('.dump-card:not([inert] *)')
  const sheet = page.locator('.actions-modal.modal-in')

  async function expectPage(name: string) {
    await expect(app.screen.getByRole('heading', { name, level: 1 })).toBeVisible()
    await expect(app.preloader).toBeHidden()
    await settled()
  }

  async function openHome(idPuntoVolcado = 413, confirmacion = true) {
    erp.datos.lineasPorDefecto = [
      { usuario: 'demo', idLinea: idPuntoVolcado === 419 ? 141 : 41, idPuntoVolcado, confirmacion },
    ]
    if (!confirmacion) app.preset({ settings: { 'Volcado.ConfirmacionAntesDeVolcar': false } })
    await app.open(HOME)
    await expect(app.screen.getByLabel('Punto de volcado', { exact: true })).not.toHaveValue('')
  }

  async function enter(name: 'Volcar' | 'Recuperar') {
    await button(name).click()
    await expectPage(`${name} mercancía`)
  }

  return {
    button,
    cards,
    sheet,
    expectPage,
    openHome,
    enter,
    async open(name: 'Volcar' | 'Recuperar', idPuntoVolcado?: number, confirmacion?: boolean) {
      await openHome(idPuntoVolcado, confirmacion)
      await enter(name)
    },
    async read(codigo: string, opens: string, kind?: string) {
      if (kind) await app.screen.getByRole('radio', { name: kind }).click()
      await app.scan(codigo)
      await expectPage(opens)
    },
    async tapCard(text: string | RegExp, opens: string) {
      await cards.filter({ hasText: text }).first().getByRole('button').first().click()
      await expectPage(opens)
    },
    async back(to: string) {
      await app.pressBack()
      await expectPage(to)
    },
    async type(label: 'Envases' | 'Kilos', value: string) {
      const input = page.getByRole('textbox', { name: label, exact: true }).filter({ visible: true })
      await input.fill(value)
      // Filling leaves the focus inside; blur lets change and blur handlers run before the next
      // step.
      await input.blur()
    },
    // A click toggles, so a title that is already marked gets unmarked. Without titles the list is
    // confirmed as it opens.
    async tie(...titles: string[]) {
      await button('Buscar: Líneas de pedido de venta').click()
      for (const name of titles) await app.popup.getByRole('checkbox', { name }).click()
      await app.popup.getByRole('button', { name: 'Confirmar' }).click()
    },
  }
}

export const READING = 'Volcar mercancía'
export const UNIT = 'Volcar un palé'
export const BATCH = 'Detalle de la partida'
export const RECOVERY = 'Recuperar mercancía'
export const UNIT_RECOVERY = 'Recuperar un palé'
export const BATCH_RECOVERY = 'Recuperar una partida'
