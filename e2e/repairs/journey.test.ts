/*
 * Follows repairs from the first trip to the signed and mailed delivery note, as a technician goes
 * through them. The first test is one long path whose steps depend on each other: travel, work,
 * pause, valuing, finishing, signing. The others start from the finished part 5605 and look at
 * signing when the connection, the report, an address or the mail fails. Checks on the screen come
 * before those on the erp object, because they wait until an action has gone through. Signature
 * and mail are separate requests, so one can succeed without the other.
 */
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { button } from '../support/buttons'
import { leaveHanging } from '../support/leaveHanging'
import { searchField } from '../support/searchField'
import {
  ANDREU,
  card,
  chooseOption,
  consumedBy,
  draw,
  LIST,
  markPosition,
  parteOf,
  sign,
  stockOf,
  workingOn,
} from './repairs'

/**
 * Runs inside the page and returns the paths of the open pages from bottom to top, which shows
 * where going back would lead.
 */
const openPaths = (page: Page) => page.evaluate(() => window.mainStack!.pages.value.map(({ path }) => path))

test('a technician travels, works, books articles, finishes, and has the delivery note signed and mailed', async ({
  page,
  app,
  erp,
}) => {
  // Triples the time limit, since this single test covers the whole path.
  test.slow()
  await app.open(LIST)
  const parte = card(app, 5601)

  await test.step('travel', async () => {
    await button(parte, 'Iniciar trayecto').click()
    await button(parte, 'Pausar trayecto').click()
    await (await markPosition(app, 'Descanso')).click()
    await button(parte, 'Reanudar trayecto').click()
    await expect(button(parte, 'Iniciar el parte')).toBeVisible()
    // While one part is being travelled to, the start of another must not be offered. The line
    // before waits for the cards to be up to date.
    await expect(button(card(app, 5603), 'Iniciar el parte')).toBeHidden()
    await chooseOption(app, parte, 'Cambiar trayecto')
    await expect(app.toasts).toContainText('El trayecto se ha cambiado correctamente')

    // Query values are compared as text, hence 'false' and the latitude in quotes.
    expect(erp.sent('/FetchWorkParts')[0]!.query).toMatchObject({ finalizados: 'false', latitud: '39.1604' })
    // The whole body is compared. Resuming a trip sends no work position, although the pause
    // before it asked for one.
    expect(erp.sent('/RegisterResumeAction')[0]!.body).toEqual({
      ParteProduccion: {
        Id: 56_001,
        ParteProduccionReal: { Trabajadores: [{ Trabajador: { Id: ANDREU }, PuestoTrabajo: null }] },
      },
    })
  })

  await test.step('work', async () => {
    await button(parte, 'Iniciar el parte').click()
    await (await markPosition(app)).click()
    await expect(app.screen.getByRole('region', { name: 'Artículos Previstos' })).toContainText('ROD-6204')
    expect(workingOn(erp, 5601)).toEqual([ANDREU])
    // The positions were needed twice by now, for the pause of the trip and for the start, but
    // were fetched once.
    expect(erp.sent('/FetchWorkPositions')).toHaveLength(1)

    await button(app.screen, 'Almacenes').click()
    await searchField(app.popup, 'Búsqueda de artículos').search('ROD')
    await button(app.popup, 'Añadir selección').click()
    await expect(app.screen.getByRole('region', { name: 'Artículos Consumidos' })).toContainText(
      'Furgoneta 1',
    )
    expect(stockOf(erp, 'ROD-6204')).toEqual([40, 5])

    // Valuing is refused while somebody is still at work on the part, so the intervention is
    // closed by a pause before the next step tries again.
    await button(app.screen, 'Valorar').click()
    await expect(app.toasts).toContainText('aún tiene intervenciones abiertas')
    await button(app.screen, 'Pausar').click()
    await (await markPosition(app)).click()
    await expect(button(app.screen, 'Reanudar')).toBeVisible()
  })

  await test.step('finish', async () => {
    await button(app.screen, 'Valorar').click()
    await app.answer('Continuar')
    await app.answer('Sin desp.')
    await expect(app.screen.locator('canvas')).toBeVisible()
    // The article keeps its warehouse, while the MO-HORA line that valuing added has none and
    // therefore shows undefined.
    expect(consumedBy(erp, 5601)).toEqual([
      ['F1', 'ROD-6204', 1],
      [undefined, 'MO-HORA', 0.25],
    ])

    await button(app.screen, 'Finalizar y crear albarán').click()
    await app.answer('No valorados')
    await app.answer('Continuar')
    await expect(app.screen.getByRole('heading')).toHaveText('Firmar el albarán')
    // The page for finishing is no longer in the stack. Going back from the signature leads to the
    // list, not to a part that is finished already.
    expect(await openPaths(page)).toEqual(['/', LIST, `${LIST}/sign`])
  })

  await test.step('sign and mail', async () => {
    await button(app.screen, 'Firmar').click()
    await searchField(app.popup, 'Búsqueda de emails').search('taller')
    // The comma at the end must not produce an empty address: the two typed here and the one
    // picked by search make three.
    await app.popup.getByLabel('Correos electrónicos alternativos').fill('a@x.example, b@x.example,')
    await sign(page, app, 'Firmar el albarán')

    await expect(card(app, 5602)).toBeVisible()
    await expect(parte).toBeHidden()
    // valorado: false comes from the answer "No valorados" in the step before, and the addresses
    // went out in a single mail.
    expect(parteOf(erp, 5601).albaran).toMatchObject({
      valorado: false,
      firma: expect.stringMatching(/^\/9j\//),
      envios: [{ correos: ['a@x.example', 'b@x.example', 'taller@cliente1.example'], modificados: true }],
    })
  })
})

test('a finished part is signed later; an unsent or refused signature stays, and a missing report is told', async ({
  page,
  app,
  erp,
}) => {
  await app.open(LIST)
  await app.screen.getByRole('tab', { name: 'Finalizados' }).click()
  const parte = card(app, 5605)
  await expect(parte).not.toContainText('FL-1202')

  // The refusal is used up by the first signature that reaches the ERP. The attempt made offline
  // does not get there, so it strikes the one after the connection is back.
  erp.fail({ path: '/SignPart', refusal: 'Ahora no.', times: 1 })
  await chooseOption(app, parte, 'Firmar parte')
  await expect(app.screen.locator('canvas')).toBeVisible({ timeout: 30_000 })
  await button(app.screen, 'Firmar').click()
  await page.context().setOffline(true)
  await sign(page, app, 'Firmar el parte de reparación')
  await expect(app.dialog).toContainText('La firma no se ha enviado')
  await app.answer()
  // Both ways out of the page have to ask first, as the signature has not been sent. Cancelling
  // keeps the page and the drawing.
  for (const leave of [app.pressBack, () => button(app.screen, 'Firmar más tarde').click()]) {
    await leave()
    await expect(app.dialog).toContainText('¿Salir sin enviar la firma?')
    await app.answer('Cancelar')
  }
  await page.context().setOffline(false)
  await button(app.screen, 'Firmar').click()
  // Confirmed without drawing again: the signature from the offline attempt is still there.
  await button(app.popup, 'Confirmar firma').click()
  await expect(app.toasts).toContainText('Ahora no.')
  await button(app.screen, 'Firmar').click()
  // Editing erases the signature, so confirming right after it has nothing to send.
  await button(app.popup, 'Editar').click()
  await button(app.popup, 'Confirmar firma').click()
  await expect(app.toasts, 'the erased one is not sent').toContainText('Falta la firma')
  await draw(page, app.popup.locator('canvas'), 200)
  await button(app.popup, 'Confirmar firma').click()
  await button(parte, 'Más opciones').click()
  await expect(page.getByRole('button', { name: 'Firmar parte · Firmado' })).toBeVisible()
  const [first, second] = erp.sent('/SignPart').map(({ body }) => body)
  // The first body is the refused signature, the second the one drawn anew. If they were equal,
  // the old drawing would have been sent again.
  expect(second).not.toEqual(first)

  // Two refusals: the first meets the button "Albarán", the second the opening of the signing
  // page. The request made by "Reintentar" is the third and succeeds.
  erp.fail({ path: '/GetRepairsDeliveryNoteReport', refusal: 'Secreto.', times: 2 })
  await page.getByRole('button', { name: 'Albarán', exact: true }).click()
  await expect(app.toasts).toContainText('No se ha podido obtener el informe del albarán')
  await chooseOption(app, parte, 'Firmar albarán')
  await expect(button(app.screen, 'Firmar')).toBeDisabled()
  await button(app.screen, 'Reintentar').click()
  await expect(button(app.screen, 'Firmar')).toBeEnabled()
})

test('a wrong address is refused before the customer signs, and nobody has to wait for the mail', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  await app.open(LIST)
  await app.screen.getByRole('tab', { name: 'Finalizados' }).click()
  await chooseOption(app, card(app, 5605), 'Firmar albarán')
  await button(app.screen, 'Firmar').click()
  const addresses = app.popup.getByLabel('Correos electrónicos alternativos')
  await addresses.fill('a@x.example, b.x.example')
  await sign(page, app, 'Firmar el albarán')
  await expect(app.popup).toContainText('b.x.example no es una dirección de correo')
  // The address is checked before anything is sent, so the customer's signature is not stored with
  // a mail that cannot go out.
  expect(erp.sent('/SignDeliveryNote')).toEqual([])
  await app.pressBack()
  await expect(app.toasts).toContainText('La firma no se ha enviado')

  await button(app.screen, 'Firmar').click()
  await addresses.fill('a@x.example')
  // The signature hangs without a reply while the technician leaves the page. The mail must still
  // follow once the reply comes.
  const release = await leaveHanging({ page, app, erp }, { path: '/SignDeliveryNote' }, () =>
    button(app.popup, 'Confirmar firma').click(),
  )
  await expect(app.toasts).toContainText('Sigue en curso: R/5605 · Firmar el albarán')
  await app.pressBack()
  release()
  await expect(app.toasts).toContainText('Registrado: R/5605 · Correo: a@x.example')
  // One mail was sent, although the page from which it was ordered had been left.
  expect(parteOf(erp, 5605).albaran!.envios).toHaveLength(1)
})

