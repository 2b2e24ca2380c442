import type { Page } from '@playwright/test'
import { ModuleProcessMappings } from '@tillora/common/moduleProcessMappings'
import { abrirSesion } from '@tillora/demo-erp/areas/shell/acceso'
import type { DemoErp } from '@tillora/demo-erp/server'
import type { ParameterValues } from '@tillora/params'
import type { Settings } from '@tillora/settings'

const { PurchaseContracts } = ModuleProcessMappings.Commercialisation.Processes

export interface Presets {
  user?: string
  /** With the purchase contracts, whose download at sign-in the other tests are spared. */
  contracts?: boolean
  settings?: Partial<Settings>
  /** Over what the ERP answers at sign-in. */
  params?: Partial<ParameterValues>
}

export const setSettings = (page: Page, values: object) =>
  page.evaluate(values => window.testHooks.setSettings(values), values)

export const setParams = (page: Page, values: object) =>
  page.evaluate(values => window.testHooks.setParams(values), values)

/** Takes the purchase contracts off the menu, and with them their download at sign-in. */
export const dropContracts = ({ datos }: DemoErp) =>
  void (datos.procesos = datos.procesos.filter(({ Id }) => Id !== PurchaseContracts.Id))

/** The whole sign-in sequence, without typing into the form. It ends on the home page. */
export async function enter(page: Page, erp: DemoErp, presets: Presets[]) {
  if (page.url() === 'about:blank') await page.goto('/')
  await page.waitForFunction(() => window.testHooks)

  if (!(await page.evaluate(() => window.testHooks.isSignedIn()))) {
    const user = presets.findLast(({ user }) => user)?.user ?? 'demo'
    if (!presets.some(({ contracts }) => contracts)) dropContracts(erp)
    const token = abrirSesion(erp.datos, user)
    for (const { settings } of presets) if (settings) await setSettings(page, settings)
    await page.evaluate(([user, token]) => window.testHooks.signIn(user, token), [user, token] as const)
    for (const { params } of presets) if (params) await setParams(page, params)
  }
  await page.locator('.page-stack > .page-current').first().waitFor({ state: 'attached' })
}
