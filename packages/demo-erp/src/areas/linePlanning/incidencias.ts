/*
 * Lists the planning incidents of a production line and settles them. Settling removes the
 * incident, changes the pallets of the order line and passes the same change to the chosen
 * production line. A call first checks all its entries and only then changes data.
 */
import { TipoIncidenciaPlanificacionLineaPedidoVenta as Tipo } from '@tillora/common/traceability/enumeradosTA'
import type { GestionIncidenciaPlanificacionLineaPedidoVenta as Resolucion } from '@tillora/common/traceability/planificacion'
import { lineaDe, lineaPedidoDe, quitar } from '../../packing/buscar'
import { asignar, idParteDe } from '../../packing/planificacion'
import { comoLineaPedidoVenta } from '../../packing/respuestasPedido'
import { aceptada, below, get, post, rechazar } from '../../route'

/** The order line changes when its incident is settled. */
export interface Incidencia {
  /**
   * The line under which the incident is listed; the pallets may be settled on another one.
   */
  idLinea: number
  idLineaPedido: number
  Tipo: number
  /**
   * Compared as it is with the CantidadPales sent back. The sign is applied on settling, according
   * to the type.
   */
  pales: number
  Mensaje: string
}

export const rutasIncidencias = below('/api/Produccion/GestionPedidos', [
  get('/IncidenciasPlanificacion', ({ datos, numero }) =>
    aceptada(
      datos.incidenciasPlanificacion
        .filter(({ idLinea }) => idLinea === numero('idLineaProduccion'))
        .map(({ idLinea, idLineaPedido, Tipo, pales, Mensaje }) => {
          // Within this callback Tipo is the incident's own number and hides the imported
          // enumeration.
          const linea = lineaPedidoDe(datos, idLineaPedido)
          return {
            Tipo,
            Mensaje,
            LineaPedidoVenta: comoLineaPedidoVenta(datos, linea),
            ParteProduccion: linea.idOrdenProduccion ? { Id: idParteDe(linea, idLinea) } : null,
            LineasProduccion: datos.lineas.filter(({ PuntosDePaletizado }) => PuntosDePaletizado?.length),
            CantidadPalesPendientesAsignar: pales,
          }
        }),
    ),
  ),

  post<Resolucion[]>('/GestionarIncidenciasPlanificacionLineaPedidoVenta', ({ datos, body }) => {
    // Nothing is changed in this pass, so a rejection in any entry leaves all incidents and order
    // lines as they were.
    const cambios = body.map(({ LineaPedidoVenta, TipoIncidencia, CantidadPales, LineaProduccion }) => {
      const linea = lineaPedidoDe(datos, LineaPedidoVenta.Id)
      const idLinea = lineaDe(datos, LineaProduccion.Id).Id
      const iguales = datos.incidenciasPlanificacion.filter(
        fila => fila.idLineaPedido === linea.Id && fila.Tipo === TipoIncidencia,
      )
      // An incident with the same number of pallets is preferred; failing that, the first of that
      // order line and type is taken.
      const incidencia =
        iguales.find(fila => fila.pales === CantidadPales) ??
        iguales[0] ??
        rechazar('La incidencia ya está resuelta.')
      const pales = TipoIncidencia === Tipo.DISMINUCION ? -CantidadPales : CantidadPales
      const pendientes = datos.asignaciones.find(
        fila => fila.idLineaPedido === linea.Id && fila.idLinea === idLinea,
      )
      // A decrease of 3 becomes -3: with 3 pallets pending on the line it passes, with 2 it is
      // rejected. An increase passes even if the line has none pending.
      if ((pendientes?.pales ?? 0) + pales < 0)
        rechazar('La línea no tiene tantos palés pendientes de ese pedido.')
      return { incidencia, linea, idLinea, pales }
    })
    for (const { incidencia, linea, idLinea, pales } of cambios) {
      // The order's total and the line's assignment receive the same signed number, so that they
      // move together.
      quitar(datos.incidenciasPlanificacion, incidencia)
      linea.pales += pales
      asignar(datos, linea.Id, idLinea, pales)
    }
    return { Valor: true, Mensaje: 'Incidencia resuelta.' }
  }),
])
