/*
 * Tests the demo house partly by calling its functions on the records and partly through the app's
 * service wrappers, which reach the same records by way of the demo server. The first tests check
 * how areas are joined and that the data sets have no duplicates. The others follow goods, workers
 * and orders through changes and compare the amounts left. Expected numbers come from the demo
 * seeds, so a change there can break them.
 */
import { finalizar } from '@tillora/demo-erp/areas/expeditions/albaranes'
import { joinAreas, type AreaModule } from '@tillora/demo-erp/area'
import { createDatos } from '@tillora/demo-erp/data'
import {
  comoAcumulado,
  devolverPale,
  expedirPale,
  moverExistencia,
  moverPale,
  todasLasExistencias,
} from '@tillora/demo-erp/packing/almacen'
import { palePor } from '@tillora/demo-erp/packing/buscar'
import {
  envasesDe,
  kilosConfeccionados,
  kilosDe,
  pesar,
  pesoBrutoDe,
} from '@tillora/demo-erp/packing/existencias'
import { enHoraLocal } from '@tillora/demo-erp/packing/fechas'
import { anadirMercancias, tomarEnvases, volcarPale } from '@tillora/demo-erp/packing/mercancias'
import { finalizarPale, iniciarPale } from '@tillora/demo-erp/packing/pales'
import { anadirLinea, crearPedido } from '@tillora/demo-erp/packing/pedidos'
import { palesSinPlanificar, planificar } from '@tillora/demo-erp/packing/planificacion'
import { envasesDeLinea, palesDeLinea, reservar } from '@tillora/demo-erp/packing/reservas'
import { crearCasa } from '@tillora/demo-erp/packing/seeds'
import { CLIENTES } from '@tillora/demo-erp/packing/seeds/clientes'
import { ENVASADOS } from '@tillora/demo-erp/packing/seeds/confecciones'
import { UBICACIONES } from '@tillora/demo-erp/packing/seeds/ubicaciones'
import { get } from '@tillora/demo-erp/route'
import { parametrosSP } from '@tillora/common/respuesta'
import { expect, it } from 'vitest'
import {
  callGetCarrier,
  callGetVehicle,
  callSalesOrderLinesAvailableForExpedition,
} from '@/js/services/expeditions/lookups'
import { callGetPhotosProfileSubjects, callTrabajadorXTarjeta } from '@/js/services/presence/workers'
import { callLineWorkersToDate } from '@/js/services/production/lines'
import { callChangeAlertStatus } from '@/js/services/shell/alerts'
import { callExecuteSPERP } from '@/js/services/procedures'
import { demoErp } from './demoErp'

/**
 * Shared by the tests of this file, but demoErp resets it before each one, so a test must take
 * erp.datos inside its own body.
 */
const erp = demoErp()
const pale = (codigo: string) => palePor(erp.datos, 'NumeroSerie', codigo)

// Where a row has one module, it stands for both areas and so collides with itself. The procedure
// row needs two, to show that names differing just in letter case count as equal.
it.each<[string, AreaModule, AreaModule?]>([
  ['route GET /a', { area: { routes: [get('/a', () => 1)] } }],
  [
    'procedure app_x',
    { area: { procedures: { APP_X: () => [] } } },
    { area: { procedures: { app_x: () => [] } } },
  ],
  ['record list pales', { area: {}, records: () => ({ pales: [] }) }],
  ['parameter P', { area: { parameters: { P: 1 } } }],
  ['block 41', { area: { block: 41 } }],
])('stops at a repeated %s', (what, first, second = first) => {
  // Joining and creating the records are in one expectation, so the error may come from either
  // step.
  expect(() => joinAreas({ first, second }).createRecords()).toThrow(
    `The ${what} is defined twice: by first and by second.`,
  )
})

