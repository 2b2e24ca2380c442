/*
 * Lets a client create boxes on a line, delete them, put them on pallets and take them off again,
 * and list them with their batches. What can be done to a box depends on its idPale: deletion and
 * allocation accept only boxes that are on no pallet.
 */
import type { CajaDeLinea } from '@tillora/common/production/cajasDeLinea'
import type { Datos } from '../../data'
import { articuloDe, cajasDelPale, lineaDe, paleDe, porId, quitar } from '../../packing/buscar'
import { cajaDe } from '../../packing/cajas'
import type { Procedimientos } from '../../procedure'
import { aceptada, below, del, invalida, lowerCase, post, rechazar, valida } from '../../route'
import { asignarCaja, comoCajaDeLinea, crearCaja } from './cajas'

/**
 * A box that is already on a pallet counts as not found, just like one that does not exist.
 */
const pendienteDe = ({ cajas }: Datos, { Id }: CajaDeLinea) =>
  cajas.find(caja => caja.Id === Id && !caja.idPale)

export const rutasCajasDeLinea = below('/api/Produccion', [
  // The stand-in's pallets in progress need no generating.
  post<{ Id: number }>(
    '/GenerarRegistrosProduccion',
    ({ datos, body }) => lineaDe(datos, body.Id) && aceptada(),
  ),

  lowerCase(
    post<CajaDeLinea[]>('/IndividualProduction/ElaboratedArticles', ({ datos, body }) => {
      // Every row is resolved before the first box is created, so an unknown worker rejects the
      // call without leaving half of the boxes behind.
      const nuevas = body.map(({ Producto, Envase, LineaProduccion, Trabajadores, UsuarioCreacion }) => ({
        Producto: articuloDe(datos, Producto?.Id ?? 0, 'Producto'),
        Envase: articuloDe(datos, Envase?.Id ?? 0, 'Envase'),
        idLinea: lineaDe(datos, LineaProduccion?.Id ?? 0).Id,
        Trabajadores: Trabajadores?.map(
          fila => porId(datos.trabajadores, fila?.Id ?? 0) ?? rechazar('El trabajador no existe.'),
        ),
        UsuarioCreacion,
      }))
      for (const nueva of nuevas) crearCaja(datos, nueva)
      return valida()
    }),
  ),

  del<CajaDeLinea[]>('/IndividualProduction/ElaboratedArticles', ({ datos, body }) => {
    // Boxes are handled one by one and sorted by outcome. If the same box is sent twice, the first
    // goes to OK and the second to ERROR.
    const Tag = { OK: [] as CajaDeLinea[], ERROR: [] as CajaDeLinea[] }
    for (const enviada of body) {
      const caja = pendienteDe(datos, enviada)
      if (caja) quitar(datos.cajas, caja)
      Tag[caja ? 'OK' : 'ERROR'].push(enviada)
    }
    return { Tag }
  }),

  lowerCase(
    post<CajaDeLinea[]>(
      '/IndividualProduction/ExecuteAllocationOfTheElementsManufactured',
      ({ datos, body }) => {
        // This filter also changes data: each box that it keeps has been put on its pallet by
        // then.
        const tag = body.filter(enviada => {
          const caja = pendienteDe(datos, enviada)
          return caja && asignarCaja(datos, caja)
        })
        // If 2 of 3 boxes found room, the reply is invalid, but its tag lists those 2 and they
        // stay on their pallets. An empty body is invalid as well.
        return tag.length && tag.length === body.length
          ? valida(tag)
          : { ...invalida('No hay sitio en ningún palé.'), tag }
      },
    ),
  ),

  del(
    '/IndividualProduction/RemoveElementAssociationManufacturedFromAPalletUpdateDataOrigen',
    ({ datos, query }) => {
      const caja = cajaDe(datos, query.manufacturedArticleCode)
      if (!caja.idPale) rechazar('La caja no está en ningún palé.')
      // Back at 0 the box is pending, so it can be allocated or deleted again.
      caja.idPale = 0
      return aceptada()
    },
  ),
])

export const procedimientosCajas: Procedimientos = {
  // Only '1' in asignados asks for the boxes on pallets; any other value gives the pending ones.
  APPTILLORA_ArticulosElaboradosXLineaProduccion: ({ datos, parametro }) =>
    datos.cajas
      .filter(
        ({ idLinea, idPale }) =>
          `${idLinea}` === parametro('idLineaProduccion') && !!idPale === (parametro('asignados') === '1'),
      )
      .map(caja => comoCajaDeLinea(datos, caja)),

  // Those of its stock and those of its boxes.
  APPTILLORA_PartidasXArticuloNumeroSerie({ datos, parametro }) {
    const pale = paleDe(datos, Number(parametro('idArticuloNumeroSerie')))
    const deLasCajas = cajasDelPale(datos, pale.Id).flatMap(caja => caja.DatosPartidaOrigen ?? [])
    // The set removes repeats, so a batch found both in stock and in boxes is returned once. Rows
    // without a batch add undefined, which matches no id.
    const ids = new Set(
      [...pale.Existencias, ...deLasCajas.map(fila => fila.ArticuloPartida)].map(fila => fila?.Partida?.Id),
    )
    return datos.partidas.filter(({ Id }) => ids.has(Id))
  },
}
