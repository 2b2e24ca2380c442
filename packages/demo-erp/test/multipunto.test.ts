/*
 * Runs finishing and remaking of pallets from several batches at one point against the demo ERP,
 * and checks the effect on stock, batch totals and planning. Each call goes through the app's own
 * services, while the checks read back either through those services or straight from the data in
 * `erp`. The goods of a pallet come from `mercancia`, so batch, containers and kilos are the
 * figures to follow through a test.
 */
import type { MercanciaIncluidaEnPale } from '@tillora/common/traceability/paletizado'
import { ENVASADOS } from '@tillora/demo-erp/packing/seeds/confecciones'
import { UBICACIONES } from '@tillora/demo-erp/packing/seeds/ubicaciones'
import { puntoDe } from '@tillora/demo-erp/packing/buscar'
import { expect, it } from 'vitest'
import { callObtenerCapacidadEnvaseYProducto } from '@/js/services/traceability/paletizado/envasado'
import {
  callFinalizarPaleConInformacionDeExistencias as callFinalizar,
  callFinalizarPaleRetrabajoConInformacionDeExistencias as callRetrabajar,
} from '@/js/services/traceability/paletizado/finPale'
import { callObtenerExistenciasDeUnPaleParaRetrabajo } from '@/js/services/traceability/paletizado/pales'
import { accepted, demoErp, existenciasDe, partidaEn, payload, pedidosEn } from './demoErp'

const erp = demoErp()

/**
 * The batch's Id is its number less 1000, so 1192 gives Id 192. The location replaces the one
 * point 61 has, which makes the finished pallet's location traceable to the goods.
 */
const mercancia = (
  numero: number,
  CantidadEnvases: number,
  CantidadKilos: number,
  TipoEnvasado = ENVASADOS.madera,
): MercanciaIncluidaEnPale => ({
  LineaDeProduccion: { Id: 6 },
  PuntoDePaletizado: { ...puntoDe(erp.datos, 61), UbicacionPalesProducidos: UBICACIONES.camara2 },
  Partida: { Id: numero - 1000, Serie: 'P', Numero: numero },
  CantidadEnvases,
  CantidadKilos,
  TipoEnvasado,
  MovimientoDeRetrabajo: false,
})
const confeccionados = async (numero: number) => (await partidaEn(61, numero)).CantidadConfeccionada!

it('makes a pallet from the goods of two batches, and remakes it under the same number', async () => {
  // Batch 1192 is compared with its earlier total, whereas 1194 is expected to start from 0.
  const antes = await confeccionados(1192)
  const pale = await payload(
    callFinalizar(61, 301, 184, 611, [mercancia(1192, 40, 492), mercancia(1194, 24, 295.2)], true),
  )
  expect(pale.Ubicacion?.Codigo).toBe('CAM-2')
  // Each batch leaves a product row and a container row; the pallet itself is one row without a
  // batch.
  expect(await existenciasDe(pale.NumeroSerie)).toEqual([
    ['Producto', 492, 1192],
    ['Envase', 40, 1192],
    ['Producto', 295.2, 1194],
    ['Envase', 24, 1194],
    ['Palet', 1, undefined],
  ])
  expect([await confeccionados(1192), await confeccionados(1194)]).toEqual([antes + 492, 295.2])
  expect(await pedidosEn(61)).toMatchObject([{ CantidadPalet: 2 }])

  await accepted(callObtenerExistenciasDeUnPaleParaRetrabajo(pale.Id))
  // Remaking replaces the old contents: 1192 ends at its earlier total plus 615, not plus 492 and
  // 615, and 1194 drops back to 0. The planned count stays at 2 because it is still the same
  // pallet.
  const rehecho = await payload(callRetrabajar(61, pale.Id, [mercancia(1192, 50, 615)], false))
  expect(rehecho).toMatchObject({ Id: pale.Id, NumeroSerie: pale.NumeroSerie, CantidadEnvases: 50 })
  expect([await confeccionados(1192), await confeccionados(1194)]).toEqual([antes + 615, 0])
  expect(await pedidosEn(61)).toMatchObject([{ CantidadPalet: 2, MensajesInformacion: [] }])
})

it('makes no pallet of no goods, of a forbidden mix, or before the question on reserved pallets', async () => {
  const pales = erp.datos.pales.length
  const mandarina = mercancia(1193, 10, 104, ENVASADOS.clemenvilla)
  expect((await callFinalizar(61, 301, 0, 0, [], false)).Valor).toBe(false)
  expect((await callFinalizar(63, 301, 0, 0, [mercancia(1192, 1, 12.5), mandarina], false)).Valor).toBe(false)
  // With the last argument true the answer is the question, code '301', and no pallet; the same
  // call with false further down goes through.
  expect((await callFinalizar(62, 302, 190, 621, [mandarina], true)).Codigo).toBe('301')
  expect(erp.datos.pales).toHaveLength(pales)

  await accepted(callFinalizar(62, 302, 190, 621, [mandarina], false))
  expect(await pedidosEn(62)).toMatchObject([{ CantidadPalet: 1 }])
})

it.each([
  ["the order line's", 101, 611, '12,3'],
  ["the product's", 101, 0, '12,5'],
  ["the container's", 103, 0, '11,3'],
])('gives %s kilos per container', async (_, idProducto, idLineaPedido, kilos) => {
  expect((await callObtenerCapacidadEnvaseYProducto(idProducto, 204, idLineaPedido)).Mensaje).toBe(kilos)
})