it.each(['demo', 'large'] as const)(
  'gives no id, code or number twice in the %s data set',
  set => {
    const datos = createDatos(set)
    // Ids are checked in the lists of the house and in the three named here; other lists are left
    // out.
    const shared = [...Object.keys(crearCasa()), 'adjuntos', 'definicionesComplementarias', 'usuarios']
    const repeated = (rows: unknown[], field: string) => {
      // Gives the values seen before: [5, 7, 5] gives [5]. A first sighting is dropped because
      // seen.add returns the set, which is truthy. Empty, zero and missing values are not
      // compared.
      const seen = new Set<unknown>()
      const values = rows.map(row => (row as Record<string, unknown>)[field]).filter(Boolean)
      return values.filter(value => seen.has(value) || !seen.add(value))
    }
    for (const [name, rows] of Object.entries(datos))
      if (Array.isArray(rows) && shared.includes(name)) expect(repeated(rows, 'Id'), name).toEqual([])
    for (const name of ['articulos', 'clientes', 'ubicaciones', 'trabajadores', 'lineas'] as const)
      expect(repeated(datos[name], 'Codigo'), name).toEqual([])
    expect(repeated(datos.pales, 'NumeroSerie')).toEqual([])
    expect(repeated(datos.pedidos, 'Numero')).toEqual([])
  },
  30_000,
)

it('refuses in the envelope of the operation', async () => {
  // The fault names no path and no times, so it holds for both requests below. The first route
  // refuses in the lower-case envelope, the second in the other. The second request has no token
  // and is still answered with the refusal, not with a 401.
  erp.fail({ refusal: 'No.' })
  expect(await callChangeAlertStatus([])).toEqual({ valor: false, mensaje: 'No.' })
  expect(await (await erp.app.request('/api/Almacen/Ubicaciones/Ubicaciones')).json()).toEqual({
    Valor: false,
    Mensaje: 'No.',
  })
})

// The steps depend on one another: the line is planned at point 15 and a pallet dumped at point 11
// before the new pallet is started, and that pallet must be finished before it can be weighed,
// moved and shipped.
it('takes an order through the whole house', () => {
  const casa = erp.datos
  const linea = anadirLinea(casa, crearPedido(casa, CLIENTES.midi), ENVASADOS.limon, 2)
  planificar(casa, 15, linea.Id, 1)
  // 702 kilos in 36 containers are 19.5 kilos each.
  expect(volcarPale(casa, 11, pale('21001'))).toMatchObject([{ idPartida: 195, envases: 36, kilos: 702 }])
  expect(pale('21001').Existencias).toEqual([])

  iniciarPale(casa, 15, linea.envasado, linea.Id)
  const hecho = finalizarPale(casa, 15)
  expect([linea.PedidoVenta.Numero, hecho.NumeroSerie]).toEqual([2202, '38425'])
  pesar(hecho, 880)
  moverPale(casa, hecho, UBICACIONES.camara1)
  const enCamara = todasLasExistencias(casa)
    .filter(fila => fila.pale === hecho)
    .map(comoAcumulado)
  // The finished pallet shows as three rows: 800 kilos of batch 1195, its 80 containers and the
  // pallet itself. Weighing it at 880 gross left the 800 kilos net.
  expect(enCamara).toMatchObject([
    {
      Articulo: { TipoArticulo: '2' },
      Cantidad: 800,
      Partida: { Numero: 1195 },
      Ubicacion: { Codigo: 'CAM-1' },
    },
    { Articulo: { TipoArticulo: '1' }, Cantidad: 80 },
    { Articulo: { TipoArticulo: '0' }, Almacen: { Codigo: 'A1' } },
  ])

  // Five containers of 38408 are reserved for the line, which with the 80 of the finished pallet
  // makes the 85 expected below. Pallet 37001 already has a reservation, so it is refused.
  reservar(casa, pale('38408'), linea.Id, { envases: 5 })
  expect(() => reservar(casa, pale('37001'), linea.Id)).toThrow('ya está reservado')
  // Once shipped, the pallet can no longer be moved, yet it still counts for its order line.
  expedirPale(casa, hecho)
  expect(() => moverPale(casa, hecho, UBICACIONES.playa)).toThrow('no está en existencias')
  expect(palesDeLinea(casa, linea.Id)).toEqual([pale('38408'), hecho])
  expect(envasesDeLinea(casa, linea.Id), 'of the first pallet only its part').toBe(85)
  // The line was made with 2 pallets and 1 was planned, which leaves 1.
  expect([palesSinPlanificar(casa, linea), kilosConfeccionados(casa, 195)]).toEqual([1, 800])
  // Coming back from shipment, the pallet has its gross weight of 880 again.
  devolverPale(hecho)
  expect(pesoBrutoDe(hecho)).toBe(880)
})

