/*
 * Runs the contract synchronisation against a demo ERP and checks what both sides hold afterwards.
 * The app's requests go through a fake client to the network function, which a test replaces to
 * lose, refuse or spoil some of them, and from there to the ERP. Tests change erp.datos directly
 * for what happens in the ERP meanwhile, and use the services or the database for the work on the
 * device. Before each test both sides are set back and a sign-in downloads the demo data, so keys
 * and counts in the expectations start from that state.
 */
import 'fake-indexeddb/auto'
// eslint-disable-next-line tillora/imports -- What goes wrong on the way shows only in what the ERP then has.
import { createDemoErp } from '@tillora/demo-erp/server'
import { Dexie } from 'dexie'
import { beforeEach, describe, expect, test, vi } from 'vitest'
// eslint-disable-next-line tillora/imports -- Its text is all that tells some states apart.
import { stateTextOf } from '@/components/contracts/sync/useSyncTasks'
import { deleteDatabaseAndClearLocalStorage } from '@/js/common/shell/deleteDatabaseAndClearLocalStorage'
import { Database } from '@/js/repositories/contracts/Database'
import { countsAsFirm } from '@/js/repositories/contracts/rows'
import { ApiContracts } from '@/js/services/contracts/ApiContracts'
import { Contracts } from '@/js/services/contracts/Contracts'
import { Crops } from '@/js/services/contracts/Crops'
import { Farmers } from '@/js/services/contracts/Farmers'
import { Fields } from '@/js/services/contracts/Fields'
import { canValidate } from '@/js/services/contracts/initialConfig'
import { MasterData } from '@/js/services/contracts/MasterData'
import { SyncData } from '@/js/services/contracts/SyncData'
import { fakeErp } from '@/js/services/fakeErp'

// What the pretended browser's holds is lost when it is stored. The database's library looks for it as it loads.
await vi.hoisted(async () => vi.stubGlobal('Blob', (await import('node:buffer')).Blob))

/**
 * Its datos are plain lists that can be changed and counted at any time. A change reaches the
 * device only with a download, and for a changed record the tests also raise its version.
 */
const erp = createDemoErp()
const client = fakeErp()
/** Stands between the app and the ERP. Throwing is a lost connection. */
let network: (send: () => Promise<unknown>, path: string) => Promise<unknown>

const signIn = () => ApiContracts.contractsSincronizacion()
const sync = () => SyncData.ForceSync(false)
/**
 * Lists the bodies of requests that were lost as well, so it shows what the app has tried to send,
 * not what the ERP has taken over.
 */
const sent = (end: string) => client.requests.filter(({ path }) => path.endsWith(end)).map(({ body }) => body)
const lost = () => Promise.reject(new Error('Network Error'))
const fieldOf = async (code: string) => (await Fields.getByCode(code))!
/**
 * Keeps one message for each kind of record; of several rows of a kind the last one counts. A row
 * that waits without a message still leaves its key with undefined, which toEqual ignores but
 * Object.keys shows.
 */
const messages = async () =>
  Object.fromEntries(
    (await SyncData.GetTasksSync()).flatMap(({ key, items }) => items.map(row => [key, row.sync_error_msg])),
  )

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue() // The library tells of every deletion.
  erp.reset('demo')
  // The session has to carry the same token as the authorization header below, which is fixed and
  // does not depend on what the app has stored.
  erp.datos.sesiones = [{ token: 'token', usuario: 'demo' }]
  network = send => send()
  // A request is already in client.requests when network is called, so a length of 1 there means
  // the first request since the list was emptied. The tests use this to pick the request that goes
  // wrong.
  client.answer = ({ method, path, body }) =>
    network(async () => {
      const init = { method, headers: { authorization: 'token' }, body: JSON.stringify(body) }
      return (await erp.app.request(path, init)).json()
    }, path)
  // The device is wiped before the sign-in, so rows get the same keys in every test. The requests
  // are emptied after it, so that counting starts with the test's own.
  await deleteDatabaseAndClearLocalStorage()
  await signIn()
  client.requests = []
})

/**
 * A line that the ERP does not have yet: the id -1 goes out as Id 0. The amount is quantity times
 * price, 1000 × 0.35 = 350.
 */
const LINE = {
  id: -1,
  variety: 1,
  varietyName: 'Navelina',
  quantity: 1000,
  price: 0.35,
  priceType: 1,
  amount: 350,
}

/**
 * Writes to the table directly, past the checks of the Contracts service. Status 1 means that the
 * row waits to be saved, and state 1 that the contract is not firm yet. The pictures are data
 * URLs, of which the upload sends only the part after the comma.
 */
const addContract = (field: number) =>
  Database.contracts.add({
    field,
    startDate: '2030-01-01',
    endDate: '2030-02-01',
    state: 1,
    lines: [{ ...LINE, dcs: { CORTE: '2030-01-10' } }],
    images: ['data:image/png;base64,iVBORw=='],
    signature: 'data:image/jpeg;base64,/9j/',
    sendEmail: true,
    sync_status: 1,
  })

