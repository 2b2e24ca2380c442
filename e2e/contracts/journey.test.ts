/*
 * Draws up a farmer, a field, a crop and a contract while the ERP cannot be reached, then uploads
 * them through a row of failures and compares the demo ERP's records at the end. The steps build
 * on each other: the field belongs to the farmer, the crop to the field and the contract to both,
 * so none can be moved or run alone. Reloads in between show that the records live on the device
 * and not in the page's memory. After that a loop takes the four uploads one by one, in the order
 * of SAVES.
 */
import { expect } from '../fixtures'
import { pickDay } from '../support/pickDay'
import { searchField } from '../support/searchField'
import { FARMERS, test } from './contractsPage'

// With this prefix the code of a new field is not typed: its input is disabled, and the field ends
// up in the ERP as F005.
test.use({ preset: { contracts: true, params: { PrefijoCodigoFinca: 'F' } } })

/**
 * Save path and the name of its row on the synchronisation page. The order is that of dependence,
 * and failWith() below relies on it to find what comes later.
 */
const SAVES = [
  ['/ProveedorGuardar/', 'Agricultores'],
  ['/FincaGuardar/', 'Fincas'],
  ['/CultivoGuardar/', 'Cultivos'],
  ['/ContratoCompraTantoAlzadoGuardar/', 'Contratos'],
] as const

