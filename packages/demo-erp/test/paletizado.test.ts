/*
 * Drives the palletizing services against the demo ERP and checks that pallets, stock, batch
 * totals and planned orders move together. A pallet is started at a point, filled with boxes,
 * finished, perhaps reopened and finally deleted, and after each step the tests read the state
 * back through other services than the one that changed it. A table of refused calls then compares
 * the whole data before and after, and the last test loads the large data set. Within a test the
 * order of calls matters, since each expectation builds on the quantities left by the step before.
 */
import { describe, expect, it } from 'vitest'
import {
  callAsociarArticuloElaboradoConPale,
  callEnvasesAsignadosAlPaleEnCursoPorPuntoPaletizado,
  callObtenerArticuloElaboradoXCodigo,
} from '@/js/services/traceability/cajas'
import {
  callActualizarCantidadDePalesPlanificadosConLaCantidadActualPendienteDelPedido as callActualizarCantidad,
  callPlanificarPedidoEnPuntoPaletizado,
} from '@/js/services/traceability/gestionPedidos/planificacion'
import { callCambiarTipoEnvasadoXPuntoPaletizado } from '@/js/services/traceability/paletizado/envasado'
import {
  callFinalizarPaleConLecturaUltimoBulto,
  callFinalizarPaleEnUbicacion,
} from '@/js/services/traceability/paletizado/finPale'
import {
  callAsignarTagNFCPorPale,
  callEliminarPaleEnCursoEnPuntoPaletizado,
  callGenerarPaleSinAsociarAPedidoPlanificado,
  callIniciarPale,
  callMoverPalePuntoPaletizadoParaRetrabajarlo,
  callObtenerPaleActivoSinPedidoPlanificado,
} from '@/js/services/traceability/paletizado/paleEnCurso'
import {
  callEliminarPaleConfeccionado,
  callObtenePalePorNumeroDeSerie,
  callObtenerUltimosPalesConfeccionadosYEnConfeccion,
} from '@/js/services/traceability/paletizado/pales'
import {
  callCambiarOrdenPedidosPlanificados,
  callFinalizarFabricacionLineaPedido,
  callObtenerPedidosPlanificadosPuntoDePaletizado,
} from '@/js/services/traceability/paletizado/pedidos'
import { callUpdatePalletWeight } from '@/js/services/traceability/pesaje'
import {
  callArticulosNumerosSerie,
  callListaArticulosPrevistosFamiliaGenericaPedido,
} from '@/js/services/traceability/procedimientos/paletizado'
import { accepted, demoErp, existenciasDe, leerPale, partidaEn, payload, pedidosEn } from './demoErp'

const erp = demoErp()
/**
 * Asks for at most 10 pallets, open and finished ones in separate lists, so expectations on
 * positions must stay within that limit.
 */
const palesEn = (idPunto: number) => payload(callObtenerUltimosPalesConfeccionadosYEnConfeccion(idPunto, 10))
const idDe = async (numeroSerie: string) => (await leerPale(numeroSerie)).Id

