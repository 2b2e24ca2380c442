/*
 * Answers the planner's questions about stock on hand and about what planned work will still
 * consume. Stock lines are grouped into rows by article and location, and the family and material
 * procedures pick from those rows. Consumption goes the other way: planned pallets are turned into
 * weights and container counts, then added up by family or by packaging component. Nothing is
 * stored, so each call reflects the data as it stands.
 */
import type { CantidadPorArticulo } from '@tillora/common/production/existencias'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Datos } from '../../data'
import { todasLasExistencias } from '../../packing/almacen'
import { idsDe, lineaDelPunto, lineaPedidoDe, porId, redondear, sumar } from '../../packing/buscar'
import type { Procedimientos } from '../../procedure'
import { cantidadesDe, conUnidad } from './respuestas'

/** One row for each article and location. What has no location counts for every warehouse. */
function existenciasDe(datos: Datos, idAlmacen: number, interesa: (articulo: Articulo) => boolean) {
  const filas = new Map<string, CantidadPorArticulo & { Cantidad: number }>()
  for (const { linea, Ubicacion } of todasLasExistencias(datos)) {
    // An idAlmacen of 0 switches the warehouse test off.
    if (!interesa(linea.Articulo) || (idAlmacen && Ubicacion && Ubicacion.Almacen.Id !== idAlmacen)) continue
    // Stock without a location shares one key for its article, such as "12 undefined", and so ends
    // up in one row.
    const clave = `${linea.Articulo.Id} ${Ubicacion?.Id}`
    const fila = filas.get(clave) ?? {
      Id: linea.Id,
      Articulo: conUnidad(linea.Articulo),
      Ubicacion,
      Cantidad: 0,
    }
    // The row keeps the Id of the first stock line found for its key. Rounding at each addition
    // keeps floating-point remainders from building up.
    filas.set(clave, { ...fila, Cantidad: redondear(fila.Cantidad + linea.Cantidad) })
  }
  return [...filas.values()]
}

export const existenciasDeFamilia = (datos: Datos, idAlmacen: number, idFamilia: number | undefined) =>
  existenciasDe(datos, idAlmacen, ({ Familia }) => Familia?.Id === idFamilia)

/** What is planned on the warehouse's lines and still to be made. */
const enCurso = (datos: Datos, idAlmacen: number) =>
  datos.planificaciones
    .filter(({ idPunto }) => !idAlmacen || lineaDelPunto(datos, idPunto).Almacen?.Id === idAlmacen)
    .map(({ idLineaPedido, CantidadPalet }) => {
      const linea = lineaPedidoDe(datos, idLineaPedido)
      // The quantities are spread last, so they win over fields of the same name in the packaging.
      return { ...linea.envasado, ...cantidadesDe(datos, linea, CantidadPalet) }
    })

export const procedimientosExistencias: Procedimientos = {
  APPTILLORA_ExistenciasProductos: ({ datos, parametro }) =>
    idsDe(parametro('idsFamiliaArticulo')).flatMap(idFamilia => {
      const CantidadesPorArticulo = existenciasDeFamilia(datos, Number(parametro('idAlmacen')), idFamilia)
      const Cantidad = sumar(CantidadesPorArticulo, fila => fila.Cantidad)
      // A family whose total is 0 is left out of the answer rather than sent with a zero.
      return Cantidad ? { CantidadPorFamiliaArticulo: { Cantidad }, CantidadesPorArticulo } : []
    }),

  APPTILLORA_ExistenciasMateriales({ datos, parametro }) {
    const ids = idsDe(parametro('idsArticulo'))
    return existenciasDe(datos, Number(parametro('idAlmacen')), ({ Id }) => ids.includes(Id))
  },

  APPTILLORA_PendienteDeConsumirFamiliasPlanificacionesEnCurso({ datos, parametro }) {
    const pendientes = enCurso(datos, Number(parametro('idAlmacen')))
    return idsDe(parametro('idsFamiliaArticulo')).flatMap(id => {
      // Families are measured by the net weight of the planned pallets, unlike materials, which
      // are counted per container.
      const Cantidad = sumar(pendientes, ({ Articulo, PesoNeto }) =>
        Articulo.Familia?.Id === id ? PesoNeto : 0,
      )
      return Cantidad ? { Cantidad } : []
    })
  },

  APPTILLORA_PendienteDeConsumirMaterialesPlanificacionesEnCurso({ datos, parametro }) {
    // A component used twice per container, on a plan of 3 pallets of 40, gives 2 × 120 = 240. A
    // component without a quantity counts as 0, and a container without a composition adds
    // nothing.
    const usos = enCurso(datos, Number(parametro('idAlmacen'))).flatMap(({ Envase, NumeroEnvases }) =>
      (Envase.Composicion?.Componentes ?? []).map(({ Componente, Cantidad = 0 }) => ({
        Id: Componente.Id,
        cantidad: Cantidad * NumeroEnvases,
      })),
    )
    return idsDe(parametro('idsArticuloMaterial')).flatMap(Id => {
      const articulo = porId(datos.articulos, Id)
      const Cantidad = sumar(usos, uso => (uso.Id === Id ? uso.cantidad : 0))
      // Ids that match no article, or that no plan uses, are dropped.
      return articulo && Cantidad ? { Id, Articulo: conUnidad(articulo), Cantidad } : []
    })
  },
}
