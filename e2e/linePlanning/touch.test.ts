/*
 * Plays a finger on the planning board with raw touch events and checks which gestures plan a
 * card. The phone test begins each drag with a press that it waits for, then drops, cancels or
 * holds the card, and only its last drag reaches the ERP. The tablet test pulls a card sideways at
 * once. Both send through the same helper, and each gesture must end with touchEnd or touchCancel
 * before the next one starts.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { boardOf, plannedAt } from './linePlanningPages'

test.use({ hasTouch: true, viewport: { width: 412, height: 915 } })

/** Nobody need wait for a touch: they come in their order. */
async function fingerOn(page: Page) {
  const cdp = await page.context().newCDPSession(page)
  type Touch = 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel'
  // Ids follow the position in the list, so the first point stays the same finger from one event
  // to the next. touchEnd and touchCancel go out without points, which lifts whatever is still
  // down.
  return (type: Touch, ...points: { x: number; y: number }[]) =>
    cdp.send('Input.dispatchTouchEvent', { type, touchPoints: points.map((point, id) => ({ ...point, id })) })
}

async function centreOf(element: Locator) {
  const { x, y, width, height } = (await element.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

test('on a phone a finger plans a card by its pressed handle, and one let go beside the lists stays', async ({
  page,
  app,
  erp,
}) => {
  const board = boardOf({ page, app, erp })
  const touch = await fingerOn(page)

  /** A card that slides back to its place cannot be taken. */
  const comeToRest = () => page.waitForTimeout(300)

  /** Gives where the finger is. */
  async function press(card: Locator) {
    const grip = card.locator('.grip')
    await grip.tap({ trial: true }) // Else a popup that still closes could take the touch.
    const at = await centreOf(grip)
    await touch('touchStart', at)
    await expect(page.locator('.sortable-chosen')).toBeAttached()
    return at
  }

  const title = app.screen.getByRole('heading', { name: 'PENDIENTES' })
  async function carryToPlanned() {
    const from = await press(board.pending.first())
    const { y } = await centreOf(title)
    // The card first leaves its place by 30 px, then goes 60 px above the PENDIENTES heading. The
    // ghost must show up there, in the planned list, before the caller goes on.
    await touch('touchMove', { ...from, y: from.y - 30 })
    const held = { x: 200, y: y - 60 }
    await touch('touchMove', held)
    await expect(board.plannedList.locator('.sortable-ghost')).toHaveCount(1)
    return held
  }

  await board.open()
  // A swipe must not wait for the reply: on a busy machine that alone would be a press.
  const swiped = await centreOf(board.planned.nth(1).locator('.grip'))
  void touch('touchStart', swiped)
  // Ten moves of 20 px, 200 px in all, follow the start without a pause: the list scrolls its
  // first card out of view, and no change of order is sent.
  for (let up = 20; up <= 200; up += 20) await touch('touchMove', { ...swiped, y: swiped.y - up })
  await touch('touchEnd')
  await expect(board.planned.first()).not.toBeInViewport()
  expect(erp.sent('/CambiarOrdenPedidosPlanificados')).toEqual([])

  await carryToPlanned()
  await touch('touchMove', { x: 200, y: 30 })
  await touch('touchEnd')
  await expect(board.planned).toHaveCount(3)
  await board.pending.first().getByRole('button', { name: 'Detalle' }).tap()
  await board.inPopup('Cerrar').tap()
  await expect(page.locator('.popup:visible')).toHaveCount(0)

  // Another finger drops nothing, and neither does the system when it takes the touch away.
  const held = await carryToPlanned()
  // Two points mean a second finger, id 1, beside the one that holds the card. The next move lists
  // only id 0 again, and the card must still hang on it.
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
  await list.scrollIntoViewIfNeeded()
  await press(board.pending.first())
  const { x, y, height } = (await list.boundingBox())!
  let above = 60
  const scrolled = async () => {
    // From 60 the distance to the lower edge goes 50, 40, 30, 20 and then swings between 30 and
    // 20, one move for each poll.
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
  // The drop beside the lists and the cancelled drags sent nothing, so the last drop accounts for
  // the only request.
  expect(erp.sent('/PlanificarPedidoEnPuntoPaletizado')).toHaveLength(1)
})

test('on a tablet a card is pulled to the other list without a press', async ({ page, app, erp }) => {
  await page.setViewportSize({ width: 1280, height: 800 })
  const board = boardOf({ page, app, erp })
  const touch = await fingerOn(page)
  await board.open()
  const from = await centreOf(board.pending.first().locator('.grip'))
  const { x } = await centreOf(board.planned.first())
  void touch('touchStart', from)
  // Twenty equal steps along x alone; at part 10 the finger is half way to the planned card.
  for (let part = 1; part <= 20; part++)
    await touch('touchMove', { ...from, x: from.x + ((x - from.x) * part) / 20 })
  const isTaken = async () => {
    from.y += 1 // No finger is still.
    await touch('touchMove', { x, y: from.y })
    return board.plannedList.locator('.sortable-ghost').count()
  }
  await expect.poll(isTaken).toBe(1)
  await touch('touchEnd')
  await expect.poll(() => plannedAt(erp, 431)).toContain('43041:5')
})
