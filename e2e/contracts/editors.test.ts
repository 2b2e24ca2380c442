/*
 * Follows farmers, farms, crops and contracts from the editors through the synchronisation to the
 * ERP's data. Changes are kept on the device first, so a typical test edits, opens the
 * synchronisation page, calls ui.synchronise() and only then looks at erp.sent() or erp.datos. In
 * between the ERP is made to refuse, fail, hang or lose a reply, to see what stays waiting and
 * what is sent again. Data in erp.datos is changed before the app opens, so that the first
 * download already brings it. Later tests cover signatures, photos, a plain browser, the local
 * database and a large data set.
 */
import { expect } from '../fixtures'
import { searchField } from '../support/searchField'
import { signOut } from '../support/signInForm'
import { FARMERS, test } from './contractsPage'

test("the ERP's records are corrected and deleted, and what nobody touched goes back as it came", async ({
  app,
  erp,
  ui,
}) => {
  // Triples the time limit, here and in the other long tests.
  test.slow()
  erp.datos.cultivosDeFinca[2]!.protocols = '2'
  await app.open(FARMERS)
  await ui.search('ferr')
  await expect(app.screen).toContainText('Hay 3 resultados para "ferr"')
  await expect(ui.unsent).toBeHidden()

  // Three farmers match, so the button is looked for within the farm's own group.
  await ui.tap('Opciones', ui.field('El Racó'))
  await ui.choose('Eliminar')
  await app.answer('Eliminar')
  await expect(ui.field('El Racó')).toBeHidden()
  // The farm is gone from the screen, but its deletion still waits for the synchronisation.
  await expect(ui.unsent).toBeVisible()

  await ui.search('casella')
  await ui.tap('Opciones')
  await ui.choose('Editar')
  await expect(ui.input('Superficie (Ha)')).toHaveValue('1,234567')
  // Another farm already has this code, so saving must stop at the dialog and leave the editor
  // open for the correction.
  await ui.fill({ Código: 'F002' })
  await ui.tap('Guardar')
  await expect(app.dialog).toContainText('El Código de finca F002 ya existe')
  await app.answer()
  await ui.fill({ Código: 'ALZ-17' })
  // The required choice is removed on purpose: this second attempt must fail for the tenure and no
  // longer for the code.
  await searchField(app.screen, 'Régimen de tenencia *').press('Quitar')
  await ui.tap('Guardar')
  await expect(app.dialog).toContainText('El régimen de tenencia es obligatorio')
  await app.answer()
  await ui.pick('Régimen de tenencia *', 'Aparcería')
  await ui.input('Zona').selectOption('La Safor')
  await ui.tap('Guardar')

  await ui.tap('Lane Late Toda la finca')
  await ui.choose('Editar')
  await expect(ui.input('Fecha de plantación')).toHaveValue('18/03/2014')
  await expect(app.screen).toContainText('Ecológico')
  await ui.fill({ Descripción: 'Media finca' })
  await ui.tap('Guardar')

  await ui.tap('Ficha')
  await ui.tap('Editar Agricultor')
  await ui.fill({ Teléfono: '611' })
  // The farmer's form has several steps: three times «Siguiente» leads to the last one, where
  // «Editar» saves.
  for (const name of ['Siguiente', 'Siguiente', 'Siguiente', 'Editar']) await ui.tap(name)
  await ui.unsent.click()
  await ui.tap('Fincas')
  // The deleted farm is still listed as waiting to be sent, but it can no longer be opened.
  await ui.tap('El Racó Pendiente de enviar')
  await expect(app.dialog).toContainText('no se puede abrir')
  await app.answer()
  await ui.synchronise()

  const body = (path: string) => erp.sent(path).map(request => request.body)
  // Matching against an array also fixes its length, so one request per record is expected,
  // however many edits led to it.
  expect(body('/ProveedorGuardar/')).toMatchObject([
    { Codigo: 'P002', TipoProveedor: '', TelefonoMovil: '611' },
  ])
  // The surface was not touched. The form shows 1,234567 hectares and the ERP gets 10,000 times
  // that, 12,345.67, without a rounding loss on the way.
  expect(body('/FincaGuardar/')).toMatchObject([
    { Id: 49_003, Code: 'ALZ-17', Surface: 12_345.67, OwnershipType: 3, Zone: 3 },
  ])
  expect(body('/FincaBorrar/')).toEqual([{ id: 49_002 }])
  // The form shows 18/03/2014 without a time. Since nobody changed the date, its 09:30 must go
  // back with it.
  expect(body('/CultivoGuardar/')).toMatchObject([
    {
      Code: 'C003',
      Description: 'Media finca',
      PlantationDate: '2014-03-18T09:30:00',
      DataComplementary: [],
    },
  ])
})

