import { expect, test } from '../fixtures'
import { searchField } from '../support/searchField'
import { cargaOf, expectAlert, expeditionPages, palesOf } from './expeditionPages'

test('the header takes a plate typed over the stored one, and added lines go in once', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  await at.openOrden(122, 'Cargas pendientes')
  await expect(app.screen).toContainText('Pendiente en otro centro')

  await at.option('Editar orden')
  const plate = searchField(app.screen, 'Matrícula').input
  await expect(plate).toHaveValue('9157JTR')
  await plate.fill('1111AAA')
  erp.fail({ path: '/Guardar', status: 400, body: { Mensaje: 'El muelle está ocupado.' }, times: 1 })
  await at.button('Guardar').click()
  await expectAlert(app, 'El muelle está ocupado.')
  await at.button('Guardar').click()
  await expect(at.title).toHaveText('OC / 122')
  expect(cargaOf(erp, 122).Matricula).toBe('1111AAA')

  await at.option('Añadir línea')
  await searchField(app.screen, 'Línea de pedido').search('A/4603')
  erp.fail({ path: '/Guardar', afterWork: true, times: 1 })
  erp.fail({ path: '/Detalle', status: 502, times: 1 })
  await at.button('Añadir líneas').click()
  await expectAlert(app, 'Compruebe la conexión')
  await at.button('Añadir líneas').click()
  await expect(app.screen).toContainText('Halles du Midi')
  await expect(at.title).toHaveText('OC / 122')
  expect(palesOf(erp, 122)).toEqual([['46006:1'], [], []])
})

test('a refused reopening is told, and a transport document needs its own addresses', async ({
  page,
  app,
  erp,
}) => {
  const at = expeditionPages({ page, app })
  await at.openOrden(118, 'Cargas terminadas')
  await at.option('Cambiar estado')
  await at.choose('Confirmar')
  await expect(app.toasts).toContainText('La aduana')
  await expect(at.title).toHaveText('OC / 118')

  await at.openOrden(120, 'Cargas terminadas')
  await at.button('Albaranes').click()
  await app.screen.getByText('ALBARÁN AV / 8802').click()
  await expect(searchField(app.screen, 'Dirección del remitente *').input).toHaveValue(/Carcaixent/)
  await expect(searchField(app.screen, 'Lugar de entrega *').input).toHaveValue('')
  await at.button('Finalizar e imprimir').click()
  await expectAlert(app, 'el lugar de entrega')
  expect(erp.sent('/ImprimirDocumentoExpedicionCMR')).toEqual([])
})

test('a signature that was wiped is not sent, and a stored one keeps its id', async ({ page, app, erp }) => {
  const at = expeditionPages({ page, app })
  const stored = { Id: 7, Nombre: '#ReceptorMercancia', Archivo: 'AAAA' }
  cargaOf(erp, 121).firmas = [stored]
  await at.openOrden(121)
  await at.option('Firmar')
  await expect(app.popup.getByAltText('signature')).toHaveCount(1)

  const pad = page.getByRole('group', { name: 'Cargado por' })
  for (const name of ['Firmar', 'Editar', 'Borrar']) await pad.getByRole('button', { name }).click()
  await at.inPopup('Aceptar').click()
  await expect(app.popup).toBeHidden()
  expect(erp.sent('/GuardarFirmasExpedicion').map(({ body }) => body)).toEqual([[stored]])
})
