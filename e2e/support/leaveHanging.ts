import type { Fault } from '@tillora/demo-erp/faults'
import { expect, type Scene } from '../fixtures'

/** Sends what the ERP keeps waiting, and stops waiting for it. Gives what lets the reply come. */
export async function leaveHanging({ page, app, erp }: Scene, fault: Fault, send: () => Promise<unknown>) {
  const name = fault.path ?? fault.procedure!
  const before = erp.sent(name).length
  const release = erp.hold(fault)
  await send()
  await expect.poll(() => erp.sent(name)).toHaveLength(before + 1)
  await expect(app.preloader).toBeVisible()
  await page.clock.fastForward(10_000)
  await page.getByRole('button', { name: 'Dejar de esperar' }).click()
  return release
}
