/*
 * Serves the put-away of purchased goods, from the lists to the moves. `comoLista` turns a stored
 * list into the answer that the caller sees, adding what is already placed and what still lies in
 * the reception. `rutaUbicar` moves goods out of that reception and then notes them on the line,
 * and both sides work out the placed quantity from the same `posicionada` entries.
 */
import { OrigenLista, type ListaDeUbicaciones } from '@tillora/common/warehouse/listas'
import type { Datos } from '../../data'
import { moverExistencia } from '../../packing/almacen'
import { porId, redondear, sumar } from '../../packing/buscar'
import { filtrar, type Procedimientos } from '../../procedure'
import { post, rechazar } from '../../route'
import { acumulados, anidadas, destinoDe, ubicacionPorDefecto } from './existencias'
import type { LineaAUbicar, ListaAUbicar } from './records'

const posicionada = (linea: LineaAUbicar) => sumar(linea.posicionada, ({ Cantidad }) => Cantidad)

/**
 * Matches by article and place only, so goods of the same article that wait for another list show
 * up here too.
 */
const enRecepcion = (datos: Datos, { idRecepcion }: ListaAUbicar, { Articulo }: LineaAUbicar) =>
  acumulados(
    datos,
    ({ linea, Ubicacion }) => linea.Articulo.Id === Articulo.Id && Ubicacion?.Id === idRecepcion,
  )

function comoLista(datos: Datos, lista: ListaAUbicar): ListaDeUbicaciones {
  // A list with `idAlbaran` 0 finds no delivery note and is sent with origin `Ninguno`.
  const albaran = porId(datos.albaranesCompra, lista.idAlbaran) ?? null
  return {
    Serie: lista.Serie,
    Numero: lista.Numero,
    TipoDocumentoOrigen: albaran ? OrigenLista.AlbaranCompra : OrigenLista.Ninguno,
    DocumentoOrigen: albaran,
    Lineas: lista.lineas.map(linea => ({
      Id: linea.Id,
      Articulo: linea.Articulo,
      Ubicacion: linea.Ubicacion,
      CantidadPosicionar: linea.CantidadPosicionar,
      CantidadPosicionada: posicionada(linea),
      MercanciaPosicionada: linea.posicionada.map(fila => ({
        ...fila,
        UbicacionDefectoArticulo: ubicacionPorDefecto(datos, linea.Articulo.Id, fila.Ubicacion),
      })),
      AcumuladoExistencias: anidadas(enRecepcion(datos, lista, linea)),
    })),
  }
}

export const procedimientosCompras: Procedimientos = {
  APPTILLORA_AlbaranesCompra: ({ datos, parametro }) => filtrar(datos.albaranesCompra, parametro('filtro')),

  APPTILLORA_ListaDeUbicaciones({ datos, parametro }) {
    // For a delivery note the id is that of the note, and all its lists come back; otherwise it is
    // the list's own.
    const clave = Number(parametro('tipoDocumento')) === OrigenLista.AlbaranCompra ? 'idAlbaran' : 'Id'
    return datos.listasAUbicar
      .filter(lista => lista[clave] === Number(parametro('idDocumento')))
      .map(lista => comoLista(datos, lista))
  },
}

export const rutaUbicar = post(
  '/UbicacionesCompras/ActualizarCantidadMercanciaListaUbicaciones',
  ({ datos, numero, query }) => {
    const [idLinea, cantidad] = [numero('idMercanciaListaUbicaciones'), numero('cantidad')]
    const lista =
      datos.listasAUbicar.find(({ lineas }) => porId(lineas, idLinea)) ?? rechazar('La línea no existe.')
    const linea = porId(lista.lineas, idLinea)!
    const destino = destinoDe(datos, numero('idUbicacionDestino'))
    // Rounded because plain subtraction leaves residues: 10.1 - 10 gives 0.09999999999999964, and
    // the last 0.1 would be refused.
    const quedan = redondear(linea.CantidadPosicionar - posicionada(linea))
    if (cantidad > quedan) rechazar(`Solo quedan ${quedan} por ubicar.`)
    const existencia =
      enRecepcion(datos, lista, linea).find(({ NumeroSerie }) => NumeroSerie === (query.numeroSerie ?? '')) ??
      rechazar('La mercancía ya no está en la recepción.')

    // Moved before it is noted, so a move that fails leaves the line as it was.
    moverExistencia(datos, existencia.Id, cantidad, destino)
    // A second placing in the same location adds to its entry: 10 and then 14 become one entry of
    // 24.
    const anterior = linea.posicionada.find(({ Ubicacion }) => Ubicacion.Id === destino.Id)
    if (anterior) anterior.Cantidad = redondear(anterior.Cantidad + cantidad)
    else linea.posicionada.push({ Ubicacion: destino, Cantidad: cantidad })

    // Goods placed away from the article's default location in that warehouse are still accepted,
    // but with the message 'Sobrestock'. Without a default there is no message.
    const porDefecto = ubicacionPorDefecto(datos, linea.Articulo.Id, destino)
    return { Valor: true, Mensaje: porDefecto && porDefecto.Id !== destino.Id ? 'Sobrestock' : null }
  },
)
