/*
 * Tests reading and origin data through the service wrappers: scanned codes, saved boxes and
 * labels, and the batches a pallet is booked on. No test touches the records directly; what a call
 * changed is checked by reading it back through another call. Serial numbers, points and batches
 * are those of the demo seeds.
 */
import type { ArticuloElaborado, RegistroActividad } from '@tillora/common/traceability/caja'
import { expect, it } from 'vitest'
import { callGuardarArticulosElaboradosRegistrosActividad } from '@/js/services/traceability/cajas'
import {
  callCalcularDatosOrigenPorPedidoFinPale,
  callUpdateOriginDataOfAssignedBoxXSerialNumber,
} from '@/js/services/traceability/paletizado/datosOrigen'
import { callFinalizarPaleEnUbicacion } from '@/js/services/traceability/paletizado/finPale'
import { callIniciarPale } from '@/js/services/traceability/paletizado/paleEnCurso'
import {
  callConsultaPartidasVolcadasSegunConsumo,
  callGestionarFueraUsoColaVolcado,
} from '@/js/services/traceability/paletizado/partidas'
import {
  callExistenciasXPaleParaJSON,
  callNumeroSerieOrigenXArticuloElaborado,
  callVolcadosXPuntoPaletXArtConfSegunTiposFamilia,
} from '@/js/services/traceability/procedimientos/datosOrigen'
import * as lectura from '@/js/services/traceability/volcado/lectura'
import { accepted, demoErp, existenciasDe, leerPale, payload } from './demoErp'

// The result is not needed here, but the call connects the wrappers and resets the data before
// each test.
demoErp()

const {
  callObteneElementoDeProduccionPorCodigoDeBarras: porBarras,
  callObteneElementoDeProduccionPorCodigoTag: porTag,
} = lectura
const unidad = (NumeroSerie: string, EstaEnExistencias: boolean) => ({
  TipoBusquedaEntidad: 0,
  UnidadContenedora: { NumeroSerie },
  EstaEnExistencias,
})
const partida = (Numero: number, EstaEnExistencias: boolean) => ({
  TipoBusquedaEntidad: 1,
  Partida: { Numero },
  EstaEnExistencias,
})

// The long code ends in serial number 21001, and "2000001195" in batch number 1195. Batch 1186 and
// pallet 20003 are still recognised, but as not in stock. In the search by batch code, "1186" gets
// code 600 with the batch id 186, whereas "P/1195" is simply accepted.
it.each([
  ['00384123450000021001', porBarras, unidad('21001', true)],
  ['2000001195', porBarras, partida(1195, true)],
  ['2000001186', porBarras, partida(1186, false)],
  ['nada', porBarras, { Valor: false }],
  ['5001', porTag, unidad('21001', true)],
  ['5002', porTag, partida(1196, true)],
  ['20003', lectura.callObteneElementoDeProduccionPorIdentificadorNumeroSerie, unidad('20003', false)],
  ['P/1195', lectura.callObteneElementoDeProduccionPorCodigoPartida, { Valor: true }],
  [
    '1186',
    lectura.callObteneElementoDeProduccionPorCodigoPartida,
    { Codigo: 600, TipoEntidad: 'Partida', IdEntidadCreada: 186 },
  ],
])('reads the code %s', async (codigo, leer, respuesta) => {
  expect(await leer(codigo)).toMatchObject(respuesta)
})