test('a refused deletion brings the record back with its reason, and a lost reply is settled', async ({
  app,
  erp,
  ui,
}) => {
  test.slow()
  // Covers the whole way of a deletion: the record's menu, the action and the confirmation. The
  // container tells apart buttons with the same name.
  const remove = async (button: string, within = app.screen) => {
    await ui.tap(button, within)
    await ui.choose('Eliminar')
    await app.answer('Eliminar')
  }
  const synchronise = async () => {
    await ui.unsent.click()
    await ui.synchronise()
  }
  erp.datos.contratosCompra = []
  await app.open(FARMERS)
  await ui.search('barraca')
  const barraca = ui.field('Hort de la Barraca')
  // The farm still has crops, so the ERP will refuse. On the device it disappears at first and
  // comes back after the synchronisation.
  await remove('Opciones')
  await expect(barraca).toBeHidden()
  await synchronise()
  await ui.tap('Fincas')
  await expect(app.screen).toContainText('No se puede borrar una finca con cultivos')
  await ui.tap('Cerrar')
  await expect(barraca).toContainText('No se puede borrar una finca con cultivos')
  // The refused deletion is given up rather than kept for the next attempt.
  await expect(ui.unsent).toBeHidden()

  // With its crops it goes at once, though the reply is lost.
  const count = erp.datos.fincas.length
  // The value is the number of crops left after the step: Navelina goes first and leaves 1, then
  // Clemenules leaves 0.
  for (const left of [1, 0]) {
    await remove(left ? 'Navelina Bancal de arriba' : 'Clemenules Junto a la acequia', barraca)
    await expect(barraca.getByRole('button', { name: /Navelina|Clemenules/ })).toHaveCount(left)
  }
  await remove('Opciones')
  // With afterWork the ERP carries out the deletion and only the reply gets lost. The device must
  // find out that the farm is gone instead of reporting an error for good.
  erp.fail({ path: '/FincaBorrar/', afterWork: true })
  await synchronise()
  await expect(app.screen.getByText('Al día')).toHaveCount(4)
  // One farm fewer shows that the deletion was carried out although its reply never came.
  expect(erp.datos.fincas).toHaveLength(count - 1)
})

test('a first download that fails is told, and made up for as soon as the ERP answers', async ({
  page,
  app,
  erp,
  ui,
}) => {
  test.slow()
  // This failure has no limit of times and lasts until erp.mend(), so the download cannot recover
  // by itself before then.
  erp.fail({ path: '/SincronizarMaestros', status: 503 })
  await app.open(FARMERS)
  await expect(app.dialog).toContainText('No se han podido descargar todos los datos de los contratos')
  await app.answer()
  await expect(app.screen).toContainText('Faltan datos de contratos por descargar')
  await app.open('/settings/syncContracts/')
  await expect(app.screen).toContainText('Faltan por descargar los agricultores')
  await expect(app.screen.getByText('Al día')).toHaveCount(0)
  // The button must stay usable, as it is the way to make up for the download by hand.
  await expect(ui.button('Sincronizar')).toBeEnabled()

  // A list without entries may come as null.
  erp.mend()
  // The real reply is fetched and passed on with its empty lists turned into null, so the download
  // has to cope with both forms.
  await page.route(/\/SincronizarMaestros/, async route => {
    const response = await route.fetch()
    await route.fulfill({ response, body: (await response.text()).replaceAll('[]', 'null') })
  })
  await page.reload()
  await app.open('/settings/syncContracts/')
  await expect(app.screen.getByText('Al día')).toHaveCount(4)
  // Everything is up to date and nothing waits to be sent, so there is nothing left to
  // synchronise.
  await expect(ui.button('Sincronizar')).toBeDisabled()
  await app.open(FARMERS)
  await ui.search('casella')
  await expect(ui.field('La Casella')).toContainText('Lane Late')
})

