/*
 * Serves the pallet requests: lookup by code, labels, the recent list of a palletizing point,
 * deletion and weighing. Handlers find their records in the shared `datos` of the request and
 * change them in place, so a later request sees the result. The handler makers above the route
 * table take the parameter names, because the routes call the same value by different names.
 */
import type { UltimosPales } from '@tillora/common/traceability/paletizado'
import { paleDe, puntoDe, registroEn } from '../../../packing/buscar'
import { pesar } from '../../../packing/existencias'
import { eliminarPale, paleDisponible } from '../../../packing/pales'
import { comoPaleConfeccionado, comoUnidad, ultimosPales } from '../../../packing/respuestasPale'
import { aceptada, below, get, post, rechazada, type Peticion } from '../../../route'

/**
 * The code is compared as exact text, so a missing parameter finds no pallet with a code. The
 * three flags count as set only when the query says 'true'; absent or any other text means no.
 */
const leerPor =
  (campo: 'NumeroSerie' | 'CodigoBarrasPale', clave: string) =>
  ({ datos, query }: Peticion) => {
    const pale = datos.pales.find(pale => pale[campo] === query[clave])
    if (!pale) return rechazada(`No existe ningún palé con el código ${query[clave] ?? ''}.`)
    return aceptada(
      comoUnidad(datos, pale, {
        existencias: query.cargarExistencias === 'true',
        pedido: query.cargarDatosPedidoVentaDelPale === 'true',
        cajas: query.cargarArticulosElaborados === 'true',
      }),
    )
  }

const imprimir =
  (clave: string) =>
  ({ datos, numero }: Peticion) => {
    // The pallet is looked up first and its own `Id` is stored, not the raw parameter.
    datos.etiquetas.push({ idPale: paleDe(datos, numero(clave)).Id })
    return aceptada()
  }

export const rutasPales = [
  ...below('/api/Trazabilidad/Paletizado', [
    get('/ObtenePalePorCodigoDeBarras', leerPor('CodigoBarrasPale', 'codigoBarrasPale')),
    get('/PalePorNumeroDeSerie', leerPor('NumeroSerie', 'numeroDeserie')),
    get('/ImprimirEtiquetaPaleParaProcesoDePaletizado', imprimir('idNumeroSeriePale')),

    get('/UltimosPalesConfeccionadosYEnConfeccion', ({ datos, numero }) => {
      const { Id } = puntoDe(datos, numero('idPuntoPaletizado'))
      const registro = registroEn(datos, Id)
      const finalizados = ultimosPales(datos, Id, numero('numeroRegistrosMostrar'))
      // Rejected only when both lists would be empty. An open pallet with no finished ones, or the
      // reverse, is a normal answer with one empty list.
      if (!registro && !finalizados.length) return rechazada('El punto aún no tiene palés.')
      return aceptada<UltimosPales>({
        PalesEnCurso: registro ? [comoPaleConfeccionado(datos, paleDe(datos, registro.idPale))] : [],
        PalesFinalizados: finalizados.map(pale => comoPaleConfeccionado(datos, pale)),
      })
    }),

    get('/EliminarPaleConfeccionado', ({ datos, numero }) => {
      const pale = paleDisponible(datos, numero('idArticuloNumeroSerie'))
      eliminarPale(datos, pale)
      return aceptada({ NumeroSerie: pale.NumeroSerie })
    }),
  ]),

  ...below('/api/Produccion/PalletWeighing', [
    post('/PrintPalletLabel', imprimir('logisticUnitId')),

    post('/UpdatePalletWeight', ({ datos, numero }) => {
      const pale = paleDe(datos, numero('logisticUnitId'))
      if (!pale.Existencias.length) return rechazada(`El palé ${pale.NumeroSerie} no está en existencias.`)
      // Written as a negation so that NaN is rejected along with 0 and negatives; `<= 0` would let
      // NaN through to `pesar`.
      if (!(numero('grossWeight') > 0)) return rechazada('El peso bruto debe ser mayor que cero.')
      pesar(pale, numero('grossWeight'))
      return aceptada()
    }),
  ]),
]
