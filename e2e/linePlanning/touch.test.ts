import type { Locator } from '@playwright/test'
import { expect, test } from '../fixtures'
import { boardOf, plannedAt } from './linePlanningPages'

test.use({ hasTouch: true, viewport: { width: 412, height: 915 } })

test('on a phone a finger plans a card, and one let go beside the lists stays', async ({
  page,
  app,
  erp,
}) => {
  const board = boardOf({ page, app, erp })
  const cdp = await page.context().newCDPSession(page)
  type Touch = 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel'
  const touch = (type: Touch, ...points: { x: number; y: number }[]) =>
    cdp.send('Input.dispatchTouchEvent', { type, touchPoints: points.map((point, id) => ({ ...point, id })) })

  async function centreOf(element: Locator) {
    const { x, y, width, height } = (await element.boundingBox())!
    return { x: x + width / 2, y: y + height / 2 }
  }

  /** A card that slides back to its place cannot be taken. */
  const comeToRest = () => page.waitForTimeout(300)

  const title = app.screen.getByRole('heading', { name: 'PENDIENTES' })
  async function carryToPlanned() {
    const grip = board.pending.first().locator('.grip')
    await grip.scrollIntoViewIfNeeded()
    const [from, { y }] = [await centreOf(grip), await centreOf(title)]
    await touch('touchStart', from)
    await touch('touchMove', { ...from, y: from.y - 30 })
    const held = { x: 200, y: y - 60 }
    await touch('touchMove', held)
    await expect(board.plannedList.locator('.sortable-ghost')).toHaveCount(1)
    return held
  }

  await board.open()
  await carryToPlanned()
  await touch('touchMove', { x: 200, y: 30 })
  await touch('touchEnd')
  await expect(board.planned).toHaveCount(3)
  await board.pending.first().getByRole('button', { name: 'Detalle' }).tap()
  await board.inPopup('Cerrar').tap()
  await expect(page.locator('.popup:visible')).toHaveCount(0)

  // Another finger drops nothing, and neither does the system when it takes the touch away.
  const held = await carryToPlanned()
  await touch('touchStart', held, { x: 100, y: held.y })
  await touch('touchMove', held)
  await expect(page.locator('.sortable-drag')).toBeAttached()
  await touch('touchCancel')
  await expect(page.locator('.sortable-drag')).toHaveCount(0)
  await expect(board.planned).toHaveCount(3)
  expect(erp.sent('/PlanificarPedidoEnPuntoPaletizado')).toEqual([])
  await comeToRest()

  // Held at the edge, a card scrolls the list.
  const list = board.pending.first().locator('xpath=ancestor::*[contains(@class, "board-list")]')
  const { x, y, height } = (await list.boundingBox())!
  await touch('touchStart', await centreOf(board.pending.first().locator('.grip')))
  let above = 60
  const scrolled = async () => {
    above = above > 20 ? above - 10 : 30 // No finger is still.
    await touch('touchMove', { x: x + 200, y: y + height - above })
    return list.evaluate(({ scrollTop }) => scrollTop)
  }
  await expect.poll(scrolled).toBeGreaterThan(100)
  await touch('touchCancel')
  await comeToRest()

  await carryToPlanned()
  await touch('touchEnd')
  await expect.poll(() => plannedAt(erp, 431)).toContain('43041:5')
  expect(erp.sent('/PlanificarPedidoEnPuntoPaletizado')).toHaveLength(1)
})
