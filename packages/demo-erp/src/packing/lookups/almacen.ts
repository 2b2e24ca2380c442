/*
 * Answers lookups of locations, warehouses, batches and pallets, each under a procedure name.
 * Parameters arrive as text; most lists are narrowed by the `filtro` text and some also by lists
 * of ids. The serial number search reads its filter by itself and looks only at pallets with
 * stock.
 */
import { filtrar, type Llamada, type Procedimientos } from '../../procedure'
import { idsDe } from '../buscar'
import { comoUnidad } from '../respuestasPale'

/** A list of ids that is empty, or holds only 0, lets everything through. */
function entre(lista: string) {
  // Zeros go before the length is tested: a list of 0 and 7 lets only 7 through.
  const ids = idsDe(lista).filter(Boolean)
  return (id: number) => !ids.length || ids.includes(id)
}

function ubicaciones({ datos, parametro }: Llamada) {
  const [delGrupo, delAlmacen] = [entre(parametro('idsGrupoEmpresarial')), entre(parametro('idsAlmacen'))]
  return filtrar(datos.ubicaciones, parametro('filtro')).filter(
    ({ Almacen }) => delGrupo(Almacen.IdGrupoEmpresarial) && delAlmacen(Almacen.Id),
  )
}

export const procedimientosAlmacen: Procedimientos = {
  APPTILLORA_Ubicaciones: ubicaciones,
  APPTILLORA_UbicacionesXIdGrupoEmpresarial: ubicaciones,
  APPTILLORA_UbicacionesXIdGrupoEmpresarialXAlmacen: ubicaciones,

  APPTILLORA_AlmacenesXIdGrupoEmpresarialXUbicacion({ datos, parametro }) {
    const delGrupo = entre(parametro('idsGrupoEmpresarial'))
    const ids = idsDe(parametro('idsUbicacion')).filter(Boolean)
    // One of the requested locations inside the warehouse is enough.
    const tieneUna = (id: number) =>
      datos.ubicaciones.some(({ Id, Almacen }) => Almacen.Id === id && ids.includes(Id))
    return filtrar(datos.almacenes, parametro('filtro')).filter(
      ({ Id, IdGrupoEmpresarial }) => delGrupo(IdGrupoEmpresarial) && (!ids.length || tieneUna(Id)),
    )
  },

  APPTILLORA_PartidasXFiltro: ({ datos, parametro }) =>
    filtrar(datos.partidas, parametro('filtro'), partida => ({
      Codigo: `${partida.Serie}/${partida.Numero}`,
      Nombre: `${partida.Articulo?.Nombre} ${partida.IdentificadorUnicoCodigoDeBarras}`,
      CodigoBarras: partida.IdentificadorUnicoCodigoDeBarras,
    })),

  APPTRAZABILIDAD_ArticulosNumerosSerie({ datos, parametro }) {
    // `numeroserie:barcode:123` becomes `barcode:123`, while `numeroserie:123` keeps its prefix
    // because of the lookahead.
    const filtro = parametro('filtro').replace(/^numeroserie:(?=barcode:)/, '')
    // The prefix is optional: `barcode:123` gives `barcode` and `123`, a bare `123` gives no
    // prefix and the whole text as `valor`.
    const [, prefijo, valor = ''] = /^(?:(\w+):)?(.*)$/s.exec(filtro) ?? []
    return datos.pales
      .filter(({ Existencias }) => Existencias.length)
      .filter(({ NumeroSerie, CodigoBarrasPale }) => {
        if (prefijo === 'barcode') return CodigoBarrasPale === valor
        // A serial number after its prefix must match whole. Without a prefix, with another one or
        // with no value, a part is enough, so an empty filter returns all pallets with stock.
        return prefijo === 'numeroserie' && valor ? NumeroSerie === valor : NumeroSerie.includes(valor)
      })
      .map(pale => comoUnidad(datos, pale, { existencias: false, pedido: false }))
  },
}
