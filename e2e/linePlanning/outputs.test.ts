/*
 * Checks the outputs screen by itself: ticking, assigning to a point, switching production,
 * editing packaging and reading attachments. The tests start from the same opened screen and
 * compare what it shows with the output's record in the demo ERP. Data a screen should load at the
 * start are prepared before opening it; changes made later have to arrive by a refresh or a new
 * request. Where time matters, the page's clock is installed before the page loads.
 */
import { expect, test } from '../fixtures'
import { searchField } from '../support/searchField'
import { openOutputs } from './linePlanningPages'

test('outputs are followed, related and switched', async ({ page, app, erp }) => {
  await page.clock.install()
  const { salida, record, button } = await openOutputs({ page, app, erp })
  const tick = (n: number) => salida(n).getByRole('checkbox').click()
  const all = app.screen.getByRole('checkbox', { name: 'Marcar todo' })
  await expect(salida(3).locator('.reason')).toContainText('85 de 80')

  await button('Paletizador norte').click()
  await expect(app.screen.locator('.entry', { hasText: 'Abierto' })).toHaveText([/LV-4303/, /LV-4302/])
  await expect(app.screen.locator('.badge.is-now')).toHaveText(['Salida 1', 'Salida 2'])
  await button('Archivos').first().click()
  // Changed while the popup with the files is open, to see that the regular refresh goes on behind
  // it.
  erp.datos.envasesContados[0]!.envases = 40
  await page.clock.fastForward(30_000)
  await expect(salida(2)).toContainText('40 de 56')
  await app.popup.getByRole('button', { name: 'Cerrar' }).click()

  await tick(4)
  await button('Activar').click()
  await expect(app.toasts).toContainText('No hay salidas seleccionadas')
  await all.click()
  await tick(1)
  // With output 1 unticked and others ticked, the box completes the selection instead of clearing
  // it, so 1 is ticked again.
  await all.click()
  await expect(salida(1).getByRole('checkbox')).toBeChecked()

  // The ERP takes the first and the last, and refuses the one between.
  await tick(1)
  await button('Paletizador de apoyo').click()
  await button('Asignar').click()
  await expect(app.toasts).toContainText('Movimiento no realizado. Salida 3 está en producción')
  await expect(salida(4)).toContainText('Paletizador de apoyo')
  // Output 1 was unticked and keeps 431. Output 3 is refused and stays at 432, but that does not
  // stop 4, which comes after it, from reaching 433.
  expect([1, 2, 3, 4].map(n => record(n).idPunto)).toEqual([431, 433, 432, 433])
  await expect(all).not.toBeChecked()

  await button('Paletizador de apoyo').click()
  await button('Planificar un pedido en el punto').click()
  await expect(app.popup).toContainText('Paletizador de apoyo')
  await app.popup.getByRole('button', { name: 'Confirmar' }).click()
  await expect(app.toasts).toContainText('No se ha elegido ningún pedido')

  // Output 3 could not be moved while in production, so it is switched off before it is
  // unassigned.
  await salida(3).getByRole('button', { name: 'Imprimir' }).click()
  await expect(salida(3).getByRole('button', { name: 'Imprimir', pressed: false })).toBeVisible()
  await tick(3)
  await button('Desasignar').click()
  await expect(salida(3)).toContainText('Sin asignar')
})

test('what the ERP refuses because there is none is told as none', async ({ page, app, erp }) => {
  const { button } = await openOutputs({ page, app, erp })
  // No limit of times: the refusal also meets the requests made later, when the point is opened.
  for (const path of [
    '/PlanificacionesEnPuntoPaletizadoXLinea',
    '/ObtenerLotesVolcadosParaXPuntoPaletizado',
    '/ObtenerSalidasProduccionXLineaProduccion',
    '/ObtenerCantidadesProducidasPlanificacionesXPuntosPaletizado',
  ])
    erp.fail({ path, refusal: 'No hay datos.' })
  await button('Actualizar').click()
  await button('Paletizador norte').click()
  for (const none of ['Sin planificaciones', 'ningún lote', 'no tiene salidas'])
    await expect(app.screen).toContainText(none)
  // An empty list is a normal state here, so the refusal must not come up as an error.
  await expect(app.dialog).toBeHidden()
})

test('whoever reads an attachment comes back to the open point and the ticks', async ({ page, app, erp }) => {
  const { PedidoVenta } = erp.datos.lineasPedido.find(({ Id }) => Id === 43011)!
  const pdf = erp.datos.adjuntos.find(({ Texto }) => Texto === 'Ficha de confección')!
  erp.datos.adjuntos.push({ ...pdf, idEntidad: PedidoVenta.Id })
  const { salida, button } = await openOutputs({ page, app, erp })
  await salida(4).getByRole('checkbox').click()
  await button('Paletizador norte').click()
  await button('Archivos').first().click()
  await app.popup.getByText('Ficha de confección').click()
  await expect(button('Ampliar')).toBeVisible()
  await expect(app.popup).toBeHidden()
  await app.pressBack()
  // Enabled only if both have survived the way to the attachment and back: the open point and the
  // tick.
  await expect(button('Asignar')).toBeEnabled()
  await expect(salida(4).getByRole('checkbox')).toBeChecked()

  erp.datos.adjuntos.at(-1)!.Texto = 'Ficha corregida' // By the office, meanwhile.
  await button('Archivos').first().click()
  await expect(app.popup).toContainText('Ficha corregida')
})