/** A farmer with a field, a crop and a contract, none of which the ERP has. */
async function workInTheField({ code = 'N1', identifier = '20304050K' } = {}) {
  // The key that each add returns links the next row to it, so the order is farmer, field, then
  // crop and contract. These are keys of the device; the ERP's codes must replace them on upload.
  // With an empty field code the ERP numbers the field itself.
  const farmer = await Database.farmers.add({ code: '', name: 'Nuria', identifier, sync_status: 1 })
  const parcel = { name: 'Nueva', surface: 5000, ownershipType: 1, Zone: 0, geoJSON: {} }
  const field = await Database.fields.add({ ...parcel, code, farmer, sync_status: 1 })
  const planting = {
    name: 'Plantel',
    surface: 900,
    variety: 'NAV',
    plantationDate: '2020-05-01',
    protocols: [2],
  }
  const crop = await Database.crops.add({ ...planting, field, sync_status: 1 })
  return { farmer, field, crop, contract: await addContract(field) }
}

/** Each of them once in the ERP and once on the device, linked on both sides. */
async function expectAllArrived({ farmer }: { farmer: number }) {
  // Looks for the records by name, since the ERP may have given the codes. An array in
  // toMatchObject must also agree in length, so a record that was saved twice fails here just like
  // one that did not arrive.
  const { proveedores, fincas, cultivosDeFinca, contratosCompra, correosDeContratos } = erp.datos
  const codes = proveedores.filter(({ Nombre }) => Nombre === 'Nuria').map(({ Codigo }) => Codigo)
  const theirs = fincas.filter(({ Nombre }) => Nombre === 'Nueva')
  expect(codes).toHaveLength(1)
  expect(theirs).toMatchObject([{ Agricultor: codes[0] }])
  expect(cultivosDeFinca.filter(({ name }) => name === 'Plantel')).toMatchObject([
    { field: theirs[0]!.Codigo },
  ])
  expect(contratosCompra.slice(3)).toMatchObject([
    { field: theirs[0]!.Codigo, proveedor: codes[0], signed: true },
  ])
  // One mail for one contract, also when its save had to be repeated.
  expect(correosDeContratos).toHaveLength(1)

  expect(await SyncData.GetStatusSync()).toBe(false)
  const tables = [Database.farmers, Database.fields, Database.crops, Database.contracts]
  // The demo data has 5 farmers, 4 fields, 4 crops and 3 contracts on the device, and one of each
  // has been added.
  expect(await Promise.all(tables.map(table => table.count()))).toEqual([6, 5, 5, 4])
  expect(await Farmers.getFarmersFullInfo([farmer])).toMatchObject([
    {
      code: codes[0],
      fields: [{ code: theirs[0]!.Codigo, crops: [{ protocols: [2] }], contracts: [{ state: 1 }] }],
    },
  ])
}

