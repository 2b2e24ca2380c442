/*
 * Plays out conflicts between what was changed on this device and what the ERP has come to hold
 * meanwhile, for contracts, fields and crops. The tests edit in the app, then alter or delete the
 * record straight in erp.datos, synchronise, and follow what the synchronisation page tells.
 * change() raises the shared version counter along with the record, and loseConnection() leaves a
 * new record in the ERP without the app having heard of it. Four times "Al día" means that the
 * four rows are settled.
 */
import { expect, type Erp } from '../fixtures'
import { pickDay } from '../support/pickDay'
import { searchField } from '../support/searchField'
import { FARMERS, test } from './contractsPage'

const SYNC = '/settings/syncContracts/'

/** As another tablet's upload does. */
const change = <Stored extends { version: number }>(erp: Erp, record: Stored, changes: Partial<Stored>) =>
  Object.assign(record, changes, { version: ++erp.datos.sincronizacionContratos.version })

/** Once the ERP has taken this. */
async function loseConnection(erp: Erp, ui: { synchronise(): Promise<void> }, path: string) {
  // The save is carried out but answered with 503. The masters fail too, so the app cannot learn
  // from them that its record has arrived, and the next synchronisation starts in doubt.
  erp.fail({ path, afterWork: true, status: 503 })
  erp.fail({ path: '/SincronizarMaestros', status: 503 })
  await ui.synchronise()
  erp.mend()
}

test('an old copy of a contract does not go over what another tablet has stored since', async ({
  app,
  erp,
  ui,
}) => {
  test.slow()
  // stored is the ERP's own object, which change() alters in place, so the checks below read its
  // present state. The third contract merely lends its three photos.
  const [, stored, { images }] = erp.datos.contratosCompra as [
    never,
    (typeof erp.datos.contratosCompra)[0],
    { images: string[] },
  ]
  await app.open('/new-contract/', { contractId: 2 })
  await ui.tap('Guardar') // Nothing has been changed.
  await app.open(SYNC)
  await expect(app.screen.getByText('Al día')).toHaveCount(4)

  await app.open('/new-contract/', { contractId: 2 })
  const [navelina, clemenules] = stored.lineas
  // Only what differs is told later: the amount of the Clemenules, the signature and the photos.
  // The Navelina line stays the same and is not mentioned.
  change(erp, stored, { lineas: [navelina!, { ...clemenules!, amount: 2500 }], images, signed: true })
  await ui.tap('Validar')
  await app.open(SYNC)
  await ui.synchronise()
  // Still state 1: the validation made on the old copy has not gone out. Once the ERP's version is
  // taken over, the second Validar brings the state to 0 and keeps signature, photos and the 2500.
  expect(stored).toMatchObject({ state: 1, signed: true, images: { length: 3 } })
  await ui.tap('Contratos')
  const told = 'En el ERP ha cambiado: Clemenules 5000 kg, 2500 € · firmado · 3 fotografías.'
  await app.screen.getByRole('button', { name: told }).click()
  await ui.choose('Quedarse con lo del ERP')
  await expect(app.screen.getByText('Al día')).toHaveCount(4)

  await app.open('/new-contract/', { contractId: 2 })
  await expect(app.screen).toContainText('CONTRATO FIRMADO')
  await ui.tap('Validar')
  await app.open(SYNC)
  await ui.synchronise()
  expect(stored).toMatchObject({ state: 0, signed: true, images: { length: 3 } })
  expect(stored.lineas.map(({ amount }) => amount)).toContain(2500)
})