test('an upload that nobody waits for goes on, and where it hangs the next one does not', async ({
  page,
  app,
  erp,
  ui,
}) => {
  test.slow()
  // Installed before the app opens, so that the wait for the upload can be skipped below.
  await page.clock.install()
  await app.open(FARMERS)
  await ui.search('ferr')
  await ui.tap('Opciones', ui.field('El Racó'))
  await ui.choose('Eliminar')
  await app.answer('Eliminar')
  await ui.search('casella')
  await ui.tap('Ficha')
  await ui.tap('Editar Agricultor')
  await ui.fill({ Teléfono: '611' })
  for (const name of ['Siguiente', 'Siguiente', 'Siguiente', 'Editar']) await ui.tap(name)
  await ui.unsent.click()

  // Each hold catches one request. The deletion is answered by hand in the middle of the test,
  // while the farmer's upload is left hanging until release().
  const answer = erp.hold({ path: '/FincaBorrar/', times: 1 })
  const release = erp.hold({ path: '/ProveedorGuardar/', times: 1 })
  await ui.tap('Sincronizar')
  await expect.poll(() => erp.sent('/FincaBorrar/')).toHaveLength(1)
  // After these ten seconds the button to stop waiting can be tapped.
  await page.clock.fastForward(10_000)
  await page.getByRole('button', { name: 'Dejar de esperar' }).click()
  answer()
  // The farmer is sent after the deletion, and nobody is waiting any more. So the upload went on
  // by itself.
  await expect.poll(() => erp.sent('/ProveedorGuardar/')).toHaveLength(1)
  // A new synchronisation has to finish although the farmer's request still hangs. It may repeat
  // neither that request nor the deletion, hence one of each.
  await ui.synchronise()
  expect([erp.sent('/ProveedorGuardar/'), erp.sent('/FincaBorrar/')].map(({ length }) => length)).toEqual([
    1, 1,
  ])

  // The wait is set up before the release, or the event could pass unnoticed.
  const isOver = page.waitForEvent('requestfinished', request => request.url().endsWith('/ProveedorGuardar/'))
  release()
  await isOver
  await ui.synchronise()
  // While the first request was open it was not repeated. Now that it is over, the farmer goes out
  // a second time.
  expect(erp.sent('/ProveedorGuardar/')).toHaveLength(2)
})