it('keeps stock and planning in step through the whole life of a pallet', async () => {
  // Point 21 has a pallet open, and a second one would be refused, so it has to go before a new
  // one can start.
  await accepted(callEliminarPaleEnCursoEnPuntoPaletizado(21, 211, 1211, 7211))
  expect(await pedidosEn(21)).toMatchObject([{ CantidadPalet: 3, TipoEstado: 0 }])
  // Reads the batch afresh at each call, so that later totals can be compared with the starting
  // one.
  const kilos = async () => (await partidaEn(21, 1182)).CantidadConfeccionada!
  const kilosAntes = await kilos()

  await accepted(callIniciarPale(21, 2, 211, true))
  // Starting a pallet changes the order's state to 1 but leaves the planned count at 3; finishing
  // is what lowers it.
  expect(await pedidosEn(21)).toMatchObject([{ CantidadPalet: 3, TipoEstado: 1 }])
  const { Id_NumeroSerie: id, NumeroSerie } = (await palesEn(21)).PalesEnCurso[0]!
  // The second box is read twice on purpose: four accepted readings must leave three boxes on the
  // pallet.
  for (const caja of ['4201000001', '4201000002', '4201000002', '4201000071'])
    await accepted(callAsociarArticuloElaboradoConPale(id, false, [caja]))
  expect((await callEnvasesAsignadosAlPaleEnCursoPorPuntoPaletizado(21)).Tag?.ArticuloElaborado).toHaveLength(
    3,
  )

  await accepted(callFinalizarPaleEnUbicacion(21, 2, true, 2, true))
  // Three boxes of 12.5 kilos make 37.5. The gross weight checked next, 45.8, is 8.3 above that.
  expect(await existenciasDe(NumeroSerie)).toEqual([
    ['Producto', 37.5, 1182],
    ['Envase', 3, 1182],
    ['Palet', 1, undefined],
  ])
  expect(await leerPale(NumeroSerie)).toMatchObject({ Ubicacion: { Codigo: 'CAM-1' }, PesoBruto: 45.8 })
  // The match also fixes the lengths: no open pallet and exactly two finished ones, with the new
  // one first.
  expect(await palesEn(21)).toMatchObject({ PalesEnCurso: [], PalesFinalizados: [{ NumeroSerie }, {}] })
  expect(await pedidosEn(21)).toMatchObject([{ CantidadPalet: 2, TipoEstado: 0, MensajesInformacion: [] }])
  expect(erp.datos.etiquetas).toEqual([{ idPale: id }])

  await accepted(callMoverPalePuntoPaletizadoParaRetrabajarlo(id, 21))
  expect(await payload(callObtenerPaleActivoSinPedidoPlanificado(21))).toMatchObject({
    PuntoPaletizadoRegistro: { ArticuloNumeroSerieOrigen: { NumeroSerie } },
    InformacionPedidoOrigen: {
      IdLineaPedidoVenta: 211,
      TipoEnvasadoElementoProduccion: { EnvasesPorPale: 3 },
    },
  })
  await accepted(callAsociarArticuloElaboradoConPale(id, false, ['4201000003']))
  await accepted(callFinalizarPaleEnUbicacion(21, 2, true, 0, false))
  // The fourth box brings the batch to 4 × 12.5 = 50 kilos above the start. Adding 50 to the
  // earlier 37.5 would count the first three boxes twice.
  expect(await kilos()).toBe(kilosAntes + 50)
  // Finishing the reopened pallet must not lower the plan again, so the count stays at 2.
  expect(await pedidosEn(21)).toMatchObject([{ CantidadPalet: 2 }])

  // Deleting undoes everything the pallet did: the batch returns to its starting kilos, the plan
  // to 3 pallets, and the boxes no longer carry a pallet's serial number.
  await accepted(callEliminarPaleConfeccionado(id))
  expect((await callObtenePalePorNumeroDeSerie(NumeroSerie, true, true)).Valor).toBe(false)
  expect(await kilos()).toBe(kilosAntes)
  expect(await pedidosEn(21)).toMatchObject([{ CantidadPalet: 3, MensajesInformacion: [] }])
  expect((await payload(callObtenerArticuloElaboradoXCodigo('4201000001'))).NumeroSerie).toBeNull()
})

it('drops an order with its last pallet, and plans it again when that pallet is deleted', async () => {
  // Reduces each planned order to its line and pallet count, kept in list order, so one comparison
  // covers both the sequence and the quantities.
  const lineas = async () =>
    (await pedidosEn(11)).map(pedido => [pedido.IdLineaPedidoVenta, pedido.CantidadPalet])
  await accepted(callCambiarOrdenPedidosPlanificados('1113,1111,1112'))
  expect(await lineas()).toEqual([
    [113, 1],
    [111, 6],
    [112, 8],
  ])
  await accepted(callIniciarPale(11, 1, 113, true))
  await accepted(callFinalizarPaleEnUbicacion(11, 1, true, 0, false))
  expect(await lineas()).toEqual([
    [111, 6],
    [112, 8],
  ])

  await accepted(callMoverPalePuntoPaletizadoParaRetrabajarlo(await idDe('38425'), 15))
  // The pallet is deleted at point 15, yet its order returns to the list of point 11. It comes
  // back with one pallet and at the end, not in the first place it had before.
  await accepted(callEliminarPaleEnCursoEnPuntoPaletizado(15, 113, 0, 0))
  expect(await lineas()).toEqual([
    [111, 6],
    [112, 8],
    [113, 1],
  ])
})

it('makes a pallet without order in the packaging given last, and keeps its weighed weight', async () => {
  const { NumeroSerie } = (await payload(
    callGenerarPaleSinAsociarAPedidoPlanificado(15, 1, 301, 201, 56, 0, 101),
  )) as { NumeroSerie: string }
  // The packaging must change before the pallet is finished, because the stock follows the last
  // one given: 50 containers and 520 kilos, which is 10.4 each, and not the 56 containers of the
  // first call.
  await accepted(callCambiarTipoEnvasadoXPuntoPaletizado(15, 301, 202, 104, 1, 50))
  // The third argument is false for a pallet without an order; the table of refusals shows the
  // same value turned down for a pallet that has one.
  await accepted(callFinalizarPaleEnUbicacion(15, 1, false, 0, false))
  expect((await existenciasDe(NumeroSerie))[0]).toEqual(['Producto', 520, 1188])

  await accepted(callUpdatePalletWeight(await idDe(NumeroSerie), 581.5))
  expect(await callArticulosNumerosSerie(`numeroserie:${NumeroSerie}`)).toMatchObject([{ PesoBruto: 581.5 }])
  // 38401 is the pallet that the refusals below treat as shipped, and a search for it gives an
  // empty list, not an error.
  expect(await callArticulosNumerosSerie('numeroserie:38401')).toEqual([])
})

