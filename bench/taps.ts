/*
 * Describes frequent tasks for the round trips measure, which opens the menu entry, calls prepare
 * and waits for quiet. Only then does it slow the ERP's replies and call the function that prepare
 * returned, so the steps inside prepare cost no measured time. The time ends when the outcome
 * shows, and an outcome already visible before the tap makes the measure throw.
 */
import type { Locator, Page } from '@playwright/test'
import { searchField } from '../e2e/support/searchField'
import { scanInParts } from '../e2e/support/scan'

export interface Tap {
  menuEntry: string
  /** On the page that this opens. Gives the last tap or reading. */
  prepare: (page: Page) => Promise<() => Promise<unknown>>
  /** What shows once it is done. */
  outcome: (screen: Locator) => Locator
  /** The user's default production line. */
  idLinea?: number
}

const screenOf = (page: Page) => page.locator('.page-current')
const button = (page: Page, name: string) => screenOf(page).getByRole('button', { name, exact: true }).first()
const pedidos = (screen: Locator) => screen.locator('.pedidos-list').getByRole('article')

/** The floor's most frequent ones. On weak Wi-Fi each reply that they wait for counts. */
export const taps: Record<string, Tap> = {
  'finishing a pallet': {
    menuEntry: 'Paletizado por pedidos',
    async prepare(page) {
      // Counted from 0, this is the second point.
      await screenOf(page).getByRole('region', { name: 'Puntos' }).locator('strong').nth(1).click()
      const finish = pedidos(screenOf(page)).getByRole('button', { name: 'Finalizar palé' })
      await finish.waitFor()
      // Returned and not called: the tap belongs to the timed part.
      return () => finish.click()
    },
    // Waits for the second such button, so a single order that could be started beforehand does
    // not pass for the outcome.
    outcome: screen => pedidos(screen).getByRole('button', { name: 'Iniciar' }).nth(1),
  },

  'starting a pallet': {
    menuEntry: 'Paletizado por pedidos',
    // Needs nothing beyond the opened page, so it returns the tap at once.
    prepare: async page => () =>
      pedidos(screenOf(page)).getByRole('button', { name: 'Iniciar' }).first().click(),
    outcome: screen => pedidos(screen).filter({ hasText: 'En curso' }),
  },

  'reading a pallet onto a load': {
    menuEntry: 'Expediciones',
    async prepare(page) {
      await screenOf(page).getByRole('button', { name: 'Cargas en curso' }).click()
      await screenOf(page).locator('.expedition-row', { hasText: 'OC/121' }).first().click()
      await screenOf(page).getByRole('heading', { name: 'OC / 121' }).waitFor()
      await screenOf(page).locator('.direcciones header > button').click()
      await button(page, 'Leer código').click()
      // The code needs a field to land in, so the popup must be open before the reading.
      await page.locator('.popup.modal-in').getByRole('textbox').waitFor()
      return () => scanInParts(page, '00384123450000046004\r')
    },
    // The count of the load after this one reading.
    outcome: screen => screen.getByText('1 de 2'),
  },

  'dumping a pallet': {
    menuEntry: 'Volcado',
    idLinea: 41,
    async prepare(page) {
      await button(page, 'Volcar').click()
      // The button's going shows that the page has moved on and the pallet can be read.
      await button(page, 'Volcar').waitFor({ state: 'detached' })
      await scanInParts(page, '41501\r')
      // This button follows from the reading, so waiting for it keeps the reading's own replies
      // out of the time.
      await button(page, 'Volcar todo el palé').waitFor()
      return () => button(page, 'Volcar todo el palé').click()
    },
    // The card must name the pallet and, somewhere after it, 36; the pallet's number alone is not
    // enough.
    outcome: screen => screen.locator('.dump-card').filter({ hasText: /41501.*36/ }),
  },

  'one clocking': {
    menuEntry: 'Consulta marcajes',
    // Worker and line are looked up beforehand, which leaves only the confirmation to be timed.
    async prepare(page) {
      await searchField(page, 'Trabajador').search('54008')
      await button(page, 'Nuevo').click()
      await searchField(page, 'Línea del marcaje').search('L154')
      return () => screenOf(page).getByRole('button', { name: 'Confirmar' }).click()
    },
    outcome: screen => screen.getByRole('list', { name: 'Marcajes' }).getByText('Montaje de cajas'),
  },

  'selling a batch': {
    menuEntry: 'Gestión de subasta',
    async prepare(page) {
      await screenOf(page).getByRole('button', { name: 'Bernal' }).click()
      await screenOf(page).getByRole('tab', { name: 'Partidas' }).click()
      // A first batch in the list shows that the tab has its data before the code is read.
      await screenOf(page).getByRole('listitem').first().waitFor()
      return () => scanInParts(page, '1002000050031\r')
    },
    // Looks for the batch by its text, since other items are in the list before the reading.
    outcome: screen => screen.getByRole('listitem').filter({ hasText: 'P/5003' }),
  },
}