describe('the download', () => {
  test('brings the lists and the records, in the form of the device', async () => {
    expect(await MasterData.getDCByEntity(1037)).toMatchObject([{ code: 'RIEGO', values: { length: 3 } }])
    // The third and fourth rows are the same supplier entered for two companies. Each has a row of
    // its own, and both show the field F004.
    const [, , first, second] = await Farmers.getFarmersFullInfo()
    expect(
      [first, second].map(farmer => [farmer!.CompanyProvider?.business, farmer!.fields[0]?.code]),
    ).toEqual([
      ['CLV', 'F004'],
      ['VEX', 'F004'],
    ])
    expect(await Farmers.getFarmersFullInfo([second!.id])).toEqual([second])

    // The list comes without pictures, and only reading a single contract brings them. The key is
    // passed as text here, which getById has to accept too.
    const listed = second!.fields[0]!.contracts[0]!
    expect(listed.images).toBeUndefined()
    expect(await Contracts.getById(`${listed.id}`)).toMatchObject({
      startDate: expect.stringMatching(/^[\d-]{10}$/),
      images: { length: 3 },
      lines: [{ id: erp.datos.contratosCompra[2]!.lineas[0]!.id_external }],
    })
    expect(await Crops.getById(1)).toMatchObject({ id_external: 'C001', protocols: [1, 3], field: 1 })
    expect(await Fields.getById(1)).toMatchObject({ dcs: { RIEGO: 'Goteo' } })
  })

  test('tells what the device holds, and takes over changes and removals under the same keys', async () => {
    await workInTheField()
    // The version has to be above that of the last download, or the record would not count as
    // changed.
    Object.assign(erp.datos.fincas[0]!, { Codigo: 'F900', version: 99 })
    Object.assign(erp.datos.proveedores[3]!, { Nombre: 'Tarongers', version: 99 })
    erp.datos.fincas.splice(1, 1)
    erp.datos.maestrosContratos.Zones.pop()
    erp.datos.sincronizacionContratos.borraClavesVacias = true
    await signIn()

    const ids = erp.datos.contratosCompra.map(({ id_external }) => id_external)
    // The second request of the sign-in tells the ERP what the device holds, so that it can name
    // what is gone. P003 is there twice because of its two rows. The new farmer and the new crop
    // have no code yet and leave an empty entry at the end, the new contract appears as 0, and the
    // unsent field N1 is not listed at all.
    expect(sent('/SincronizarMaestros')[1]).toEqual({
      MaxVersion: '4',
      Versions: {
        6: 'P001,P002,P003,P003,P004,',
        7: 'F001,F002,ALZ-17,F004',
        8: 'C001,C002,C003,C004,',
        9: `${ids},0`,
      },
    })
    // The first field keeps key 1 although its code has changed from F001 to F900, so crops and
    // contracts that point to it stay linked. Key 2 belonged to the field that was taken out of
    // the ERP.
    expect((await Fields.getAll()).map(({ id, code }) => `${id} ${code}`)).toEqual([
      '1 F900',
      '3 ALZ-17',
      '4 F004',
      '5 N1',
    ])
    expect((await Farmers.getAll()).map(({ name }) => name.slice(0, 4))).toEqual([
      'Vice',
      'Ampa',
      'Agrí',
      'Taro',
      'Salv',
      'Nuri',
    ])
    expect(await MasterData.getAllZones()).toHaveLength(2)
    expect(Object.keys(await messages())).toEqual(['contracts', 'crops', 'fields', 'farmers'])
  })

  test('changes nothing that waits for upload, and keeps what an unsent contract or field needs', async () => {
    // Four kinds of waiting work: an edited field, a deleted crop, a new contract on field 4 and a
    // new field of farmer 5. Then the ERP loses its last field and all but the first two
    // suppliers.
    await Fields.updateById(1, { name: 'Mío', sync_status: 1 })
    await Crops.deleteById(3)
    await addContract(4)
    const parcel = { name: 'Nueva', surface: 5000, ownershipType: 1, Zone: 0 }
    await Database.fields.add({ ...parcel, code: 'N1', farmer: 5, sync_status: 1 })
    const before = await SyncData.GetTasksSync()
    erp.datos.fincas.pop()
    erp.datos.proveedores = erp.datos.proveedores.slice(0, 2)
    await signIn()

    expect(await SyncData.GetTasksSync()).toEqual(before)
    // P003 and P004 are no longer in the ERP. They stay because the field of the new contract and
    // the new field still need an owner; of the two rows of P003 one is enough.
    expect((await Farmers.getAll()).map(({ code }) => code)).toEqual(['P001', 'P002', 'P003', 'P004'])
  })

  test('tells of a change to a farmer whom the ERP has deleted, before he goes', async () => {
    await Farmers.updateById(5, { phone: '6', sync_status: 1 })
    erp.datos.proveedores.pop()
    // The first synchronisation keeps the row and gives the reason, and the next one removes it.
    // Without that delay the unsent phone number would vanish without a word.
    await sync()
    expect(await messages()).toEqual({ farmers: 'Ya no está en el ERP. Lo de aquí no se ha enviado.' })
    await sync()
    expect([await messages(), await Database.farmers.count()]).toEqual([{}, 4])
  })

  test.each([
    ['nothing arrives', lost],
    ['only uploads arrive', (send, path) => (path.endsWith('Maestros') ? lost() : send())],
  ] as [string, typeof network][])(
    'brings all again after the browser has dropped the database, also when at first %s',
    async (_, fault) => {
      // This removes the database but not localStorage, where the last versions are noted. Going
      // by these, the app would ask for nothing but newer changes and the lists would stay empty.
      await Database.delete()
      await Database.open()
      const work = await workInTheField()
      network = fault
      await sync()
      network = send => send()
      await sync()
      await expectAllArrived(work)
      expect(await MasterData.getAllZones()).toHaveLength(3)
    },
  )

  test('leaves out a record that it cannot read, and does not keep the version', async () => {
    erp.datos.sincronizacionContratos.version = 50
    Object.assign(erp.datos.cultivosDeFinca[0]!, { protocols: 7, version: 50 })
    Object.assign(erp.datos.cultivosDeFinca[1]!, { name: 'Otro', version: 50 })
    await signIn()
    expect((await Crops.getById(2))?.name).toBe('Otro')
    // The version of the records stays at 4 although the ERP is at 50, so the next download brings
    // the unreadable crop again. The other crop has been taken over all the same.
    expect([localStorage.maxVersion, localStorage.maxVersionEntities]).toEqual(['50', '4'])
  })

  test("gives the right to validate only on the ERP's yes, and never lets it write the app's keys", async () => {
    expect(canValidate()).toBe(true)
    erp.datos.configuracionContratos = {
      esResponsable: false,
      otro: 7,
      localSettings: 'x',
      gis: 'x',
      maxVersion: 9,
      tipoProveedor: null,
    }
    // Only the configuration gets through, so whatever changes in localStorage comes from it.
    network = (send, path) => (path.includes('Inicial') ? send() : lost())
    await signIn()
    expect(canValidate()).toBe(false)
    const keys = ['otro', 'localSettings', 'gis', 'maxVersion', 'tipoProveedor']
    // A key that the app does not use itself is stored as text, 7 as '7'. For localSettings, gis
    // and maxVersion the ERP's value is not taken over, and null stores nothing.
    expect(keys.map(key => localStorage[key] ?? null)).toEqual(['7', null, null, '4', null])

    // A right left over on the device must not outlive a sign-in that got no answer about it.
    localStorage.esResponsable = 'true'
    network = lost
    await signIn()
    expect(canValidate()).toBe(false)
  })
})