it('saves the good boxes and labels of a run, and hands back the others', async () => {
  const etiqueta = (texto: string): RegistroActividad => ({
    Id: 0,
    IdUnicoCodigoBarras: texto,
    ArticuloElaborado: {},
    ActividadProduccion: { Codigo: texto.slice(2, 5) },
    Trabajador: { Codigo: `${Number(texto.slice(5))}` },
  })
  const caja = (codigo: string, ...etiquetas: string[]): ArticuloElaborado => ({
    Id: 0,
    CodigoBarras: codigo,
    IdUnicoCodigoBarras: codigo,
    Producto: null,
    Envase: null,
    ArticuloRegistro: etiquetas.map(etiqueta),
  })
  // The first box is refused although its label is good. The second is good, but one of its two
  // labels names worker 999.
  const { Tag } = await callGuardarArticulosElaboradosRegistrosActividad((await leerPale('38419')).Id, [
    caja('4201000091', '800010000101'),
    caja('4201000001', '800010000101', '800010000999'),
  ])

  // A refused box comes back under ERROR_AE; a refused label comes under ERROR_RA with its box, so
  // the caller can tell where it belongs.
  expect(Tag).toMatchObject({
    ERROR_AE: [{ tag: { CodigoBarras: '4201000091' } }],
    ERROR_RA: [
      { tag: { IdUnicoCodigoBarras: '800010000999', ArticuloElaborado: { CodigoBarras: '4201000001' } } },
    ],
  })
  // One box with one label was saved, and worker code 101 has been resolved to the full worker.
  expect((await leerPale('38419')).ArticulosElaborados).toMatchObject([
    { ArticuloRegistro: [{ Trabajador: { Sujeto: { Nombre: 'Amparo' } } }] },
  ])
})

it('books a pallet on the origins that the operator gives', async () => {
  const { Id } = await leerPale('38422')
  const filas = [
    ...(await callNumeroSerieOrigenXArticuloElaborado(Id, 25)),
    ...(await callExistenciasXPaleParaJSON('20011', 101)),
  ]
  const [propuesta, leida] = filas.map(fila => fila.ArticuloNumeroSerie!.DatosOrigen![0]!.Partida)
  // These are the objects inside filas, so setting Cantidad here changes what the next call sends.
  leida!.Cantidad = 2
  // Refused while the proposed row still has its first amount. With 4 on that row and 2 on the
  // other the booking is accepted, and the finished pallet has the same split: 4 containers of
  // batch 1182 and 2 of 1181.
  expect((await callUpdateOriginDataOfAssignedBoxXSerialNumber(filas, Id)).Valor).toBe(false)
  propuesta!.Cantidad = 4
  await accepted(callUpdateOriginDataOfAssignedBoxXSerialNumber(filas, Id))

  await accepted(callFinalizarPaleEnUbicacion(25, 2, true, 0, false))
  expect((await existenciasDe('38422')).filter(([tipo]) => tipo === 'Envase')).toEqual([
    ['Envase', 4, 1182],
    ['Envase', 2, 1181],
  ])
})

it('lists the batches of an imported source pallet in one row', async () => {
  // Arrays must match in length, so this demands one row for pallet 20012 with exactly two
  // batches, not a row for each batch.
  expect(await callVolcadosXPuntoPaletXArtConfSegunTiposFamilia(106, 26)).toMatchObject([
    {
      TipoArticuloFamiliaConfeccion: 2,
      ArticuloNumeroSerie: { NumeroSerie: '20012', DatosOrigen: [] },
      MercanciaColaVolcado: [{}, {}],
    },
  ])
})

it('finds no origin for an order line that was taken out of use', async () => {
  // Asks the server anew on each call, since the state of the batch changes between the steps.
  const volcada = async () =>
    (await payload(callConsultaPartidasVolcadasSegunConsumo(51, new Date()))).find(
      ({ Partida }) => Partida?.Numero === 1190,
    )!
  const lineas = (await volcada()).Detalle!.map(({ LineaPedidoVenta }) => LineaPedidoVenta)
  await accepted(callIniciarPale(51, 5, 511, true))
  // Accepted while the batch is in use for both lines; the same call is refused further down,
  // which shows that the change in between is the cause.
  await accepted(callCalcularDatosOrigenPorPedidoFinPale(51, 511))

  await accepted(callGestionarFueraUsoColaVolcado(51, 190, true, lineas.slice(0, 1)))
  expect(await volcada()).toMatchObject({
    FueraUso: false,
    Detalle: [{ FueraUso: true }, { FueraUso: false }],
  })
  expect((await callCalcularDatosOrigenPorPedidoFinPale(51, 511)).Valor).toBe(false)
  // When the remaining line is taken out as well, the whole batch counts as out of use.
  await accepted(callGestionarFueraUsoColaVolcado(51, 190, true, lineas.slice(1)))
  expect((await volcada()).FueraUso).toBe(true)
})