test('a proposal is changed line by line, made firm and e-mailed', async ({ app, erp, ui }) => {
  test.slow()
  const line = (name: string) => app.screen.getByRole('button', { name })
  const [lane, clemenules] = erp.datos.contratosCompra[1]!.lineas
  // The first line gets kilos with a decimal and a harvest date, the second gets no kilos at all,
  // which changes how its price is counted below.
  Object.assign(lane!, { quantity: 22_000.5, dcs: [{ code: 'CORTE', value: '05/03/2024 0:00:00' }] })
  Object.assign(clemenules!, { quantity: 0 })
  await app.open('/contracts/', { fieldId: 3 })
  await expect(app.screen).toContainText(/Finca: ALZ-17 - La Casella.*Propuesta\s*8920 €\s*ACTIVO/)
  await line('Propuesta').click()
  await expect(ui.button('Validar')).toBeVisible() // The list's card names the variety too.

  // The office's own kilos stay, and the price can be changed.
  for (const [name, price, shown] of [
    ['Lane Late', '0,5', '22000.5 KG (0.5€/KG) 11000.25 €'],
    ['Clemenules', '2200', '0 KG (0€/KG) 2200 €'],
  ] as const) {
    await line(name).click()
    await ui.choose('Editar')
    if (name === 'Lane Late') await expect(ui.input('Recolectar desde', app.popup)).toHaveValue('05/03/2024')
    await ui.fill({ Precio: price }, app.popup)
    await ui.tap('Guardar', app.popup)
    await expect(line(name)).toContainText(shown)
  }

  await line('Clemenules').click()
  await ui.choose('Editar')
  await expect(ui.input('Precio', app.popup)).toHaveValue('2200')
  // A quantity of 1,5 is turned down here and the popup stays open, so the next values go into the
  // same form.
  await ui.fill({ Cantidad: '1,5' }, app.popup)
  await ui.tap('Guardar', app.popup)
  await expect(app.dialog).toContainText('Faltan campos obligatorios')
  await app.answer()
  // Now 100 is the amount for 3 units. The e-mail at the end shows the unit price that follows
  // from it, 100 / 3 = 33.33333.
  await ui.fill({ Cantidad: '3', Precio: '100' }, app.popup)
  await ui.tap('Guardar', app.popup)
  await line('Lane Late').click()
  await ui.choose('Eliminar')
  await app.answer('Eliminar')
  await ui.tap('Validar')

  await line('En firme').click()
  await expect(app.screen).toContainText('CONTRATO EN FIRME')
  await expect(ui.button('Guardar')).toHaveCount(0)
  await app.open('/settings/syncContracts/')
  // The contract is firm on the device, but the ERP refuses it once. It then falls back to a
  // proposal, carries the reason and can be saved again.
  erp.fail({ path: '/ContratoCompraTantoAlzadoGuardar/', refusal: 'Precio sin autorizar.', times: 1 })
  await ui.synchronise()
  await ui.tap('Contratos')
  await line('Precio sin autorizar.').click()
  await expect(app.screen).toContainText('CONTRATO EN PROPUESTA')
  await expect(app.screen).toContainText('Precio sin autorizar.')
  await ui.tap('Guardar')
  await ui.synchronise()
  // The deleted line is gone in the ERP as well: the array allows for just the one of 100.
  expect(erp.datos.contratosCompra[1]).toMatchObject({ state: 1, lineas: [{ amount: 100 }] })
  await app.open('/new-contract/', { contractId: 2 })
  await ui.tap('Validar')
  await ui.synchronise()

  await app.open('/contracts/', { fieldId: 3 })
  await line('En firme').click()
  await expect(app.screen).toContainText('CONTRATO EN FIRME')
  const dead = ['Guardar', 'Añadir', 'Firmar'].map(name => ui.button(name))
  // A firm contract offers no way to save, add lines or sign.
  for (const button of dead) await expect(button).toHaveCount(0)
  const send = () => ui.tap('Enviar Contrato de compra')
  // The first attempt is refused, so no e-mail is made and the toast gives the ERP's reason.
  erp.fail({ path: '/EnviarContratoCompraCorrreo', refusal: 'No', times: 1 })
  await send()
  await expect(app.toasts).toContainText('No se ha podido enviar el correo. No')
  // This time the e-mail is made and the reply is lost, so the device cannot know whether it went
  // out.
  erp.fail({ path: '/EnviarContratoCompraCorrreo', afterWork: true, times: 1 })
  await send()
  await expect(app.dialog).toContainText('Compruebe la conexión')
  await app.answer()
  await send()
  await expect(app.dialog).toContainText('Amparo Ferrando Gil · p002@example.com')
  // The next tap therefore asks first, naming the recipient. Saying that it is done settles the
  // doubt without another e-mail, and the tap after that sends a new one.
  await app.answer('Ya está hecho')
  await send()
  await expect(app.toasts).toContainText('Correo enviado correctamente')
  const email = {
    State: 0,
    Provider: 'P002',
    SendEmail: false,
    Lines: [{ Article: 4, Price: 33.33333, Amount: 100 }],
  }
  // Two e-mails out of four taps: the one whose reply was lost and the last one. The refused tap
  // and the one answered with «Ya está hecho» add none.
  expect(erp.datos.correosDeContratos).toMatchObject([email, email])
})

