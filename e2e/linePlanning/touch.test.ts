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
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    cdp.send('Input.dispatchTouchEvent', { type, touchPoints })

  async function centreOf(element: Locator) {
    const { x, y, width, height } = (await element.boundingBox())!
    return { x: x + width / 2, y: y + height / 2 }
  }

  const title = app.screen.getByRole('heading', { name: 'PENDIENTES' })
  async function carryToPlanned() {
    const grip = board.pending.first().locator('.grip')
    await grip.scrollIntoViewIfNeeded()
    const [from, { y }] = [await centreOf(grip), await centreOf(title)]
    await touch('touchStart', from)
    await touch('touchMove', { ...from, y: from.y - 30 })
    await touch('touchMove', { x: 200, y: y - 60 })
    await expect(board.plannedList.locator('.sortable-ghost')).toHaveCount(1)
  }

  await board.open()
  await carryToPlanned()
  await touch('touchMove', { x: 200, y: 30 })
  await touch('touchEnd')
  await expect(board.planned).toHaveCount(3)
  await board.pending.first().getByRole('button', { name: 'Detalle' }).tap()
  await board.inPopup('Cerrar').tap()
  await expect(page.locator('.popup:visible')).toHaveCount(0)

  await carryToPlanned()
  await touch('touchEnd')
  await expect.poll(() => plannedAt(erp, 431)).toContain('43041:5')
  expect(erp.sent('/PlanificarPedidoEnPuntoPaletizado')).toHaveLength(1)
})