describe('the upload', () => {
  test('sends parents first, as the ERP wants them, and once for two calls', async () => {
    const work = await workInTheField()
    // Two calls at the same time have to share one run. If each had its own, both would find the
    // same rows waiting and send them twice.
    await Promise.all([sync(), sync()])
    await expectAllArrived(work)

    // The order matters because the codes come from the replies: the field names its owner as
    // P006, a code that the ERP gave the farmer in the request before. The contract needs both,
    // P006 as Provider and N1 in its line.
    const uploads = client.requests.filter(({ path }) => !path.endsWith('Maestros'))
    expect(uploads.map(({ body }) => body).slice(0, 4)).toEqual([
      {
        Codigo: '',
        TipoProveedor: 'AGR',
        Identificador: '20304050K',
        Nombre: 'Nuria',
        DatosComplementarios: [],
        Direccion: [],
        ProveedorEmpresa: [],
      },
      {
        Id: 0,
        Code: 'N1',
        Name: 'Nueva',
        Surface: 5000,
        Owner: 'P006',
        OwnershipType: 1,
        DataComplementary: [],
        GeoJson: null,
        Zone: 0,
      },
      {
        Description: 'Plantel',
        Surface: 900,
        FarmCode: 'N1',
        VarietyCode: 'NAV',
        PlantationDate: '2020-05-01',
        DataComplementary: [],
      },
      {
        Id: 0,
        Date: '2030-01-01',
        StartDate: '2030-01-01',
        EndDate: '2030-02-01',
        Provider: 'P006',
        State: 1,
        Lines: [
          {
            Id: 0,
            Article: 1,
            Price: 0.35,
            Quantity: 1000,
            Amount: 350,
            PriceType: 1,
            DataComplementary: [{ Code: 'CORTE', Value: '2030-01-10' }],
            Field: 'N1',
          },
        ],
        Images: [
          { name: 'ImagenContrato', image: 'iVBORw==' },
          { name: '#Firma', image: '/9j/' },
        ],
        SendEmail: true,
      },
    ])
  })

  // The first two look the same to the app, but after the second the ERP has the record. The last
  // also leaves it saved, with a reply whose Tag cannot be parsed, so the new key stays unknown.
  // After each of them the next synchronisation must find out which it was instead of simply
  // sending again.
  const FAULTS: Record<string, typeof network> = {
    'does not arrive': lost,
    'loses its reply': send => send().then(lost),
    'is refused': async () => ({ Valor: false, Mensaje: 'Ahora no' }),
    'gets junk for a reply': send => send().then(() => ({ Valor: true, Mensaje: '{', Tag: '{' })),
  }
  // With a field that the ERP numbers, a synchronisation has eight requests.
  const cases = Object.keys(FAULTS).flatMap(fault =>
    [1, 2, 3, 4, 5, 6, 7, 8].map(number => [number, fault] as const),
  )

  test.each(cases)('books all once when request %i %s', async (number, fault) => {
    const work = await workInTheField({ code: '' })
    // Just one request goes wrong, since the count keeps growing and meets the number once. The
    // check after the first run makes sure that the fault has really struck and that the case is
    // not passing idly.
    network = (send, path) => (client.requests.length === number ? FAULTS[fault]!(send, path) : send())
    await sync()
    expect(client.requests.length).toBeGreaterThanOrEqual(number)
    await sync()
    await expectAllArrived(work)
  })

  test('holds a contract of unknown fate until the ERP can be asked, then sends a later edit as a change', async () => {
    const id = await addContract(2)
    network = send => send().then(lost)
    await sync()
    await Contracts.updateById(id, { endDate: '2031-01-01', sync_status: 1 })
    // Uploads would get through now, but the app cannot learn whether the first attempt has
    // arrived. Sending the edited contract as new could put a second one in the ERP, so the count
    // stays at the one lost attempt.
    network = (send, path) => (path.endsWith('Maestros') ? lost() : send())
    await sync()
    expect(sent('AlzadoGuardar/')).toHaveLength(1)

    network = send => send()
    await sync()
    expect(erp.datos.contratosCompra.slice(3)).toMatchObject([{ endDate: '2031-01-01T00:00:00' }])
    expect(sent('Maestros')).not.toContainEqual(expect.objectContaining({ MaxVersion: '' }))
  })

  test('asks again for what a new contract may have become in the ERP, until the user decides', async () => {
    await addContract(2)
    // The first request goes through and the later ones lose their replies, so the contract is in
    // the ERP without the app knowing.
    network = send => (client.requests.length > 1 ? send().then(lost) : send())
    await sync()
    network = send => send()
    const corrected = erp.datos.contratosCompra[3]!
    Object.assign(corrected.lineas[0]!, { amount: 360 })
    // The ERP's contract has 360 where 350 was entered, so the app cannot tell whether it is its
    // own. Several runs make sure that the question stays open and is neither dropped nor settled
    // by sending again. Once that contract is gone from the ERP, the entered one goes out with
    // 350.
    for (let run = 0; run < 3; run++) {
      await sync()
      expect(await messages()).toEqual({ contracts: expect.stringContaining('360 €') })
    }
    erp.datos.contratosCompra.pop()
    await sync()
    expect(erp.datos.contratosCompra.slice(3)).toMatchObject([{ lineas: [{ amount: 350 }] }])
    expect(await messages()).toEqual({})
  })

  test.each([
    ['fields', { code: '', farmer: 1, ownershipType: 1, Zone: 0 }, 'fincas', { surface: 200 }],
    [
      'crops',
      { field: 2, variety: 'NAV', plantationDate: '2020-05-01' },
      'cultivosDeFinca',
      { name: 'Abajo' },
    ],
  ] as const)('does not take one of two like %s for the other', async (table, shared, list, difference) => {
    // The two rows differ in a single value, the surface 100 or 200 for fields and the name for
    // crops. With only the second in the ERP, the app must link that row to it and send the first
    // again, which makes 4 + 2 = 6 records.
    const first = { ...shared, name: 'Arriba', surface: 100, sync_status: 1 }
    const both = [first, { ...first, ...difference }]
    await Database.table(table).bulkAdd(both)
    // Neither gets a reply, and only the second arrives.
    network = send => (client.requests.length === 3 ? send().then(lost) : lost())
    await sync()
    network = send => send()
    await sync()
    expect(erp.datos[list]).toHaveLength(6)
    expect((await Database.table(table).toArray()).slice(4)).toMatchObject(
      both.map(({ name, surface }) => ({ name, surface, sync_status: 0 })),
    )
  })

  test.each([
    ['arrived', FAULTS['loses its reply']!],
    ['did not arrive', lost],
  ])('deletes for good a crop whose unanswered save %s', async (_, fault) => {
    const crop = { field: 2, name: 'Error', surface: 1, variety: 'NAV', plantationDate: '2020-05-01' }
    const id = await Database.crops.add({ ...crop, sync_status: 1 })
    // Without the download the app cannot learn whether the save has arrived. The crop must
    // therefore not just vanish from the device when it is deleted: if the ERP had it, the next
    // download would bring it back.
    network = (send, path) => (path.endsWith('Maestros') ? lost() : fault(send, path))
    await sync()
    await Crops.deleteById(id)
    await sync()
    network = send => send()
    await sync()
    expect([erp.datos.cultivosDeFinca.length, await Database.crops.count()]).toEqual([4, 4])
  })

  test('says why a record is refused, and holds back only what depends on it', async () => {
    erp.datos.sincronizacionContratos.aceptaHuerfanos = true
    const work = await workInTheField({ identifier: '12' })
    await Crops.updateById(1, { name: 'Otro', sync_status: 1 })
    await sync()
    // Only the farmer was refused by the ERP; the others wait, each naming its nearest parent.
    // Crop 1 hangs on a field that the ERP has, so its change goes out in the same run.
    expect(await messages()).toEqual({
      farmers: 'El NIF 12 no es válido.',
      fields: 'Espera a que el ERP tenga al agricultor Nuria.',
      crops: 'Espera a que el ERP tenga la finca Nueva.',
      contracts: 'Espera a que el ERP tenga la finca Nueva.',
    })
    expect(erp.datos.cultivosDeFinca[0]?.name).toBe('Otro')

    await Farmers.updateById(work.farmer, { identifier: '20304050K', sync_status: 1 })
    await sync()
    await expectAllArrived(work)
  })

  test.each([
    [
      'while the buyer was in the field',
      () => (network = send => (client.requests.length === 1 ? lost() : send())),
    ],
    ['before, unseen by the buyer', signIn],
  ])('gives the work on a farmer whom the office registered %s to that one', async (_, download) => {
    const office = { ...erp.datos.proveedores[0]!, Codigo: 'P900', Nombre: 'Nuria S.', version: 99 }
    erp.datos.proveedores.push({ ...office, Identificador: '20304050K' })
    await download()
    // The same number as the office's, but with dots, a hyphen and a small letter, which the
    // comparison must see past.
    const { field } = await workInTheField({ identifier: '20.304.050-k' })
    await sync()

    expect(erp.datos.proveedores).toHaveLength(6)
    expect(erp.datos.fincas.slice(4)).toMatchObject([{ Codigo: 'N1', Agricultor: 'P900' }])
    expect(erp.datos.contratosCompra.slice(3)).toMatchObject([{ field: 'N1', proveedor: 'P900' }])
    expect(await SyncData.GetStatusSync()).toBe(false)
    // The demo data has five farmers, so one row is left from there on. The row entered on the
    // device and the one from the office have become one, and the field is still under its old
    // key.
    const [nuria, ...others] = (await Farmers.getFarmersFullInfo()).slice(5)
    expect([nuria, others]).toMatchObject([{ name: 'Nuria S.', code: 'P900', fields: [{ id: field }] }, []])
    expect(await messages()).toEqual({ farmers: expect.stringContaining('P900') })
  })

  test.each([
    ['meanwhile', false],
    ['before, and who still shows with the reason', true],
  ])(
    'does not give the work on a new farmer to the one whom the office has deleted %s',
    async (_, isShown) => {
      const { identifier } = (await Farmers.getById(5))!
      // The unsent phone number keeps the deleted farmer on the device for one more
      // synchronisation. The new farmer with the same identifier is entered while that row still
      // shows, and must not be joined to it.
      if (isShown) await Farmers.updateById(5, { phone: '6', sync_status: 1 })
      erp.datos.proveedores.pop()
      if (isShown) await sync()
      await workInTheField({ identifier })
      await sync()

      expect(await messages()).toEqual({})
      expect((await Farmers.getAll()).map(({ code, name }) => `${code} ${name}`).slice(4)).toEqual([
        'P005 Nuria',
      ])
      expect(erp.datos.fincas.slice(4)).toMatchObject([{ Codigo: 'N1', Agricultor: 'P005' }])
    },
  )

  test.each(['0', 'PENDIENTE', '11111111H'])(
    'takes no farmer for another one whose DNI is "%s", too',
    async identifier => {
      // The ERP's first farmer gets the same text as the new one. An equal identifier alone must
      // not make them one person, even after the lost save has left open whether the new farmer is
      // in the ERP.
      Object.assign(erp.datos.proveedores[0]!, { Identificador: identifier, version: 99 })
      const work = await workInTheField({ identifier })
      network = (send, path) => (path.endsWith('Guardar/') ? lost() : send())
      await sync()
      network = send => send()
      await sync()
      await expectAllArrived(work)
    },
  )

  test("does not take a colleague's new field of the same code for one whose save did not arrive", async () => {
    const theirs = { ...erp.datos.fincas[0]!, Id: 7, Codigo: 'N1', Nombre: 'Ajena', version: 99 }
    const parcel = { name: 'Nueva', surface: 5000, ownershipType: 1, Zone: 0 }
    const field = await Database.fields.add({ ...parcel, code: 'N1', farmer: 1, sync_status: 1 })
    await addContract(field)
    network = lost
    await sync()
    erp.datos.fincas.push(theirs)
    network = send => send()
    await sync()
    // The field N1 in the ERP is the colleague's, and the app must see that from its other values,
    // as the code is equal. The contract waits, or it would be filed under the wrong field. Giving
    // the own field another code frees both.
    expect(erp.datos.contratosCompra).toHaveLength(3)
    expect(await messages()).toMatchObject({ fields: expect.stringContaining('ha cambiado: Ajena') })

    await Fields.updateById(field, { code: 'N2', sync_status: 1 })
    await sync()
    expect(erp.datos.contratosCompra.slice(3)).toMatchObject([{ field: 'N2' }])
  })

  test("never files a contract under a code that is another field's in the ERP", async () => {
    erp.datos.fincas.push({ ...erp.datos.fincas[0]!, Id: 7, Codigo: 'AJENA' })
    await Fields.updateById(2, { code: 'AJENA', sync_status: 1 })
    await addContract(2)
    await sync()
    // The second run must not fall for it either: the refused code is still in the device's row,
    // and a contract sent with it would land on the other field.
    await sync()
    expect(await messages()).toMatchObject({ fields: 'Ya existe una finca con el código AJENA.' })
    expect(sent('AlzadoGuardar/')).toEqual([])
  })

  test("takes its own change for nobody else's, however the ERP writes it", async () => {
    const [line] = (await Contracts.getById(2))!.lines
    await Contracts.updateById(2, { lines: [{ ...line!, dcs: { CORTE: '2024-03-05' } }], sync_status: 1 })
    await Farmers.updateById(1, { name: 'Vicente Ferrer', phone: '600 11 22 33', sync_status: 1 })
    // The saves arrive but their replies do not, so the app has to recognise its own values in the
    // next download.
    network = (send, path) => (path.endsWith('Guardar/') ? send().then(lost) : send())
    await sync()
    const version = ++erp.datos.sincronizacionContratos.version
    const [farmer, contract] = [erp.datos.proveedores[0]!, erp.datos.contratosCompra[1]!]
    // The same values in another form: capitals and a space at the end, a phone number without
    // spaces, a date in another notation with a time. With the new version they come down as
    // changes, and a plain comparison would take them for someone else's and hold back the edits
    // below.
    Object.assign(farmer, { Nombre: 'VICENTE FERRER ', Numero: '600112233', version })
    Object.assign(contract.lineas[0]!.dcs[0]!, { value: '05/03/2024 0:00:00' })
    contract.version = version

    await Contracts.updateById(2, { endDate: '2031-01-01', sync_status: 1 })
    await Farmers.updateById(1, { email: 'v@example.com', sync_status: 1 })
    network = send => send()
    await sync()
    expect(await messages()).toEqual({})
    expect([contract.endDate, farmer.Email]).toEqual(['2031-01-01T00:00:00', 'v@example.com'])
  })

  test('sends a farmer who is entered for a second company', async () => {
    const { identifier } = (await Farmers.getById(1))!
    // The identifier is already in the ERP, but for another company. Joining this row to the
    // existing farmer unsent would lose the entry for VEX, so the request has to go out and the
    // ERP decides.
    await Farmers.add({ code: '', name: 'Vicente', identifier, CompanyProvider: { business: 'VEX' } })
    await sync()
    expect(sent('ProveedorGuardar/')).toMatchObject([{ ProveedorEmpresa: [{ Empresa: 'VEX' }] }])
    expect(await messages()).toEqual({ farmers: expect.stringContaining('P001') }) // This ERP has refused him.
  })

  test('a validated contract is firm at once, and only one that the ERP has refused can be corrected', async () => {
    const isItFirm = async () => countsAsFirm((await Contracts.getById(2))!)
    const expectFirm = async () => {
      expect(await isItFirm()).toBe(true)
      await expect(Contracts.updateById(2, { lines: [], sync_status: 1 })).rejects.toThrow('en firme')
    }
    erp.datos.contratosCompra[0]!.field = 'ALZ-17'
    erp.datos.contratosCompra[0]!.lineas[0]!.variety = 2
    await Contracts.updateById(2, { state: 0, sync_status: 1 })
    // Without a response, and with 401 or 503, it is not certain that the ERP has rejected the
    // contract, so it stays firm and locked. Only the 500 opens it again. It has to come last,
    // because the cases before it expect a contract that cannot be changed.
    for (const [status, isFirm] of [
      [undefined, true],
      [401, true],
      [503, true],
      [500, false],
    ] as const) {
      network = (send, path) =>
        path.endsWith('AlzadoGuardar/')
          ? Promise.reject({ isAxiosError: true, response: status && { status } })
          : send()
      await sync()
      expect(await isItFirm()).toBe(isFirm)
      if (isFirm) await expectFirm()
    }
    network = send => send()
    await sync()
    expect(await messages()).toEqual({ contracts: expect.stringContaining('ya tiene en firme') })
    expect(await isItFirm()).toBe(false)

    // The refusal concerned the old lines. Putting in LINE is allowed now, and as the state is
    // still 0, the contract is firm again with this very update, before it is sent.
    await Contracts.updateById(2, { lines: [LINE], sync_status: 1 })
    await expectFirm()
    await sync()
    expect(erp.datos.contratosCompra[1]!.state).toBe(0)
    await expectFirm()
  })

  test('a validation without a reply is settled', async () => {
    await Contracts.updateById(2, { state: 0, sync_status: 1 })
    // Once the save has been seen, the flag stays set, so the replies to all later requests of
    // that run are lost too. The second run must learn from its download that the validation has
    // arrived, which is why only one save is counted.
    let isSaved = false
    network = (send, path) => {
      isSaved ||= path.endsWith('AlzadoGuardar/')
      return isSaved ? send().then(lost) : send()
    }
    await sync()
    network = send => send()
    await sync()
    expect(sent('AlzadoGuardar/')).toHaveLength(1)
    expect(await messages()).toEqual({})
  })

  test('what waits of a contract that another tablet has made firm gives way to it, with a notice', async () => {
    await Contracts.updateById(2, { endDate: '2031-01-01', state: 1, sync_status: 1 })
    const stored = erp.datos.contratosCompra[1]!
    // The other tablet's validation gets a new version, so the next download brings it. The date
    // 2031-01-01 entered here gives way to the ERP's, and no save is tried.
    Object.assign(stored, { state: 0, version: ++erp.datos.sincronizacionContratos.version })
    await sync()
    expect(await Contracts.getById(2)).toMatchObject({ state: 0, endDate: stored.endDate.slice(0, 10) })
    expect(sent('AlzadoGuardar/')).toEqual([])
    expect(await SyncData.GetStatusSync()).toBe(false)
    expect(await messages()).toEqual({ contracts: expect.stringContaining('ya lo tiene en firme') })
  })

  test('keeps a row pending that was edited while its save was open', async () => {
    const id = await addContract(2)
    network = async (send, path) => {
      // The edit falls between the sending and the reply, so the request still carries the old
      // state. The reply may fill in id_external, but it must not mark the row as sent, or the
      // validation would never go out.
      if (path.includes('Guardar')) await Contracts.updateById(id, { state: 0, sync_status: 1 })
      return send()
    }
    await sync()
    const id_external = erp.datos.contratosCompra[3]?.id_external
    expect(await Contracts.getById(id)).toMatchObject({ state: 0, sync_status: 1, id_external })
  })
})

