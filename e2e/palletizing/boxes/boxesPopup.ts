/*
 * Gives tests of the "Cajas del palé" popup their codes, request paths, settings and locators.
 * openBoxes goes through openAt and tapBoxes until the popup has loaded, scanAll then feeds it
 * codes in order, and recorded reads the ERP's side for comparison.
 */
import type { Page } from '@playwright/test'
import { cajasDelPale, registroAbierto } from '@tillora/demo-erp/packing/buscar'
import { expect, type App, type Erp } from '../../fixtures'
import { homePage, openAt } from '../home/homePage'

export const ASSOCIATE = '/AssociateAElementsManufacturedWithAPallet'
export const SAVE_LABEL = '/AssociateArticleManufacturedWithActivityRegistry'
export const SAVE_ALL = '/AssociateArticlesManufacturedWithActivitysRegistry'

export const CONTINUOUS = {
  settings: {
    'Paletizado.LecturaCajas.LecturaContinuaCodigosBarrasManual': true,
    'Paletizado.LecturaRegistroActividad.LecturaContinuaCodigosBarras': true,
  },
}

/**
 * The number is added, not appended: box(12) is 4201000012.
 */
export const box = (n: number) => `${4201000000 + n}`
/**
 * Nothing is padded: label(7, 2) is 8000200007, and a two-digit worker makes the label one
 * character longer.
 */
export const label = (worker: number, activity = 1) => `8000${activity}0000${worker}`

export const boxesPopup = (page: Page) => page.getByRole('dialog', { name: 'Cajas del palé' })
export const boxRows = (page: Page) => boxesPopup(page).getByRole('listitem')

/** The ERP's boxes on the pallet in progress of a point, or on another, each as its code followed by its labels. */
export const recorded = ({ datos }: Erp, idPunto: number, idPale = registroAbierto(datos, idPunto).idPale) =>
  cajasDelPale(datos, idPale).map(({ Id, CodigoBarras }) => [
    CodigoBarras,
    ...datos.actividadesCaja.filter(({ idCaja }) => idCaja === Id).map(({ etiqueta }) => etiqueta),
  ])

export async function scanAll(app: App, ...codes: string[]) {
  // Each scan is awaited before the next, so the codes arrive in the order given.
  for (const code of codes) await app.scan(code)
}

export async function tapBoxes(app: App) {
  const home = homePage({ app })
  await home.settled()
  await home.select(0)
  await home.tool('Cajas').click()
}

export async function openBoxes(page: Page, app: App, erp: Erp, idPunto: number) {
  await openAt({ app, erp }, idPunto)
  await tapBoxes(app)
  // The popup is ready once its count is visible and "En espera" has gone; callers can rely on
  // both.
  await expect(boxesPopup(page).getByText('cajas leídas')).toBeVisible()
  await expect(boxesPopup(page).getByText('En espera')).toBeHidden()
}