test('an unsent contract goes out without the e-mail once it was saved with its box unticked', async ({
  app,
  erp,
  ui,
}) => {
  test.slow()
  await app.open('/new-contract/', { fieldId: 2 })
  await ui.tap('Añadir')
  await ui.pick('Variedades *', 'Oronules', app.popup)
  await ui.fill({ Cantidad: '14001', 'Precio total (€)': '4000' }, app.popup)
  await ui.tap('Guardar', app.popup)
  await ui.tap('Guardar')
  await app.open('/contracts/', { fieldId: 2 })
  await app.screen.getByRole('button', { name: 'Oronules' }).click()
  // The contract is opened again before it was sent, and saving it with the box unticked decides
  // about the e-mail.
  await expect(app.screen.getByRole('checkbox')).not.toBeChecked()
  await ui.tap('Guardar')
  await app.open('/settings/syncContracts/')
  await ui.synchronise()
  // The contract itself must arrive, or the empty list of e-mails below would prove nothing.
  expect(erp.datos.contratosCompra).toHaveLength(4)
  expect(erp.datos.correosDeContratos).toEqual([])
})

test('a signed contract is not dropped unasked, and one that nobody has touched is left at once', async ({
  app,
  ui,
}) => {
  await app.open('/new-contract/', { fieldId: 2 })
  await ui.expectTitle('Nuevo contrato')
  // Waiting for the button makes sure that the form is ready, so that going back tests an
  // untouched contract and not a half-loaded one.
  await expect(ui.button('Guardar')).toBeEnabled()
  await app.pressBack()
  await expect(app.screen).not.toContainText('Nuevo contrato')

  await app.open('/new-contract/', { fieldId: 2 })
  await ui.drawSignature()
  await ui.tap('Firmar')
  await app.pressBack()
  await expect(app.dialog).toContainText('¿Salir sin guardar?')
  // Cancelling must keep both the screen and the signature already taken.
  await app.answer('Cancelar')
  await expect(app.screen.getByAltText('signature')).toBeVisible()

  await ui.tap('Añadir')
  await ui.pick('Variedades *', 'Oronules', app.popup)
  await ui.fill({ Cantidad: '14001', 'Precio total (€)': '4000' }, app.popup)
  await ui.tap('Guardar', app.popup)
  // The signature is opened for editing but not drawn anew. Saving now would keep the earlier one,
  // so the clerk is told, and cancelling leaves the contract unsaved.
  await ui.tap('Editar')
  await ui.tap('Guardar')
  await expect(app.dialog).toContainText('Se guardará la firma anterior.')
  await app.answer('Cancelar')
  await ui.tap('Volver')
  await app.answer('Salir')
  await expect(app.screen).not.toContainText('Nuevo contrato')
})

test('a device takes five photos, and only a responsible user validates', async ({ app, erp, ui }) => {
  const photos = app.screen.locator('.swiper img')
  // Set before the app opens. Without the responsibility the button to validate is hidden,
  // although the contract can still be given photos.
  erp.datos.configuracionContratos = { esResponsable: false }
  await app.open('/new-contract/', { contractId: 3 })
  await expect(photos).toHaveCount(3)
  await expect(ui.button('Validar')).toBeHidden()

  // The contract starts with three photos. Two more make five, and the third attempt leaves the
  // count at five and opens the dialog.
  for (const count of [4, 5, 5]) {
    await ui.tap('Agregar fotografía')
    await ui.choose('Galería')
    await expect(photos).toHaveCount(count)
  }
  await expect(app.dialog).toContainText('cinco fotografías')
  await app.answer()
  const second = await photos.nth(1).getAttribute('src')
  await photos.first().click()
  await app.answer('Eliminar')
  // The former second photo moves to the front, which shows that the tapped photo was deleted and
  // not another one.
  await expect(photos.first()).toHaveAttribute('src', second!)
})

