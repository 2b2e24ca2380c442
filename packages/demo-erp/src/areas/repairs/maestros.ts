/*
 * Answers the lookups of the repairs screens by procedure name, and creates serial numbers. Most
 * procedures narrow a list from datos with filtrar and then apply a condition of their own. The
 * serial number searches and the check for duplicates share numerosSerie, so they agree on what
 * counts as the same number.
 */
import type { ArticuloNumeroSerie } from '@tillora/common/reparaciones'
import type { Datos } from '../../data'
import { porId, siguienteId } from '../../packing/buscar'
import { filtrar, type Procedimientos } from '../../procedure'
import { aceptada, post, rechazar } from '../../route'
import { tecnicoDe } from './partes'
import { existenciasAcumuladas } from './rutasArticulos'
import { ACTIVIDADES, TALLER } from './seeds'

/** 0 and the empty text match any. */
const numerosSerie = (datos: Datos, idArticulo: number, numero: string) =>
  datos.numerosSerie
    .filter(({ InfoProducto }) => !idArticulo || InfoProducto.Id === idArticulo)
    .filter(({ NumeroSerie }) => !numero || NumeroSerie.toUpperCase() === numero.toUpperCase())

export const procedimientos: Procedimientos = {
  // Only the name sent is put in lower case, so usuario has to be stored that way. An unknown user
  // gives an empty list, not a refusal.
  APPReparaciones_ObtenerTrabajadorXUsuario: ({ datos, parametro }) =>
    datos.tecnicos
      .filter(({ usuario }) => usuario === parametro('NombreUsuario').toLowerCase())
      .map(({ idTrabajador }) => tecnicoDe(datos, idTrabajador)),

  // Builds copies with the full name added, and leaves the stored clients as they are.
  APPReparaciones_ObtenerClientesXGrupoEmpresarial: ({ datos, parametro }) =>
    filtrar(datos.clientes, parametro('Filtro')).map(cliente => ({
      ...cliente,
      Sujeto: { ...cliente.Sujeto, NombreCompleto: cliente.Nombre },
    })),

  // The list of activities is shared with other areas, so it is cut down to those in ACTIVIDADES
  // of repairs.
  APPReparaciones_ObtenerActividadesProduccion: ({ datos, parametro }) =>
    filtrar(datos.actividades, parametro('Filtro')).filter(({ Id }) => porId(ACTIVIDADES, Id)),

  // Warehouse 0 stands for all of them, and an empty text counts as 0. With 3, only rows of
  // warehouse 3 stay.
  APPReparaciones_ObtenerAcumuladoExistencias: ({ datos, parametro }) =>
    filtrar(existenciasAcumuladas(datos), parametro('Filtro'), ({ Articulo }) => Articulo).filter(
      ({ Almacen }) => [0, Almacen.Id].includes(Number(parametro('IdAlmacen'))),
    ),

  APPTILLORA_ArticulosConPeticionNumeroSerieXComponente: ({ datos, parametro }) =>
    filtrar(datos.articulos, parametro('filtro')).filter(articulo => articulo.PeticionNumeroSerie),

  APPTILLORA_ArticuloNumeroSerieXArticuloXNS: ({ datos, parametro }) =>
    numerosSerie(datos, Number(parametro('idArticulo')), parametro('numeroSerie')),

  // A search by number also finds those of nobody, or one created on the spot could never be chosen.
  APPTILLORA_ObtenerNumerosSerieCliente: ({ datos, parametro }) =>
    numerosSerie(datos, Number(parametro('idArticulo')), parametro('numeroSerie')).filter(({ idCliente }) =>
      idCliente ? idCliente === Number(parametro('idCliente')) : parametro('numeroSerie'),
    ),
}

export const crearNumeroSerie = post<ArticuloNumeroSerie>(
  '/api/comun/CreateArticleSerialNumber',
  ({ datos, body: { NumeroSerie, ...body } }) => {
    const InfoProducto =
      porId(datos.articulos, body.InfoProducto?.Id ?? 0) ?? rechazar('El artículo no existe.')
    // Duplicates are looked for within the article and without regard to case: ab1 clashes with
    // AB1, but the same number may exist on another article.
    if (numerosSerie(datos, InfoProducto.Id, NumeroSerie).length) rechazar('El número de serie ya existe.')
    // Client 0 means that it belongs to nobody yet. The search by client still shows it when the
    // number itself is given.
    datos.numerosSerie.push({
      Id: siguienteId(datos),
      NumeroSerie,
      InfoProducto,
      idCliente: 0,
      idAlmacen: TALLER.Id,
    })
    return aceptada()
  },
)