test('what the ERP holds is deleted there too; a field does not strand its unsent work', async () => {
  const work = await workInTheField()
  await expect(Fields.deleteById(work.field)).rejects.toThrow('contrato sin enviar')
  // The contract has to go first, as the refusal above shows. The ERP has none of these records,
  // so deleting them leaves nothing to send.
  await Contracts.deleteById(work.contract)
  await Fields.deleteById(work.field)
  await Farmers.deleteById(work.farmer)
  expect(await SyncData.GetStatusSync()).toBe(false)

  await Farmers.deleteById(5)
  await Fields.deleteById((await fieldOf('F002')).id)
  await Fields.deleteById((await fieldOf('F004')).id)
  await Crops.deleteById(2)
  await Contracts.deleteById(1)
  await sync()
  const { proveedores, fincas, cultivosDeFinca, contratosCompra } = erp.datos
  // One record is gone from each list. Two fields were to be deleted, but the ERP has refused one
  // of them, which is what the message is about.
  expect([proveedores, fincas, cultivosDeFinca, contratosCompra].map(list => list.length)).toEqual([
    4, 3, 3, 2,
  ])
  expect(await messages()).toEqual({ fields: 'No se puede borrar una finca con cultivos o contratos.' })
  await expect(Crops.updateById(2, { name: 'x' })).rejects.toThrow('ya no está')
})

