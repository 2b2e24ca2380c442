/*
 * Checks the supplementary data of an entity, as a table to read and as a form to fill in. Both
 * sit in a popup on a test page that steps through the given ids. The form reports its values as
 * one JSON list in "Eventos", in a fixed order, and the tests compare that list as well as the
 * fields.
 */
import { expect, test } from '../fixtures'
import { pickDay } from '../support/pickDay'
import { searchField } from '../support/searchField'

const PAGE = '/test/EntityData'
const LOAD = '/DatosComplementariosEntidad'

test("the table follows its entity, and never shows another one's data", async ({ page, app, erp }) => {
  // Moves on to the next id in the list; the popup has to be closed first, to reach the button
  // behind it.
  async function reopenWithNext() {
    await app.pressBack()
    await page.getByRole('button', { name: 'Otra' }).click()
    await page.getByRole('button', { name: 'Abrir' }).click()
  }
  await app.open(PAGE, { widget: 'table', ids: [1007, 112, 111] })
  await page.getByRole('button', { name: 'Abrir' }).click()
  await expect(app.popup.getByRole('row').last().getByRole('cell')).toHaveText([
    'ETIQ',
    'Texto de la etiqueta',
    'Sin tratar tras la cos...',
  ])
  await reopenWithNext()
  await expect(app.popup).toContainText('Convencional')

  erp.fail({ path: LOAD, body: { Valor: false, Mensaje: 'Sin permiso.' }, times: 1 })
  await reopenWithNext()
  await expect(app.dialog).toContainText('Sin permiso.')
  await app.answer()
  // A refused load must not pass for an entity without data.
  await expect(app.popup).not.toContainText('No hay datos complementarios.')
  await app.popup.getByRole('button', { name: 'Reintentar' }).click()
  await expect(app.popup.getByRole('cell')).not.toHaveCount(0)
})

test('the form reports each change; a text can be emptied, a choice only replaced', async ({
  page,
  app,
  erp,
}) => {
  const comun = { tipoEntidad: 'LineaPedidoVenta', Codigo: 'X' }
  erp.datos.definicionesComplementarias.push({ ...comun, Id: 9, Nombre: 'Oculto', TipoDatoComplementario: 3 })
  await app.open(PAGE, { widget: 'form', ids: [111] })
  const told = page.getByLabel('Eventos')
  await expect(told).toHaveText('["Producción integrada",12,null,"Naranja de mesa",null]')
  await page.getByRole('button', { name: 'Abrir' }).click()
  await expect(app.popup).not.toContainText('Oculto')

  const choice = searchField(page, 'Certificación *')
  // Waits for the focus to land in the emptied field. What is done next decides: leaving it, or
  // closing the search without a choice, brings the old value back.
  const clearChoice = () => choice.press('Quitar').then(() => expect(choice.input).toBeFocused())
  await clearChoice()
  const text = page.getByLabel('Texto de la etiqueta')
  // Backspace deletes what is before the cursor, so from the start of the text the loop below
  // would never end.
  await text.press('End')
  while (await text.inputValue()) await text.press('Backspace')
  await page.getByLabel('Grados Brix').fill('-10,5')
  await pickDay(page.getByLabel('Consumo preferente'), 15)
  await expect(text).toHaveValue('')
  await expect(choice.input).toHaveValue('Producción integrada')

  await clearChoice()
  await choice.press('Buscar')
  await expect(choice.rows).toHaveCount(3)
  await app.pressBack()
  await expect(choice.input).toHaveValue('Producción integrada')

  await clearChoice()
  await choice.search('conven')
  await expect(told).toContainText('Convencional')
  await clearChoice()
  await choice.pick('Ecológica')
  await expect(choice.input).toHaveValue('Ecológica')
  // The comma of -10,5 becomes a point, and the emptied text is reported as null. The pattern
  // takes eight characters for year and month, as in "2026-03-", and then day 15.
  await expect(told).toHaveText(/^\["Ecológica","-10.5","[-\d]{8}15",null,null\]$/)
})

test('a day that is stored as people write it keeps its month', async ({ page, app, erp }) => {
  const stored = erp.datos.valoresComplementarios.find(({ idEntidad }) => idEntidad === 111)!
  // Day and month could both be months here: read the other way round, 5 March would become 3 May.
  stored.porCodigo.CONSP = '05/03/2026'
  await app.open(PAGE, { widget: 'form', ids: [111] })
  await page.getByRole('button', { name: 'Abrir' }).click()
  await expect(page.getByLabel('Consumo preferente')).toHaveValue('05/03/2026')
})

test('a form that could not load reports an empty list', async ({ page, app, erp }) => {
  erp.fail({ path: LOAD, status: 500 })
  await app.open(PAGE, { widget: 'form', ids: [111] })
  await expect(app.dialog).toContainText('ha respondido con un error')
  // The empty list tells a failed load apart from loaded fields without a value, which are
  // reported as null.
  await expect(page.getByLabel('Eventos')).toHaveText('[]')
})
