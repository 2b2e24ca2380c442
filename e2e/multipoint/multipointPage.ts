/*
 * Gives the tests of the multipoint page their locators, actions and looks into the ERP's data.
 * openMultipoint sets the default line, builds the page object and waits until cards and batches
 * are there. point() ties the actions to one card, and the page object adds those that concern
 * templates, popups and reloads. Playwright resolves locators at each use, so one object stays
 * valid across reloads. pallet and stockOf read the records themselves, for comparison with the
 * screen.
 */
import { existenciasDe } from '@tillora/demo-erp/packing/existencias'
import { expect, type Erp, type Scene } from '../fixtures'

export const MULTIPOINT = '/production/traceability/palletizing/FrmMultipointPalletizing'
export const FINISH = '/FinalizarPaleConInformacionDeExistencias'
export const FINISH_REWORK = '/FinalizarPaleRetrabajoConInformacionDeExistencias'
export const CAPACITY = '/ObtenerCapacidadEnvaseYProducto'
export const LABEL = '/ImprimirEtiquetaIncluirPartidaEnPaleDePuntoPaletizado'

export type Multipoint = ReturnType<typeof multipoint>

/** The page on line L6, with its points P10 (61), P9 (62) and P11 (63). */
export function multipoint({ page, app }: Pick<Scene, 'page' | 'app'>) {
  const points = app.screen.getByRole('region', { name: 'Puntos de paletizado' })
  const cards = points.getByRole('article')
  const batches = app.screen.getByRole('group', { name: 'Partidas' })
  const line = app.screen.locator('.linea-header')
  const tool = (name: string) => points.locator('header').getByRole('button', { name })
  // An exact match is needed: «Asociar pedido» is also a part of «Desasociar pedido», since loose
  // matching ignores case.
  const inPopup = (name: string) => app.popup.getByRole('button', { name, exact: true })
  // A batch marked as current is the sign that the batches have arrived and one of them is in use.
  const batchesLoaded = () => expect(batches.locator('[aria-current]')).toBeVisible()

  async function open() {
    await app.open(MULTIPOINT)
    // Holds for line L6 alone. A test that ends on another line must not call open() or reload().
    await expect(cards).toHaveCount(3)
    await batchesLoaded()
  }

  async function confirmPopup() {
    await inPopup('Confirmar').click()
    await expect(app.popup).toBeHidden()
    // The popup can close while the kilos per container are still being fetched. Going on earlier
    // would meet points without their new packaging.
    await expect(app.preloader).toBeHidden()
  }

  function point(code: string) {
    const card = points.getByRole('article', { name: code, exact: true })
    /** A button's name may go on with what the tap applies to. */
    const button = (name: string) => card.getByRole('button', { name: new RegExp(`^${name}( ·|$)`) })
    const [containers, kilos] = [
      card.getByLabel('Envases', { exact: true }),
      card.getByLabel('Kilos', { exact: true }),
    ]

    // Enter ends the typing but does not record the goods: that takes a tap on «Confirmar», as in
    // fillUpTo. Without a batch the current one is kept.
    async function enter(total: number, batch?: string) {
      await button(code).click()
      await batchesLoaded()
      if (batch) await batches.getByRole('button').filter({ hasText: batch }).first().click()
      await containers.fill(`${total}`)
      await containers.press('Enter')
    }

    /** Leaves the editor open. */
    async function enterOrder(order: string) {
      await button('Envasado').click()
      await inPopup('Asociar pedido').click()
      await app.popup.getByText(order).click()
      await inPopup('Confirmar').click()
      // The list of orders and the editor both have a «Confirmar». Waiting for a button of the
      // editor keeps the caller's next tap from hitting the list.
      await expect(inPopup('Desasociar pedido')).toBeVisible()
    }

    return {
      card,
      button,
      calculator: card.locator('.quantities'),
      containers,
      /** Types the pallet's new total of containers. */
      enter,
      async fillUpTo(total: number, batch = '1192') {
        await enter(total, batch)
        await button('Confirmar').click()
        // The card loses its mark once the entry has been taken, so later steps do not run into an
        // open one.
        await expect(card).not.toHaveAttribute('aria-current', 'true')
      },
      async expectTotals(envases: number, kg: string) {
        await expect(containers).toHaveValue(`${envases}`)
        await expect(kilos).toHaveValue(kg)
      },
      enterOrder,
      async takeOrder(order: string) {
        await enterOrder(order)
        await confirmPopup()
      },
      /** Finds the pallet by its number, so it need not be one of this point. */
      async reopen(serial: string) {
        // The point comes first, because the search is refused while none is chosen.
        await button(code).click()
        await tool('Buscar Palé').click()
        await app.popup.getByRole('textbox').first().fill(serial)
        await page.keyboard.press('Enter')
        // Waits for the filter to apply; before that, «Reabrir» could belong to another pallet.
        await expect(app.popup.getByText(`Filtro: ${serial}`)).toBeVisible()
        await inPopup('Reabrir').click()
      },
    }
  }

  return {
    open,
    cards,
    points,
    batches,
    line,
    latest: app.screen.getByRole('group', { name: 'Últimos palés' }),
    p10: point('P10'),
    p9: point('P9'),
    p11: point('P11'),
    tool,
    inPopup,
    confirmPopup,
    async showTemplates(batch = '1192') {
      // The batch has to be chosen before the templates are opened, as they are asked for by its
      // article family.
      await batches.getByRole('button').filter({ hasText: batch }).first().click()
      await tool('Cargar Modelo').click()
    },
    /** Lane Late: P10 packs 12.5 kg a container, P9 10 and P11 15. Clemenvilla (1193): P9 packs 10.4. */
    async applyTemplates(batch?: string) {
      // Uses this, so it must be called on the page object and not be taken out of it by
      // destructuring.
      await this.showTemplates(batch)
      await expect(app.popup.getByRole('article').first()).toBeVisible()
      await confirmPopup()
    },
    async empty({ button }: ReturnType<typeof point>) {
      await button('Mercancía').click()
      await inPopup('Eliminar').click()
      await app.answer('Eliminar')
      await confirmPopup()
    },
    async reload() {
      await page.reload()
      await open()
    },
  }
}

export async function openMultipoint(scene: Scene) {
  // Has to be stored before the page opens, which then starts on L6 without any choice by the
  // test.
  scene.erp.datos.lineasPorDefecto = [{ usuario: 'demo', idLinea: 6 }]
  const multi = multipoint(scene)
  await multi.open()
  return multi
}

/**
 * Hands out the ERP's own record, not a copy: tests change its stock to play a change made
 * elsewhere. Undefined if there is no such number.
 */
export const pallet = ({ datos }: Erp, serial: string) =>
  datos.pales.find(({ NumeroSerie }) => NumeroSerie === serial)

/** A pallet's stock in the stand-in: for each product line its batch, containers and kilos. */
export function stockOf(erp: Erp, serial: string) {
  const pale = pallet(erp, serial)
  if (!pale) return undefined
  const envases = existenciasDe(pale, 'Envase')
  // Pairs the nth product line with the nth container line, so both lists must be in the same
  // order. One batch with 42 containers and 525 kg gives [[1192, 42, 525]].
  return existenciasDe(pale, 'Producto').map(({ Partida, Cantidad }, n) => [
    Partida?.Numero,
    envases[n]?.Cantidad,
    Cantidad,
  ])
}
