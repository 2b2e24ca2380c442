/*
 * Gives the planning status tests their locators, their way into the screen and their view of the
 * ERP's data. openStatus sets the default line, opens a path and hands out what statusPage finds;
 * costsOf and countsOf read the recorded result without the screen.
 */
import { FECHA_VACIA } from '@tillora/common/entidad'
import type { Locator, Page } from '@playwright/test'
import type { Dayjs } from 'dayjs'
import { expect, type Erp, type Scene } from '../fixtures'

export const PLANNED = '/production/roductionLines/productionLinesManagement/FrmProductionPlanningStatus'
export const COMPLETED =
  '/production/productionLines/productionLinesManagement/FrmProductionPlanningStatusComplete'
export const SHARED_WORKERS = { params: { NumeroTrabajadoresManualLineasProduccionLineaPedido: true } }

/**
 * Locators are looked up anew at each use, so one set survives every redrawing of the list.
 */
export function statusPage({ app, page }: Pick<Scene, 'app' | 'page'>) {
  const cards = app.screen.locator('.pedido-status-card')
  // Matches part of the text: 5501 finds "A-5501-1", and would find a number that merely begins
  // with 5501 too.
  const card = (numero: number) => cards.filter({ hasText: `A-${numero}` })
  return {
    cards,
    card,
    button: (numero: number, name: string) => card(numero).getByRole('button', { name }),
    option: (name: string) => app.screen.locator('header').getByRole('button', { name }),
    lineaWorkers: app.screen.locator('header .worker-indicator'),
    sheetButton: (name: string) => page.locator('.actions-modal.modal-in').getByRole('button', { name }),
    count: app.popup.getByRole('textbox', { name: 'Nuevo número' }),
    current: app.popup.getByRole('status'),
    intervals: app.popup.getByRole('listitem'),
    confirm: app.popup.getByRole('button', { name: 'Confirmar' }),
  }
}

export async function pickDay(page: Page, field: Locator, date: Dayjs) {
  await field.click()
  // Months count from 0 and nothing is padded: 5 March 2024 is "2024-2-5".
  const day = `[data-date="${date.year()}-${date.month()}-${date.date()}"]`
  // A dispatched click needs no visible or unobstructed day.
  await page.locator(`.calendar.modal-in ${day}`).first().dispatchEvent('click')
  await expect(field).toHaveValue(date.format('DD/MM/YYYY'))
}

/** On the line whose workers are entered by hand. */
export async function openStatus(scene: Scene, path = PLANNED) {
  // Must precede opening, which already loads this line's orders.
  scene.erp.datos.lineasPorDefecto = [{ usuario: 'demo', idLinea: 55 }]
  await scene.app.open(path)
  const status = statusPage(scene)
  await expect(status.cards.first()).toBeVisible()
  return status
}

/** An order's stretches of work, true for one that still runs, and whether its costs have ended. */
export function costsOf({ datos }: Erp, numero: number) {
  const coste = datos.costes.find(({ Id }) => Id === (numero * 10 + 1) * 1000 + 55)
  return (
    coste && {
      running: coste.tramos.map(({ FechaFinReal }) => FechaFinReal === FECHA_VACIA),
      ended: coste.FechaFinal !== FECHA_VACIA,
    }
  )
}

/** In the order in which they were entered. Order line 0 is the line itself. */
export const countsOf = ({ datos }: Erp, idLineaPedido: number) =>
  datos.dotaciones.filter(fila => fila.idLineaPedido === idLineaPedido).map(fila => fila.trabajadores)