test('a field and a crop: what is here goes out once the user says so, and a lost reply asks nothing', async ({
  app,
  erp,
  ui,
}) => {
  test.slow()
  const casella = erp.datos.fincas[2]!
  const edit = async (values: Record<string, string>) => {
    await ui.tap('Opciones')
    await ui.choose('Editar')
    await ui.fill(values)
    await ui.tap('Guardar')
  }
  await app.open(FARMERS)
  await ui.search('casella')
  await edit({ 'Nombre *': 'La Casella Alta' })
  await ui.tap('Lane Late Toda la finca')
  await ui.choose('Eliminar')
  await app.answer('Eliminar')
  // The name was changed here and the area there, and the crop was deleted here and renamed there.
  // Even where the two sides touch different values, nothing is sent unasked.
  change(erp, casella, { SuperficieCultivable: 20_000 })
  change(erp, erp.datos.cultivosDeFinca[2]!, { name: 'Media finca' })
  await ui.unsent.click()
  await ui.synchronise()
  expect(casella).toMatchObject({ Nombre: 'La Casella', SuperficieCultivable: 20_000 })
  await ui.tap('Cultivos')
  await expect(app.screen).toContainText('En el ERP ha cambiado: Media finca. Lo de aquí no se ha enviado.')
  await ui.tap('Fincas')
  await app.screen.getByRole('button', { name: 'En el ERP ha cambiado: La Casella · 2 Ha' }).click()
  await ui.choose('Enviar lo de aquí')
  // Sending what is here writes the whole field: the area goes back from 20 000 to 12 345.67 along
  // with the new name. The reply is lost once, and the app must recognise its own version, or the
  // next edit would be held up as a conflict.
  erp.fail({ path: '/FincaGuardar/', afterWork: true, times: 1 })
  await ui.synchronise()
  expect(casella).toMatchObject({ Nombre: 'La Casella Alta', SuperficieCultivable: 12_345.67 })

  await ui.tap('Cerrar')
  await edit({ 'Nombre *': 'La Casella Baja' })
  await ui.unsent.click()
  await ui.synchronise()
  await expect(app.screen.getByText('Al día')).toHaveCount(4)
  expect(casella.Nombre).toBe('La Casella Baja')
})

test('a change of what the ERP has deleted is told before it goes', async ({ app, erp, ui }) => {
  test.slow()
  const told = 'Ya no está en el ERP. Lo de aquí no se ha enviado.'
  await app.open('/new-contract/', { contractId: 2 })
  await ui.tap('Validar')
  erp.datos.contratosCompra.splice(1, 1)
  await app.open(SYNC)
  await ui.synchronise()
  await ui.tap('Contratos')
  await app.screen.getByRole('button', { name: told }).click()
  await expect(app.screen).toContainText('CONTRATO EN PROPUESTA')
  await app.pressBack()
  // The deletion has been told, so this round settles the row. The contract is not saved again in
  // either round.
  await ui.synchronise()
  await expect(app.screen.getByText('Al día')).toHaveCount(4)
  expect(erp.sent('/ContratoCompraTantoAlzadoGuardar/')).toEqual([])
})

test('a new field whose farmer the ERP has deleted can go to another one', async ({ app, erp, ui }) => {
  test.slow()
  await app.open('/new-field/', { farmerId: 5 })
  await ui.fill({ Código: 'N1', 'Nombre *': 'La Solana', 'Superficie (Ha)': '2' })
  await ui.input('Riego').selectOption('Secano')
  await ui.tap('Guardar')
  // Farmer 5 is the last in the list and P004 to the ERP, which now refuses the field. Tapping the
  // refusal opens the form again, where the farmer can be replaced.
  erp.datos.proveedores.pop()
  await app.open(SYNC)
  await ui.synchronise()
  await ui.tap('Fincas')
  await ui.tap('La Solana No existe el proveedor P004.')
  await searchField(app.screen, 'Agricultor *').replace('Vicente Ferrer Peris')
  await ui.tap('Guardar')
  await ui.synchronise()
  expect(erp.datos.fincas.at(-1)).toMatchObject({ Codigo: 'N1', Agricultor: 'P001' })
})

