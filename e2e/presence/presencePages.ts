/*
 * Lets presence tests read clockings straight from the ERP data and drive the screens that make
 * them. The page helpers take a scene and return locators and actions; a locator is looked up at
 * each use, so it can be built before its screen is open. The two fill helpers go through a form
 * and hand back the confirming button untapped, which leaves the final tap to the test.
 */
import { marcajesEnVigor } from '@tillora/demo-erp/packing/personal'
import { expect, type Erp, type Scene } from '../fixtures'
import { searchField } from '../support/searchField'

/** Where each of these workers is now: "EMB 54", or nothing. */
export const placesOf = ({ datos }: Erp, ...ids: number[]) =>
  ids.map(id => {
    // Only clockings in force count, and the first one found for the worker decides. The answers
    // keep the order of the ids, and a worker without a clocking still takes up a place.
    const marcaje = marcajesEnVigor(datos).find(({ idTrabajador }) => idTrabajador === id)
    return marcaje
      ? `${datos.actividades.find(({ Id }) => Id === marcaje.idActividad)?.Codigo} ${marcaje.idLinea}`
      : ''
  })

/**
 * Takes the worker's clockings whether or not they are still in force, unlike placesOf.
 */
export const clockingsOf = ({ datos }: Erp, id: number) =>
  datos.marcajes.filter(({ idTrabajador }) => idTrabajador === id)

export function linePage({ page, app }: Scene) {
  const rows = app.screen.getByRole('list', { name: 'Trabajadores' }).getByRole('listitem')
  /** Some say what they are for. */
  const button = (name: string) => page.getByRole('button', { name: new RegExp(`^${name}( · .*)?$`) })
  const tickOnly = async (...names: string[]) => {
    // Ticking all before unticking all clears any earlier selection: uncheck does nothing to a box
    // that is already off, even if single rows are ticked.
    await page.getByRole('checkbox', { name: 'Seleccionar Todos' }).check()
    await page.getByRole('checkbox', { name: 'Seleccionar Todos' }).uncheck()
    for (const name of names) await rows.getByRole('checkbox', { name }).check()
  }
  return {
    rows,
    row: (name: string) => rows.filter({ hasText: name }),
    button,
    tickOnly,
    selectedCount: page.getByRole('status', { name: 'Seleccionados' }),
    async open() {
      await app.open('/production/productionLines/productiveActivityLine')
      await searchField(page, 'Línea de producción').search('L54')
      await expect(rows.first()).toBeVisible()
    },
  }
}

/** Up to the last tap of a change to the line that has one activity. */
export async function fillLineChange(scene: Scene) {
  const { page } = scene
  await linePage(scene).button('CAMBIAR LÍNEA').click()
  await searchField(page, 'Línea de destino').search('L154')
  // The activity fills itself in once the line is chosen, so this waits until the form is
  // complete.
  await expect(searchField(page, 'Actividad de destino').input).toHaveValue(/^MON/)
  return linePage(scene).button('CAMBIAR TRABAJADORES')
}

export function massPage({ page, app }: Scene) {
  const field = page.getByRole('textbox', { name: 'Buscar trabajador' })
  const mass = {
    rows: app.screen.getByRole('listitem'),
    generate: page.getByRole('button', { name: 'Generar Marcaje' }),
    open: () => app.open('/presence/workerRecords/newMassiveRecords'),
    async read(text: string) {
      await field.fill(text)
      await field.press('Enter')
    },
    async chooseActivity(codigo: string) {
      await searchField(page, 'Selecciona la actividad de producción').search(codigo)
      await expect(searchField(page, 'Selecciona la línea de producción').input).toHaveValue(/^L/)
    },
    async openWith(workers: string[], actividad: string) {
      await mass.open()
      for (const codigo of workers) await mass.read(codigo)
      // Expects one list item for each code, and waits for them before the activity is chosen.
      await expect(mass.rows).toHaveCount(workers.length)
      await mass.chooseActivity(actividad)
    },
  }
  return mass
}

/** Up to the last tap of a clocking on the line that has one activity. */
export async function fillRecord({ page, app }: Scene, codigo: string) {
  await app.open('/presence/workerRecords/workerRecords')
  await searchField(page, 'Trabajador').search(codigo)
  // Exact, because a name given as text otherwise matches part of a longer one.
  await page.getByRole('button', { name: 'Nuevo', exact: true }).click()
  await searchField(page, 'Línea del marcaje').search('L154')
  await expect(searchField(page, 'Actividad del marcaje').input).toHaveValue(/^MON/)
  return app.screen.getByRole('button', { name: 'Confirmar' })
}