test('what waits to be saved goes with its field, or comes back as entered when the ERP keeps that', async () => {
  const planting = {
    name: 'Plantel',
    surface: 900,
    variety: 'NAV',
    plantationDate: '2020-05-01',
    sync_status: 1,
  }
  await Crops.updateById(1, { name: 'Otro', sync_status: 1 })
  for (const code of ['F001', 'F002']) {
    const { id } = await fieldOf(code)
    await Database.crops.add({ ...planting, field: id })
    await Fields.deleteById(id)
  }
  // The edited crop and the two new ones were all waiting to be saved. They are still in the list
  // of pending work, but shown as deleted.
  expect((await Crops.getAllSyncPending()).map(stateTextOf)).toEqual(
    Array(3).fill('Eliminado; falta enviarlo'),
  )
  // While the fate of the fields is open, their crops may be neither sent nor dropped.
  network = (send, path) => (path.endsWith('FincaBorrar/') ? lost() : send())
  await sync()
  expect(sent('CultivoGuardar/')).toEqual([])

  network = send => send()
  await sync()
  expect(await messages()).toEqual({ fields: 'No se puede borrar una finca con cultivos o contratos.' })
  // The ERP has kept F001, so the edit of its crop and its new crop have gone out after all. F002
  // is deleted, and its new crop with it. That makes 4 + 1 = 5 crops on both sides.
  const [first, ...others] = erp.datos.cultivosDeFinca
  expect([first!.name, others.length]).toEqual(['Otro', 4])
  expect(others.at(-1)).toMatchObject({ name: 'Plantel', surface: 900, field: 'F001' })
  expect(await Database.crops.count()).toBe(5)
})