test.describe('on a phone held across', () => {
  test.use({ viewport: { width: 915, height: 412 } })

  test('the supplier signs without scrolling', async ({ app, ui }) => {
    await app.open('/new-contract/', { fieldId: 2 })
    const sign = (await ui.button('Firmar').boundingBox())!
    const toolbar = (await app.screen.locator('.toolbar').boundingBox())!
    // The lower edge of the button may not reach below the upper edge of the toolbar. Measuring
    // does not scroll, so the position is what the supplier sees at first.
    expect(sign.y + sign.height).toBeLessThanOrEqual(toolbar.y)
  })
})

test.describe('in a plain browser', () => {
  test.use({ device: null })

  test('photos are files, and the short form adds a farmer', async ({ page, app, ui }) => {
    await app.open('/new-contract/', { fieldId: 2 })
    // A real JPEG is needed, because the app has to be able to show it; the screenshot provides
    // one.
    const photo = { name: 'a.jpg', mimeType: 'image/jpeg', buffer: await page.screenshot({ type: 'jpeg' }) }
    // Three files are chosen and two photos are expected: the GIF in the middle is left out, and
    // the JPEG after it is still taken.
    for (const file of [photo, { ...photo, name: 'a.gif', mimeType: 'image/gif' }, photo]) {
      await ui.tap('Agregar fotografía')
      await expect(ui.sheet.getByRole('button')).toHaveText(['Galería'])
      // The wait for the file chooser has to start together with the tap, or its event could be
      // missed.
      const [chooser] = await Promise.all([page.waitForEvent('filechooser'), ui.choose('Galería')])
      await chooser.setFiles(file)
    }
    const photos = app.screen.locator('.swiper img')
    await expect(photos).toHaveCount(2)
    await expect(photos.nth(1)).toHaveAttribute('src', /^data:image\/jpeg/)

    await app.open(FARMERS)
    await app.open('/new-farmer')
    await ui.fill({
      'Nombre y apellidos': 'Pau',
      DNI: '1',
      Teléfono: '6',
      'Nombre *': 'Casa',
      'Nombre vía': 'Sol',
    })
    await ui.tap('Guardar')
    // The street has a name but no type yet, and that is the one field to be complained about.
    await expect(app.screen.getByText('Rellene este campo.')).toHaveCount(1)
    await ui.input('Tipo Vía').selectOption('AV')
    await ui.tap('Guardar')
    await ui.search('pau')
    // The farmer can be found before any synchronisation, still without a code.
    await expect(app.screen).toContainText('6 - Nombre: Pau - Código: - Empresa:')
  })
})

test("the database outlives a sign-out, but not the app's reset", async ({ page, app }) => {
  const databases = () => page.evaluate(async () => (await indexedDB.databases()).map(({ name }) => name))
  await app.open('/')
  await signOut(page)
  expect(await databases()).toContain('Contratos')
  await page.getByRole('button', { name: 'Configuración' }).click()
  await app.popup.getByRole('button', { name: /Restablecer/ }).click()
  // The reset reloads the page. Waiting for that load, set up before the tap, keeps the list of
  // databases from being read too early.
  await Promise.all([page.waitForEvent('load'), app.dialog.getByRole('button').last().click()])
  expect(await databases()).not.toContain('Contratos')
})

test.describe('with 2,000 farmers', () => {
  test.use({ dataSet: 'large' })

  test('the first download tells how far it is, and a wide search shows its first farmers', async ({
    page,
    app,
    ui,
  }) => {
    test.slow()
    // Started before the page opens, as the progress text is on the screen only for a while and a
    // later check could miss it.
    const progress = page.waitForFunction(
      () => /de 14\.016 registros/.test(document.body.textContent),
      undefined,
      { timeout: 60_000 },
    )
    await page.goto('/')
    await Promise.all([app.open(FARMERS), progress])
    await ui.search('parcela')
    await expect(app.screen).toContainText('Hay 2000 resultados')
    await ui.tap('Ver más')
    // The 2000 results are shown in portions: after one tap on «Ver más» there are 60 farmers.
    await expect(ui.button('Ficha')).toHaveCount(60)
  })
})