test('what is drawn up offline survives restarts and every fault, and reaches the ERP once', async ({
  page,
  app,
  erp,
  ui,
}) => {
  test.slow()
  const restart = async (path = FARMERS) => {
    await page.reload()
    await app.open(path)
  }
  await app.open(FARMERS)
  // Cuts off the ERP by address and not the whole network, so that restart() can still load the
  // app itself. The route outlives reloads and holds until unrouteAll().
  await page.route(/\/(api|files)\//, route => route.abort())

  await test.step('a farmer', async () => {
    await ui.tap('Nuevo Agricultor')
    await ui.tap('Siguiente')
    await expect(app.dialog).toContainText('El nombre es obligatorio. El DNI es obligatorio.')
    await app.answer()
    await ui.fill({ 'Nombre y apellidos': 'Nuria Soler', DNI: '20.304.050-K' })
    await ui.tap('Siguiente')
    await expect(app.screen.getByText('Rellene este campo.')).toHaveCount(0)
    await ui.tap('Anterior')
    await expect(app.screen.getByText('Rellene este campo.')).toHaveCount(2) // E-mail and telephone may be missing.
    await ui.tap('Siguiente')
    await ui.fill({ 'Nombre *': 'Casa', 'Nombre vía': 'Sol, 3' })
    await ui.input('Tipo Vía').selectOption('CL')
    const country = searchField(app.screen, 'País')
    await country.press('Quitar')
    // Typed text alone is no choice: going on is refused with a toast that names the field. Enter
    // takes the match, and Francia arrives as PaisDireccion FR.
    await country.input.fill('Franc')
    await ui.tap('Siguiente')
    await expect(app.toasts).toContainText('País')
    await country.input.press('Enter')
    await expect(country.input).toHaveValue('Francia')
    await ui.tap('Siguiente')
    await app.pressBack() // One step, not out of them all.
    await expect(ui.input('Nombre vía')).toHaveValue('Sol, 3')
    await ui.tap('Siguiente')
    // Exento is chosen under VEX, and then the company changes to CLV. The ERP's record must have
    // an empty TipoIva, so the earlier choice may not survive the change of company.
    await ui.input('Empresa').selectOption('VEX')
    await ui.input('Tipo de IVA').selectOption('Exento')
    await ui.input('Empresa').selectOption('CLV')
    await ui.tap('Siguiente')
    await ui.fill({ REGEPA: 'R-7' })
    await ui.tap('Guardar')
    await expect(ui.unsent).toBeVisible()
  })

  await test.step('a field, drawn on the map', async () => {
    await ui.search('nuria')
    await ui.tap('Ficha')
    await ui.tap('Nueva Finca')
    await expect(ui.input('Código')).toBeDisabled()
    await ui.fill({ 'Nombre *': 'La Solana' })
    await ui.input('Riego').selectOption('Secano')
    await ui.tap('Mapa')
    await expect(app.dialog).toContainText('SIGPAC no responde')
    await app.answer()
    await ui.drawOutline()
    await ui.tap('Guardar', app.popup)
    // The outline drawn by hand measures a little over 0,21 ha. Continuar makes that the field's
    // area, which is the limit that the crop runs into in the next step.
    await expect(app.dialog).toContainText(/seleccionada\? 0,21\d+ Ha/)
    await app.answer('Continuar')
    await ui.tap('Guardar')
    await ui.expectTitle('Agricultor')
    await expect(ui.button('La Solana')).toBeVisible()
  })

  await restart()
  await test.step('a crop', async () => {
    await ui.search('solana')
    await ui.tap('Opciones')
    await ui.choose('Cultivo')
    await ui.fill({
      Descripción: 'Plantel',
      Superficie: '1',
      Árboles: '80,5',
    })
    await pickDay(ui.input('Fecha de plantación'), 15)
    await ui.pick('Variedad', 'Oronules')
    await ui.tap('Guardar')
    await expect(app.screen).toContainText('Como máximo 0,21')
    // The surface is typed in hectares and stored in square metres: 0,0003 ha is the 3 expected at
    // the end. The 1 ha tried before is more than the field has.
    await ui.fill({ Superficie: '0,0003' })
    await ui.tap('Guardar')
    await expect(ui.field('La Solana')).toContainText('Oronules Plantel')
  })

  await test.step('a contract with a line, a photo and the signature', async () => {
    await ui.tap('Opciones')
    await ui.choose('Contrato')
    await ui.tap('Añadir')
    await ui.pick('Variedades *', 'Oronules', app.popup)
    // The search for the variety has a popup of its own. The line's form is filled in further once
    // a single popup is left.
    await expect(page.locator('.popup.modal-in')).toHaveCount(1)
    await ui.input('Tipo de contrato', app.popup).selectOption('Por KG')
    // The point in 14.001 separates thousands: 14001 × 0,285 = 3990,285. The screen keeps the
    // three decimals, and the ERP's line has 3990.29.
    await ui.fill({ Cantidad: '14.001', Precio: '0,285' }, app.popup)
    await ui.tap('Guardar', app.popup)
    await expect(app.screen).toContainText('14001 KG (0.285€/KG) 3990.285 €')
    await ui.tap('Agregar fotografía')
    await ui.choose('Cámara')
    await expect(app.screen.getByAltText('Fotografía 1')).toBeVisible()
    await ui.drawSignature()
    await ui.tap('Guardar')
    await expect(app.dialog).toContainText('La firma está sin confirmar')
    await app.answer()
    await ui.tap('Firmar')
    await ui.tap('Guardar')
    await expect(ui.button('Propuesta')).toBeVisible()
  })

  await restart()
  await ui.unsent.click()
  // One more try with the ERP still cut off, which the records have to survive as well. The
  // network is freed after it.
  await ui.synchronise()
  await page.unrouteAll()

  for (const [path, task] of SAVES)
    await test.step(`${path} is refused, fails, and loses its reply`, async () => {
      const row = app.screen.locator('section', {
        has: page.getByRole('button', { name: task, exact: true }),
      })
      // What comes later waits for its own turn.
      const failWith = (fault: object) => {
        // Faults of the round before are cleared first. For the crop the index is 2, so crop and
        // contract answer 503, and then the crop gets its own fault on top, which is the one that
        // its row must show.
        erp.mend()
        for (const [later] of SAVES.slice(SAVES.findIndex(([own]) => own === path)))
          erp.fail({ path: later, status: 503 })
        erp.fail({ path, ...fault })
      }
      for (const [fault, reason] of [
        [{ refusal: 'Ahora no.' }, 'Ahora no.'],
        [{ status: 500, body: { detail: 'Avería.' } }, 'Avería.'],
      ] as const) {
        failWith(fault)
        await ui.synchronise()
        await ui.tap(task)
        await expect(row).toContainText(reason)
        if (task === 'Agricultores') {
          await ui.tap(`Nuria Soler ${reason}`)
          await ui.expectTitle('Editar Agricultor')
          await app.pressBack()
        }
      }

      if (task === 'Contratos') {
        // The ERP stores the contract, but its reply hangs for good. The poll waits for the fourth
        // contract, three being there from the start, and the app is restarted with the upload
        // still open.
        failWith({ afterWork: true, until: new Promise(() => {}) })
        await ui.tap('Sincronizar')
        await expect.poll(() => erp.datos.contratosCompra.length).toBe(4)
        await restart('/settings/syncContracts/')
      } else {
        // The ERP does its work and the reply is lost. The row must still end as up to date within
        // the same synchronisation.
        failWith({ afterWork: true })
        await ui.synchronise()
        await expect(row).toContainText('Al día')
      }
    })

  // While the ERP cannot say whether it has the contract, it is not sent again.
  erp.mend()
  erp.fail({ path: '/SincronizarMaestros', status: 500 })
  await ui.synchronise()
  await expect(ui.button('Sincronizar')).toBeEnabled()
  erp.mend()
  await ui.synchronise()
  await expect(app.screen.getByText('Al día')).toHaveCount(4)
  await expect(app.screen).toContainText(/Última sincronización: (Ahora mismo|hace \d+ segundos)/)

  const { proveedores, fincas, cultivosDeFinca, contratosCompra, correosDeContratos } = erp.datos
  // toMatchObject() also compares the length of arrays, so a record that was stored twice would
  // fail here and in the checks below.
  expect(proveedores.slice(5)).toMatchObject([
    {
      Codigo: 'P006',
      TipoVia: '6',
      PaisDireccion: 'FR',
      Empresa: 'CLV',
      TipoIva: '',
      dcs: [{ value: 'R-7' }],
    },
  ])
  expect(fincas.slice(4)).toMatchObject([{ Codigo: 'F005', Agricultor: 'P006', dcs: [{ value: 'Secano' }] }])
  const [drawn] = fincas[4]!.GeoJson!.features!
  // A GeoJSON ring repeats its first point as its last: five positions are an outline with four
  // corners.
  expect(drawn!.geometry.coordinates).toMatchObject([{ length: 5 }])
  expect(drawn!.properties).toEqual({ dn_surface: fincas[4]!.SuperficieCultivable })
  expect(cultivosDeFinca.slice(4)).toMatchObject([
    { field: 'F005', variety: 'ORO', surface: 3, dcs: [{ code: 'ARBOLES', value: '80.5' }] },
  ])
  expect(contratosCompra.slice(3)).toMatchObject([
    {
      field: 'F005',
      proveedor: 'P006',
      signed: true,
      images: { length: 1 },
      lineas: [{ price: 0.285, amount: 3990.29 }],
    },
  ])
  expect(correosDeContratos).toHaveLength(1)
})