// One reading is enough: the pallet ends with 6 containers although its list of boxes has a single
// entry, which carries the pallet's own serial number.
it('finishes a whole pallet by its last box', async () => {
  await accepted(callFinalizarPaleConLecturaUltimoBulto(23, '4201000001'))
  expect(await leerPale('38420')).toMatchObject({
    CantidadEnvases: 6,
    ArticulosElaborados: [{ NumeroSerie: '38420' }],
  })
})

it('tells when planning and order differ, until they are made to agree', async () => {
  // Only the third order at point 14 starts with a message, so the update below is aimed at its
  // line, 143.
  expect((await pedidosEn(14)).map(pedido => pedido.MensajesInformacion.length)).toEqual([0, 0, 1])
  await accepted(callActualizarCantidad(14, 143, 1143, 0))
  expect((await pedidosEn(14))[2]).toMatchObject({ CantidadPalet: 3, MensajesInformacion: [] })

  const id = await payload(
    callPlanificarPedidoEnPuntoPaletizado({
      salesOrderLineId: 143,
      palletizingPointId: 15,
      productionLineId: 1,
      quantity: 1,
    }),
  )
  expect(await pedidosEn(15)).toMatchObject([
    { IdPartesProduccionPrevistoSalidaPuntoPaletizado: id, Dividido: true, MensajesInformacion: [{}] },
  ])
})

it('offers the dumped varieties for a generic product', async () => {
  const variedades = await callListaArticulosPrevistosFamiliaGenericaPedido(161)
  // The comparison is exact, so it covers the order of the codes as well as their presence.
  expect(variedades.map(({ Codigo }) => Codigo)).toEqual(['LANC', 'NAVC'])
})

describe('refuses, and changes nothing:', () => {
  // The calls are wrapped in functions so that they run inside the test, after the data has been
  // recorded. The last column is the expected `Codigo`: the number 214 and the text '301' are told
  // apart, and undefined stands for a refusal without a code.
  it.each([
    ['the orders of an empty point', () => callObtenerPedidosPlanificadosPuntoDePaletizado(15), 214],
    ['ending an order whose pallet is open', () => callFinalizarFabricacionLineaPedido(1121, 12, 121), 214],
    ['an order with reserved pallets', () => callIniciarPale(14, 1, 141, true), '301'],
    ['a second pallet at a point', () => callIniciarPale(12, 1, 122, true), undefined],
    ['an order of another point', () => callIniciarPale(11, 1, 121, true), undefined],
    ['a finish without pallet', () => callFinalizarPaleEnUbicacion(11, 1, true, 0, true), undefined],
    [
      "an order's pallet finished as one without",
      () => callFinalizarPaleEnUbicacion(12, 1, false, 0, true),
      undefined,
    ],
    ['an unknown location', () => callFinalizarPaleEnUbicacion(12, 1, true, 99, true), undefined],
    [
      'a last box that is on a pallet',
      () => callFinalizarPaleConLecturaUltimoBulto(23, '4201000091'),
      undefined,
    ],
    [
      'a box too many',
      async () => callAsociarArticuloElaboradoConPale(await idDe('38422'), false, ['4201000001']),
      undefined,
    ],
    ['a tag that is in use', async () => callAsignarTagNFCPorPale(5003, await idDe('38421')), undefined],
    [
      'reopening a shipped pallet',
      async () => callMoverPalePuntoPaletizadoParaRetrabajarlo(await idDe('38401'), 11),
      undefined,
    ],
    [
      'reopening a mixed pallet',
      async () => callMoverPalePuntoPaletizadoParaRetrabajarlo(await idDe('38413'), 11),
      undefined,
    ],
    [
      'deleting a pallet in progress as a made one',
      async () => callEliminarPaleConfeccionado(await idDe('38415')),
      undefined,
    ],
  ])('%s', async (_, call, codigo) => {
    // Sessions are blanked because they are not part of what a refusal must leave alone;
    // everything else in the data is compared as text, so even a changed order of entries fails.
    const estado = () => JSON.stringify({ ...erp.datos, sesiones: null })
    const antes = estado()
    const { Valor, Codigo } = await call()
    expect([Valor, Codigo]).toEqual([false, codigo])
    expect(estado()).toBe(antes)
  })
})

// The larger data needs more time, hence the limit of 20 seconds. At positions 4 and 5 the day's
// pallet 38401 is followed directly by 200002 of the season, which shows where the two sets meet.
it('starts the same day on top of a whole season in the large data set', async () => {
  erp.reset('large')
  expect(await pedidosEn(11)).toHaveLength(203)
  expect((await palesEn(11)).PalesFinalizados.map(pale => pale.NumeroSerie).slice(4, 6)).toEqual([
    '38401',
    '200002',
  ])
}, 20_000)