test('a delivery note that comes without its number is not signed, and that is told', async ({
  page,
  app,
  erp,
}) => {
  // The reply has the form of a success, so the page lets the customer draw. The refusal comes at
  // the confirmation, and no signature may reach the ERP.
  erp.fail({ path: '/GetRepairsDeliveryNoteReport', body: { Valor: true, Mensaje: '' } })
  await app.open(LIST)
  await app.screen.getByRole('tab', { name: 'Finalizados' }).click()
  await chooseOption(app, card(app, 5605), 'Firmar albarán')
  await button(app.screen, 'Firmar').click()
  await draw(page, app.popup.locator('canvas'), 20)
  await app.popup.getByLabel('NIF del firmante').fill('1234') // Leaving it brings a hint: the popup grows.
  // The click is aimed near the upper edge of the button, because the hint that appears on leaving
  // the field shifts the popup's content.
  await button(app.popup, 'Confirmar firma').click({ position: { x: 40, y: 4 } })
  await expect(app.toasts).toContainText('No se ha podido firmar el albarán')
  expect(erp.sent('/SignDeliveryNote')).toEqual([])
})

test('a delivery note whose mail fails is signed, and the mail is named', async ({ page, app, erp }) => {
  await app.open(LIST)
  await app.screen.getByRole('tab', { name: 'Finalizados' }).click()
  await chooseOption(app, card(app, 5605), 'Firmar albarán')
  await button(app.screen, 'Firmar').click()
  await app.popup.getByLabel('Correos electrónicos alternativos').fill('a@x.example')
  // Only the mail is refused; the signature sent before it goes through.
  erp.fail({ path: '/SendDeliveryNoteEmail', refusal: 'Buzón lleno', times: 1 })
  await sign(page, app, 'Firmar el albarán')
  // The s flag lets the dots run across line breaks, so the message, the name of the mail and the
  // ERP's reason may stand on separate lines.
  await expect(app.dialog).toContainText(
    /No se han podido enviar.*R\/5605 · Correo: a@x.example.*Buzón lleno/s,
  )
  await app.answer()
  await expect(card(app, 5605)).toBeVisible()
  // A signature that is not empty, together with no mails at all, shows that the failed mail has
  // not undone the signing.
  expect(parteOf(erp, 5605).albaran).toMatchObject({ firma: expect.stringMatching(/./), envios: [] })
})
