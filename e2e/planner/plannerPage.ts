import type { Locator } from '@playwright/test'
import { expect, type Erp, type Scene } from '../fixtures'
import { button } from '../support/buttons'

export const PLANNER = '/production/productionPlanner'
export const ESTUCHADO = 'Estuchado de exportación'
export const CALIBRADOR = 'Calibrador cítricos grande'

/** The lists look at what is under the pointer on a timer, and slide for 200 ms. */
export const DRAG_TICK = () => new Promise(done => setTimeout(done, 300))

/** The pallets of an order line by point, as the ERP holds them. */
export const plannedAt = ({ datos }: Erp, idLineaPedido: number) =>
  Object.fromEntries(
    datos.planificaciones
      .filter(fila => fila.idLineaPedido === idLineaPedido)
      .map(fila => [fila.idPunto, fila.CantidadPalet]),
  )

export const cardIn = (within: Locator, title: string) => within.getByRole('article', { name: title })
export const palletsOf = (card: Locator) => card.getByRole('group', { name: 'Palés' })

export function plannerPage({ page, app }: Scene) {
  const region = (name: string) => app.screen.getByRole('region', { name, exact: true })
  const pending = region('Planificaciones pendientes')
  const popup = (title: string) => page.getByRole('dialog', { name: title })

  /** No load is under way, and no tap is being kept off. */
  async function settled() {
    await expect(app.screen.locator('.uc-preload')).toHaveCount(0)
    await expect(page.locator('.feedback-shield, .feedback-backdrop')).toHaveCount(0)
  }

  async function pickUp(grip: Locator) {
    await settled()
    await grip.hover()
    await page.mouse.down()
    const from = (await grip.boundingBox())!
    await page.mouse.move(from.x + 5, from.y + 5, { steps: 3 })
    await expect(page.locator('.sortable-drag')).toBeAttached()
  }

  async function holdOver(target: Locator) {
    const to = (await target.boundingBox())!
    await page.mouse.move(to.x + 12, to.y + 12)
    await page.evaluate(DRAG_TICK)
  }

  async function letGo() {
    await page.mouse.up()
    await page.evaluate(DRAG_TICK)
  }

  return {
    pickUp,
    holdOver,
    letGo,
    region,
    pending,
    popup,
    settled,
    action: (name: string) => button(region('Acciones'), name),
    tab: (name: string) => pending.getByRole('button', { name }),
    tick: (title: string) => cardIn(pending, title).getByRole('checkbox').check(),

    async openLine(name: string) {
      await region(name).getByRole('button', { name }).click()
      await expect(region(name).getByRole('heading').first()).toBeVisible()
    },
    openDetails: (card: Locator) => button(card, 'Detalles de la línea del pedido').click(),
    close: (title: string) => button(popup(title), 'Cerrar').click(),

    /** In the grid of lines and points that is open. Gives its confirming button. */
    async choose(...names: string[]) {
      for (const name of names) await button(app.popup, name).click()
      return button(app.popup, 'Confirmar')
    },
    async setPallets(pallets: number) {
      await app.popup.getByRole('textbox', { name: 'Palés' }).fill(`${pallets}`)
      await page.keyboard.press('Tab')
    },
    async answerPrompt(text: string) {
      await app.dialog.getByRole('textbox').pressSequentially(text)
      await app.answer()
    },

    /** To the top of each of the targets in turn. */
    async drag(grip: Locator, ...targets: Locator[]) {
      await pickUp(grip)
      // Twice: the card's placeholder moves what stands below it.
      for (const target of targets.flatMap(one => [one, one])) await holdOver(target)
      await letGo()
    },
  }
}

export const handleOf = (card: Locator) => card.getByTitle('Presione para mover')
export const listOf = (place: Locator) => place.locator('.planification-list')

/** With only the planner's own orders waiting, and only the first line beside its own two. */
export async function openPlanner(scene: Scene) {
  const { datos } = scene.erp
  for (const pedido of datos.pedidos) if (Math.floor(pedido.Numero / 100) !== 57) pedido.EstadoPedido = 0
  datos.lineas = datos.lineas.filter(({ Id }) => [1, 57, 157].includes(Id))
  datos.historicos = datos.historicos.filter(({ idLinea }) => idLinea === 57)
  const points = datos.lineas.flatMap(linea => linea.PuntosDePaletizado ?? []).map(({ Id }) => Id)
  datos.planificaciones = datos.planificaciones.filter(({ idPunto }) => points.includes(idPunto))

  const pendingLoads = () => scene.erp.sent('/PlanificacionesPendientes').map(({ query }) => query.idAlmacen)
  const earlier = pendingLoads().length
  await scene.app.open(PLANNER)
  const planner = plannerPage(scene)
  await expect(planner.region(ESTUCHADO)).toBeVisible()
  // The first load, still without a warehouse, may reach the ERP after this one.
  await expect.poll(() => pendingLoads().slice(earlier)).toContain('1')
  await planner.settled()
  return planner
}
