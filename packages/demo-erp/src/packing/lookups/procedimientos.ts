/*
 * Answers procedures on the user's production lines, articles, families, worker cards, brands and
 * packings. Each reads its parameters as text and returns a list of rows, even where one row at
 * most is expected. Only the card lookup refuses when nothing is found; the others give an empty
 * list.
 */
import type { UsuarioLineaProduccion } from '@tillora/common/traceability/linea'
import { articulosDeTipo, familiasDeFinca, fichaDe, idsDe, lineaPorDefecto, porId } from '../buscar'
import { filtrar, type Procedimientos } from '../../procedure'
import { rechazar } from '../../route'

export const procedimientosMaestros: Procedimientos = {
  // Every production line gets a row, whether or not the user has settings for it.
  APPTILLORA_UsuarioLineaProduccionXUsuario: ({ datos, usuario }) =>
    datos.lineas.map((linea): UsuarioLineaProduccion => {
      const puntos = linea.PuntosDeVolcado ?? []
      // Without settings of the user for this line, the first dump point is the default and
      // confirmation is on. A line with no points ends up with id 0 and a null default point.
      const { idPuntoVolcado = puntos[0]?.Id ?? 0, confirmacion = true } =
        datos.lineasPorDefecto.find(fila => fila.usuario === usuario && fila.idLinea === linea.Id) ?? {}
      return {
        Id: linea.Id,
        LineaProduccion: linea,
        LineaPorDefecto: linea === lineaPorDefecto(datos, usuario),
        PuntoVolcadoDefecto: porId(puntos, idPuntoVolcado) ?? null,
        ConfirmacionPreviaVolcado: confirmacion,
      }
    }),
  // As with the batches, what is scanned comes without a prefix of its own.
  APPTILLORA_ArticulosXTipoArticulo: ({ datos, parametro }) =>
    filtrar(articulosDeTipo(datos, parametro('tipoArticulo')), parametro('filtro'), articulo => ({
      ...articulo,
      Nombre: [articulo.Nombre, ...(articulo.CodigosBarras ?? []).map(({ Codigo }) => Codigo)].join(' '),
    })),
  APPTILLORA_FamiliasArticuloXIdGrupoEmpresarialXArticulo({ datos, parametro }) {
    // Unknown articles and those without a family add nothing. If none adds a family, the list
    // stays empty and the filter below lets all families through.
    const suyas = idsDe(parametro('idsArticulo')).flatMap(id => porId(datos.articulos, id)?.Familia?.Id ?? [])
    return filtrar(datos.familias, parametro('filtro')).filter(
      ({ Id }) => !suyas.length || suyas.includes(Id),
    )
  },
  ObtenerTrabajadorXTarjetaAsociadaRFIDNFC({ datos, parametro }) {
    const deTarjeta = datos.tarjetasTrabajador.find(({ tarjeta }) => tarjeta === parametro('CodigoTarjeta'))
    // An unknown card searches for id 0, so it ends in the same refusal as a card whose worker is
    // not in the list.
    return [porId(datos.trabajadores, deTarjeta?.idTrabajador ?? 0) ?? rechazar('La tarjeta no es de nadie.')]
  },
  APPTILLORA_FamiliasArticuloXFincaCultivoActivo: ({ datos, parametro }) =>
    familiasDeFinca(datos, Number(parametro('idFinca'))),
  APPTILLORA_MarcasXIdGrupoEmpresarial: ({ datos, parametro }) => filtrar(datos.marcas, parametro('filtro')),
  // Generic packings suit every client, so they are added to the client's own.
  APPTillora_ConfeccionesXClientes: ({ datos, parametro }) =>
    datos.confecciones.filter(
      ({ Generica, Cliente }) => Generica || Cliente?.Id === Number(parametro('IdCliente')),
    ),
  APPTRAZABILIDAD_ObtenerNumeroEtiquetasTrabajadorXEnvase({ datos, parametro }) {
    // The count is sent as text in a single row; a missing record or a count of 0 gives no row.
    const etiquetas = fichaDe(datos, Number(parametro('Id_Envase')))?.etiquetas
    return etiquetas ? [{ Valor: `${etiquetas}` }] : []
  },
}