test('a crop takes the room of one that is deleted in the same synchronisation', async () => {
  const { field, name, surface, variety, plantationDate } = (await Crops.getById(2))!
  // As large as the one that is deleted and in the same field. If the save went first, both would
  // be in the field at once.
  await Database.crops.add({ field, name, surface, variety, plantationDate, sync_status: 1 })
  await Crops.deleteById(2)
  await sync()
  expect(client.requests.flatMap(({ path }) => path.match(/Cultivo\w+/) ?? [])).toEqual([
    'CultivoBorrar',
    'CultivoGuardar',
  ])
})

test('a new crop never takes the code of one whose deletion got no reply, or it would be deleted next', async () => {
  const { field, name, surface, variety, plantationDate } = (await Crops.getById(4))!
  await Database.crops.add({ field, name, surface, variety, plantationDate, sync_status: 1 })
  await Crops.deleteById(4)
  let downloads = 0
  // The deletion arrives without a reply, and the second download is lost as well, so the app does
  // not know that the old crop is gone. The new one has the same values. If it were matched to the
  // old code, the repeated deletion would hit it.
  network = (send, path) => {
    if (path.endsWith('CultivoBorrar/')) return send().then(lost)
    return path.endsWith('Maestros') && downloads++ === 1 ? lost() : send()
  }
  await sync()
  network = send => send()
  await sync()
  await sync()
  expect(erp.datos.cultivosDeFinca.map(crop => crop.name)).toContain(name)
  // One of four deleted and one added, on both sides.
  expect([erp.datos.cultivosDeFinca.length, await Database.crops.count()]).toEqual([4, 4])
})