it('moves containers between pallets without losing a kilo, and refuses what is not there', () => {
  const casa = erp.datos
  const [origen, destino] = [pale('37001'), pale('38402')]
  // Containers, kilos and gross weight of both pallets together, which moving goods between the
  // two must not change.
  const totales = () => [envasesDe, kilosDe, pesoBrutoDe].map(de => de(origen) + de(destino))
  const antes = totales()
  // The pallet holds 56 containers, so 57 is one too many. Zero, NaN and batch 195 are refused as
  // well, and the totals compared later show that a refused take removed nothing.
  for (const toma of [{ envases: 57 }, { envases: 0 }, { envases: NaN }, { idPartida: 195 }])
    expect(() => tomarEnvases(casa, origen, toma)).toThrow('envases')

  for (const envases of [10, 7]) anadirMercancias(casa, destino, tomarEnvases(casa, origen, { envases }))
  // 56 less 10 and 7 leaves 39 containers, and at 15 kilos each they weigh 585.
  expect([envasesDe(origen), kilosDe(origen), destino.Existencias.length]).toEqual([39, 585, 5])
  // Compared with a tolerance, since splitting kilos can leave rounding differences.
  totales().forEach((total, n) => expect(total).toBeCloseTo(antes[n]!))

  const resto = tomarEnvases(casa, origen)
  expect([origen.Existencias, palesDeLinea(casa, 141)]).toEqual([[], [pale('37002')]])
  anadirMercancias(casa, origen, resto)
  expect(origen.Existencias.map(({ Cantidad }) => Cantidad)).toEqual([585, 39, 1])
})

it('splits a stock line, and joins the part to its like in the location', () => {
  const casa = erp.datos
  const [enAltillo, enPlaya] = casa.existenciasSueltas
  moverExistencia(casa, enAltillo!.Id, 200, UBICACIONES.playa)
  // The 200 taken from the 4200 in the loft join the 336 already in the other location, so no new
  // row is needed there.
  expect([enAltillo!.Cantidad, enPlaya!.Cantidad]).toEqual([4000, 536])
  // One more than the 536 there is refused; moving exactly 536 takes the whole row away from its
  // old place.
  expect(() => moverExistencia(casa, enPlaya!.Id, 537, UBICACIONES.patio)).toThrow('Solo quedan 536')
  expect(moverExistencia(casa, enPlaya!.Id, 536, UBICACIONES.patio).Ubicacion?.Codigo).toBe('PATIO')
  expect(casa.existenciasSueltas).not.toContain(enPlaya)
})

it('has a worker on the line from one clocking to the next on the same activity', async () => {
  const enLinea = async (momento: Date) =>
    (await callLineWorkersToDate(2, momento)).map(({ Trabajador }) => Trabajador)
  const [entrada] = erp.datos.marcajes
  // Halfway between the clocking in and now, so the second clocking comes after the first and is
  // already past, whatever the time of the run.
  const salida = new Date((Date.parse(entrada!.FechaHora) + Date.now()) / 2)
  // A copy of the first clocking keeps its worker and activity, which makes it the end of that
  // stay.
  erp.datos.marcajes.push({ ...entrada!, Id: 99, FechaHora: enHoraLocal(salida) })
  // One second before the second clocking worker 101 is still on the line; now he is not.
  const antes = await enLinea(new Date(salida.getTime() - 1000))
  expect(antes.map(({ Codigo }) => Codigo)).toContain('101')
  expect((await enLinea(new Date())).map(({ Codigo }) => Codigo)).not.toContain('101')
  const [foto] = await callGetPhotosProfileSubjects([erp.datos.trabajadores[0]!.Sujeto])
  expect(foto?.ImagenPerfil?.Archivo).toMatch(/^data:image/)
})