test('a new contract whose reply was lost, and which the office has corrected, is not booked twice', async ({
  app,
  erp,
  ui,
}) => {
  test.slow()
  // Each answer with the amounts that the ERP has gained by the end of its round. The total is
  // 4000 here and 4200 in the office's correction: keeping leaves 4200, sending puts 4000 over it,
  // and the third answer books a second contract.
  const answers = [
    ['Quedarse con lo del ERP', [4200]],
    ['Enviar lo de aquí', [4000]],
    ['Son dos: enviar también', [4200, 4000]],
  ] as const
  for (const [answer, booked] of answers) {
    await app.open('/new-contract/', { fieldId: 2 })
    await ui.tap('Añadir')
    await ui.pick('Variedades *', 'Oronules', app.popup)
    await ui.fill({ Cantidad: '14001', 'Precio total (€)': '4000' }, app.popup)
    await ui.tap('Guardar', app.popup)
    await ui.tap('Guardar')
    await app.open(SYNC)
    // Counted before the upload whose reply is lost, so that slice(before) includes the contract
    // stored by it.
    const before = erp.datos.contratosCompra.length
    await loseConnection(erp, ui, '/ContratoCompraTantoAlzadoGuardar/')
    const stored = erp.datos.contratosCompra.at(-1)!
    change(erp, stored, { lineas: [{ ...stored.lineas[0]!, amount: 4200 }] })

    await ui.synchronise()
    await ui.tap('Contratos')
    await app.screen
      .getByRole('button', { name: 'En el ERP ha cambiado: Oronules 14001 kg, 4200 €.' })
      .click()
    await ui.choose(answer)
    // Keeping the ERP's version leaves nothing to send, so that round must be settled without
    // another synchronisation.
    if (answer !== 'Quedarse con lo del ERP') await ui.synchronise()
    await expect(app.screen.getByText('Al día')).toHaveCount(4)
    expect(erp.datos.contratosCompra.slice(before).map(({ lineas }) => lineas[0]!.amount)).toEqual(booked)
  }
})

test('nor is a new field, or its crop', async ({ app, erp, ui }) => {
  test.slow()
  // With the prefix no code is typed for the field. The crop is drawn up before the field has been
  // uploaded, and must still end up on F005.
  app.preset({ params: { PrefijoCodigoFinca: 'F' } })
  const { fincas, cultivosDeFinca } = erp.datos
  const settle = async (task: string, told: string) => {
    await ui.synchronise()
    await ui.tap(task)
    await app.screen.getByRole('button', { name: `${told}. Lo de aquí no se ha enviado.` }).click()
    await ui.choose('Quedarse con lo del ERP')
  }
  await app.open('/new-field/', { farmerId: 1 })
  await ui.fill({ 'Nombre *': 'La Solana', 'Superficie (Ha)': '2' })
  await ui.input('Riego').selectOption('Secano')
  await ui.tap('Guardar')
  await app.open(FARMERS)
  await ui.search('solana')
  await ui.tap('Opciones')
  await ui.choose('Cultivo')
  await ui.fill({ Descripción: 'Bancal', Superficie: '1' })
  await pickDay(ui.input('Fecha de plantación'), 15)
  await ui.pick('Variedad', 'Oronules')
  await ui.tap('Guardar')
  await ui.unsent.click()

  // The field is settled before the crop has its turn. The ERP's figures win both times: 21 000 m²
  // over the 2 ha typed here, then 9000 m² over 1 ha, with one new record of each kind.
  await loseConnection(erp, ui, '/FincaGuardar/')
  change(erp, fincas.at(-1)!, { SuperficieCultivable: 21_000 })
  await settle('Fincas', '2,1 Ha')
  await loseConnection(erp, ui, '/CultivoGuardar/')
  change(erp, cultivosDeFinca.at(-1)!, { surface: 9000 })
  await settle('Cultivos', '0,9 Ha')
  await expect(app.screen.getByText('Al día')).toHaveCount(4)
  expect(fincas.slice(4)).toMatchObject([{ SuperficieCultivable: 21_000 }])
  expect(cultivosDeFinca.slice(4)).toMatchObject([{ field: 'F005', surface: 9000 }])
})
