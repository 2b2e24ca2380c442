/*
 * Drives the line-planning board and the outputs screen for the Playwright tests of this folder,
 * and reads the demo ERP's data back in a short form to compare. Both openers write the user's
 * default line into that data first, then load the page and wait for known content, so that what
 * follows acts on a loaded screen. Actions go through role and text locators, while results can be
 * checked in the ERP's own records.
 */
import type { Locator } from '@playwright/test'
import { planificacionesDe } from '@tillora/demo-erp/packing/planificacion'
import { expect, type Erp, type Scene } from '../fixtures'
import { searchField } from '../support/searchField'

const BOARD = '/production/traceability/manageProductionLines/FrmManageProductionLines'
const OUTPUTS = '/production/traceability/manageProductionOutputs/FrmManageProductionOutputs'

/** Order line and pallets, in production order. */
export const plannedAt = (erp: Erp, idPunto: number) =>
  planificacionesDe(erp.datos, idPunto).map(fila => `${fila.idLineaPedido}:${fila.CantidadPalet}`)

/** Pallets by line. */
export const pendingOf = ({ datos }: Erp, idLineaPedido: number) =>
  Object.fromEntries(
    datos.asignaciones
      .filter(fila => fila.idLineaPedido === idLineaPedido)
      .map(fila => [fila.idLinea, fila.pales]),
  )

export function boardOf({ page, app, erp }: Scene) {
  const column = (name: string) => app.screen.getByRole('region', { name, exact: true })
  const button = (name: string) => app.screen.getByRole('button', { name })
  const inPopup = (name: string) => app.popup.getByRole('button', { name, exact: true })
  // Locators are looked up afresh on each use, so nth(1) is whichever card stands second at that
  // moment, also after a refresh.
  const [planned, pending] = [
    column('Planificados').locator('article'),
    column('Pendientes').locator('article'),
  ]
  const sheet = page.locator('.actions-modal.modal-in')
  const settled = () => expect(button('Actualizar')).toBeEnabled()

  /** Drops it before the card `onto`, or into a list without cards. */
  async function drag(card: Locator, onto: Pick<Locator, 'boundingBox'>) {
    await card.locator('.grip').hover()
    await page.mouse.down()
    const from = (await card.locator('.grip').boundingBox())!
    await page.mouse.move(from.x + 10, from.y + 10, { steps: 2 })
    // Measured after the small first move, because the list can shift once the card has been
    // lifted.
    const to = (await onto.boundingBox())!
    // Twelve pixels below the top edge, not the middle, so that the card lands before the target:
    // one that starts at 200 and is 80 high gets the pointer at 212.
    const [x, y] = [to.x + to.width / 2, to.y + 12]
    await page.mouse.move(x, y)
    // Waits until the card's placeholder lies under the pointer; letting go earlier could drop it
    // at its old place.
    await expect
      .poll(() =>
        page.evaluate(([x, y]) => !!document.elementFromPoint(x, y)?.closest('.sortable-ghost'), [
          x,
          y,
        ] as const),
      )
      .toBe(true)
    await page.mouse.up()
  }

  // `pedido` has to match a single card: A-4304 would fit both A-4304-1 and A-4304-2, and the
  // click would fail.
  async function edit(pedido: string) {
    await pending.filter({ hasText: pedido }).getByRole('button', { name: 'Detalle' }).click()
  }

  return {
    planned,
    pending,
    plannedList: column('Planificados').locator('.cards'),
    sheet,
    button,
    inPopup,
    settled,
    drag,
    edit,
    async open(idLinea = 43) {
      erp.datos.lineasPorDefecto = [{ usuario: 'demo', idLinea }]
      await app.open(BOARD)
      await expect(planned.first()).toBeVisible()
      await settled()
    },
    async addDestination(linea: string, pales: number) {
      await searchField(app.popup, 'Línea de destino').search(linea)
      // A typed L2 alone does not match: text and a space must stand before it, as in the full
      // name of a chosen line.
      await expect(searchField(app.popup, 'Línea de destino').input).toHaveValue(new RegExp(`.+ ${linea}`))
      await app.popup.getByRole('textbox', { name: 'Palés' }).fill(`${pales}`)
      // The double click presses twice, yet callers count on one destination being added.
      await inPopup('Añadir').dblclick()
    },
    async pressIncident(text: string) {
      await button('Incidencias').click()
      await app.popup.getByRole('button', { name: text }).click()
    },
    async tickOrderLines(reference: string) {
      await button('Seleccionar pedidos').click()
      await expect(app.popup.locator('.card').first()).toBeVisible()
      await app.popup.getByRole('textbox', { name: 'Referencias' }).fill(reference)
      await app.popup.getByRole('checkbox', { name: 'Marcar todo' }).click()
    },
  }
}

export async function openOutputs({ app, erp }: Scene) {
  erp.datos.lineasPorDefecto = [{ usuario: 'demo', idLinea: 43 }]
  await app.open(OUTPUTS)
  const salida = (n: number) => app.screen.getByRole('article', { name: `Salida ${n}`, exact: true })
  await expect(salida(1)).toContainText('31 de 56')
  return {
    salida,
    record: (n: number) => erp.datos.salidas.find(({ Id }) => Id === 43000 + n)!,
    button: (name: string) => app.screen.getByRole('button', { name, exact: true }),
  }
}

/** At the outputs' spare point. */
export async function upToPedidos({ app }: Pick<Scene, 'app'>) {
  const punto = app.screen.getByRole('button', { name: 'Paletizador de apoyo' })
  // Pressing an open point closes it, so a second call in the same test must leave it alone.
  if ((await punto.getAttribute('aria-expanded')) !== 'true') await punto.click()
  await app.screen.getByRole('button', { name: 'Planificar un pedido' }).click()
  await app.popup.getByText('A-4303').first().click() // Once planned, the order stands there twice.
}

export const confirmPedido = ({ app }: Pick<Scene, 'app'>) =>
  app.popup.getByRole('button', { name: 'Confirmar' }).click()

/** Up to the button that plans it. */
export async function choosePedido(scene: Scene) {
  await upToPedidos(scene)
  await confirmPedido(scene)
  // Returned unpressed: the order is chosen and the question is open, but planning it is left to
  // the caller.
  return scene.app.dialog.getByRole('button', { name: 'Planificar' })
}