it('refuses an unknown card, which then is nobody’s', async () => {
  // An empty list, not an error, is what the caller gets for a card without a worker.
  expect(await callTrabajadorXTarjeta('7999')).toEqual([])
})

it('finds a carrier by name and a vehicle by plate', async () => {
  expect(await callGetCarrier('xuquer')).toMatchObject([{ Id: 12 }])
  // The digits alone find the plate 9157JTR.
  expect(await callGetVehicle('9157')).toMatchObject([{ Matricula: '9157JTR' }])
})

// Each row gives a procedure, its parameters and the ids expected, in that order of rows. The
// filters try the prefixes in different letter cases, and "Ids:0000184" finds 184 with its leading
// zeros. The same text "altillo" is found in warehouse 3 but not in 1 and 2, which shows that the
// second parameter narrows the search too.
it.each<[string, Record<string, string | number>, number[]]>([
  ['APPTILLORA_Ubicaciones', { filtro: 'barcode:3000000002' }, [2]],
  ['APPTILLORA_UbicacionesXIdGrupoEmpresarialXAlmacen', { filtro: 'q:altillo', idsAlmacen: '3' }, [9]],
  ['APPTILLORA_UbicacionesXIdGrupoEmpresarialXAlmacen', { filtro: 'q:altillo', idsAlmacen: '1,2' }, []],
  ['APPTILLORA_AlmacenesXIdGrupoEmpresarialXUbicacion', { idsGrupoEmpresarial: '1', idsUbicacion: '8' }, [2]],
  ['APPTILLORA_DireccionesXidSujeto', { filtro: 'q:plataforma', idSujeto: 1_000_004 }, [41, 42]],
  ['APPTILLORA_Direcciones', { filtro: 'Id:21', Id_Cliente: 0 }, [21]],
  ['APPTILLORA_Paises', { filtro: 'q:paises' }, [4]],
  ['APPTILLORA_PedidosVenta', { filtro: 'Ids:0000184' }, [184]],
  ['APPTILLORA_PartidasXFiltro', { filtro: 'q:2000001195' }, [195]],
  ['APPTILLORA_ArticulosXTipoArticulo', { filtro: 'code:C15', tipoArticulo: '-1' }, [201]],
  ['APPTILLORA_FamiliasArticuloXIdGrupoEmpresarialXArticulo', { idsArticulo: '105' }, [4]],
  ['ObtenerTrabajadorXTarjetaAsociadaRFIDNFC', { CodigoTarjeta: 7103 }, [3]],
])('looks up %s with %o', async (name, parameters, ids) => {
  const rows = await callExecuteSPERP<{ Id: number }>(name, parametrosSP(parameters), '')
  expect(rows.map(({ Id }) => Id)).toEqual(ids)
})

it('leaves to the next lorry what one has gone without', async () => {
  // The loading order is closed directly on the records; the line is then read through the
  // service. Its one loaded pallet stays counted, while no reservation or assigned position is
  // left over.
  finalizar(
    erp.datos,
    erp.datos.ordenesCarga.find(({ Numero }) => Numero === 121)!,
  )
  expect(await callSalesOrderLinesAvailableForExpedition('A/4601-1')).toMatchObject([
    { CantidadPalesCargados: 1, CantidadPalesReservados: 0, CantidadPosicionesAsignadas: 0 },
  ])
})