test('the list stays where it was scrolled to when one far down is switched', async ({ page, app, erp }) => {
  // Each one copies the last output and gets an Id of 43000 plus its number, which keeps `record`
  // working: output 24 is 43024. They make the list longer than the screen.
  for (let n = 5; n <= 24; n++)
    erp.datos.salidas.push({
      ...erp.datos.salidas.at(-1)!,
      Id: 43000 + n,
      DescripcionCorta: `Salida ${n}`,
      idPunto: 433,
    })
  const { salida } = await openOutputs({ page, app, erp })
  const status = (pressed: boolean) => salida(24).getByRole('button', { name: 'Imprimir', pressed })
  await status(false).click()
  // The button must still be in view after the switch; a list rebuilt from its top would have
  // moved it out.
  await expect(status(true)).toBeInViewport()
})

test('one more tap after an output was switched does not switch it back', async ({ page, app, erp }) => {
  await page.clock.install()
  const { salida, record, button } = await openOutputs({ page, app, erp })
  const status = (pressed: boolean) => salida(1).getByRole('button', { name: 'Imprimir', pressed })
  // The clock can only be paused at a time still to come, hence the minute ahead. From then on
  // page time stands still, and real delays between the taps do not count.
  await page.clock.pauseAt(Date.now() + 60_000) // However late the next tap comes on a busy machine.
  await status(true).click()
  await expect(status(false)).toBeVisible()
  // For the page, the second tap comes half a second after the first.
  await page.clock.runFor(500)
  // Forced, so that Playwright does not wait for the button to become ready but taps at once, as a
  // finger would.
  await status(false).click({ force: true })
  // The next output does not have to wait.
  await salida(3).getByRole('button', { name: 'Imprimir' }).click()
  // Time has to run again before the refresh, so that whatever waits for a timer can finish.
  await page.clock.resume()
  await button('Actualizar').click()
  await expect(salida(1)).toContainText('31 de 56')
  // Output 1 was switched once, not back, and output 3 was switched although it was tapped within
  // the same pause.
  expect([1, 3].map(n => record(n).enProduccion)).toEqual([false, false])
})

test("no output takes another's packaging", async ({ page, app, erp }) => {
  erp.datos.salidas.find(({ Id }) => Id === 43004)!.idPunto = 433
  const { salida, record, button } = await openOutputs({ page, app, erp })
  const edit = (n: number) => salida(n).getByRole('button', { name: 'Editar' }).click()
  const marca = searchField(app.popup, 'Marca')
  // Waiting for the popup to close keeps the next edit from filling in the form of the output
  // before.
  async function save() {
    await app.popup.getByRole('button', { name: 'Confirmar' }).click()
    await expect(app.popup).toBeHidden()
  }

  await edit(1)
  await marca.replace('Sol de Ribera')
  // The brand is stored but the reply is lost. The form stays open after the message, and saving
  // again must succeed.
  erp.fail({ path: '/ModificarDatosEnvasadoEnElementoDeProduccion', afterWork: true, times: 1 })
  await app.popup.getByRole('button', { name: 'Confirmar' }).click()
  await app.answer()
  await save()
  // Saved without a change straight after output 1, so any brand left over in the form would end
  // up here.
  await edit(2)
  await save()
  await edit(1)
  await expect(marca.input).toHaveValue(/Sol de Ribera/)
  await save()

  // Another tablet changes the brand while the container is changed here.
  await button('Paletizador norte').click()
  await salida(4).getByRole('checkbox').click()
  await edit(1)
  const otra = erp.datos.marcas.find(({ Nombre }) => Nombre !== 'Sol de Ribera')!
  // The open form still holds the former brand. Saving the container must not write that one over
  // the new one.
  record(1).envasado!.Marca = otra
  await searchField(app.popup, 'Envase').replace('Caja cartón 10 kg')
  await save()
  expect(record(1).envasado!.Marca).toMatchObject({ Id: otra.Id })
  await expect(salida(1)).toContainText('Caja cartón 10 kg')
  await expect(salida(1)).toContainText('31 de 56')
  await expect(salida(4).getByRole('checkbox')).toBeChecked()
  await expect(button('Asignar')).toBeEnabled() // To the point that is still open.

  const ordered = (id: number) => erp.datos.lineasPedido.find(({ Id }) => Id === id)!.envasado.Articulo
  expect(record(1).envasado).toMatchObject({ Articulo: ordered(43011) })
  // Output 2 has the article of its own order and still no brand, although it was saved right
  // after Sol de Ribera was chosen for output 1.
  expect(record(2).envasado).toMatchObject({ Articulo: ordered(43021), Marca: null, EnvasesPorPale: 96 })
  await edit(4)
  await expect(app.toasts).toContainText('aún no tiene pedido ni envasado')
})

test('lists that fail to load say so, and are loaded again', async ({ page, app, erp }) => {
  const { salida, button } = await openOutputs({ page, app, erp })
  const retry = button('Reintentar')
  erp.fail({ path: '/ObtenerLotesVolcadosParaXPuntoPaletizado', status: 500, times: 1 })
  await button('Paletizador norte').click()
  // A failed request must not read like an empty list: nobody knows yet whether there are lots.
  await expect(app.screen).not.toContainText('no se ha volcado ningún lote')
  await retry.click()
  await expect(app.screen).toContainText('LV-4302')

  erp.fail({ path: '/ObtenerSalidasProduccionXLineaProduccion', status: 500, times: 1 })
  await button('Actualizar').click()
  await app.answer()
  await expect(app.screen).toContainText('No se han podido cargar las salidas')
  await retry.click()
  await expect(salida(1)).toContainText('31 de 56')

  // It has closed the point, but leaves its lots.
  await expect(app.screen).toContainText('LV-4302')
  await button('Paletizador norte').click()
  await expect(app.screen).toContainText('LV-4302')
  // The press before opened the point again, so this one closes it, and only now do its lots go.
  await button('Paletizador norte').click()
  await expect(app.screen).not.toContainText('LV-4302')
})