test('what the ERP would not delete is as the ERP has it, also when the download comes only later', async () => {
  const { id, surface } = await fieldOf('F001')
  await Fields.updateById(id, { surface: 1, sync_status: 1 })
  await Fields.deleteById(id)
  let downloads = 0
  // The counter is 0 at the first download, which gets through; the later ones are lost. The app
  // thus hears the refusal to delete but not the field's current values, and has to fetch them in
  // the next run. The surface 1 entered before the deletion must not remain.
  network = (send, path) => (path.endsWith('Maestros') && downloads++ ? lost() : send())
  await sync()
  network = send => send()
  await sync()
  expect(await Fields.getById(id)).toMatchObject({ surface, sync_status: 0 })
})

test('a photo comes back as it was taken, whatever its text', async () => {
  // Only the first is stored as an object. The other three remain strings, so reading gives back
  // exactly the text that was entered in each case.
  const images = ['/9j/', 'AB==', '', '%'].map(base64 => `data:image/jpeg;base64,${base64}`)
  const id = await Database.contracts.add({
    field: 2,
    startDate: '',
    endDate: '',
    lines: [],
    images,
    sync_status: 1,
  })
  expect((await Contracts.getById(id))?.images).toEqual(images)
  expect((await Database.contracts.get(id))?.images?.map(image => typeof image)).toEqual([
    'object',
    'string',
    'string',
    'string',
  ])
})

test('every field is listed once, whatever its key', async () => {
  const field = (await Fields.getById(1))!
  // Copies of the first field, with keys on both sides of 1000. The first farmer already has the
  // fields 1 and 2, and all six must come in numeric order; sorted as text, 1000 would stand
  // before 2.
  await Database.table('fields').bulkAdd([999, 1000, 1001, 3000].map(id => ({ ...field, id })))
  const [first] = await Farmers.getFarmersFullInfo()
  expect(first!.fields.map(({ id }) => id)).toEqual([1, 2, 999, 1000, 1001, 3000])
})

test('a database of the first version opens with its rows', async () => {
  await deleteDatabaseAndClearLocalStorage()
  // Builds the database as version 1 had it, with no table but farmers. It is closed again because
  // an open connection could hold up the upgrade when the app opens it. The empty list of families
  // shows that the newer tables have been added.
  const old = new Dexie('Contratos')
  old.version(1).stores({ farmers: '++id, id_external, code, name, identifier, phone, sync_status' })
  await old.table('farmers').add({ code: 'P9', sync_status: 0 })
  old.close()
  expect(await Farmers.getAllPrimaryKeys()).toEqual(['P9'])
  expect(await MasterData.getAllFamilies()).toEqual([])
})
