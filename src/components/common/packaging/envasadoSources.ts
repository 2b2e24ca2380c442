/*
 * Supplies the records that the packaging fields search, in sets of calls that share one shape.
 * `generalSources` searches by code or family, `environmentSources` by the company or enterprise
 * group of `entorno()`, and `lineaSources` lays a farm's own calls over the set that it is given.
 * The environment is read at each call, so a change of it counts from the next search on.
 */
import { TipoArticulo } from '@tillora/common/enums'
import { cargaDe } from '@tillora/common/respuesta'
import type { Articulo, FamiliaArticulo, Marca } from '@tillora/common/traceability/articulo'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import { recordsContaining } from '@/components/common/search/searchRecords'
import type { SearchReply } from '@/components/common/search/searchTypes'
import {
  callObtenerArticulos,
  callObtenerArticulosMateriaPrimaDeUnaFamilia,
  callObtenerEnvasesParaRecoleccion,
  callObtenerFamiliasDeArticulos,
  callObtenerFamiliasDeArticulosRecoleccion,
  callObtenerMarcas,
  callObtenerPaletsParaRecoleccion,
} from '@/js/services/traceability/articulos'
import {
  callArticulosXTipoArticulo,
  callFamiliasArticuloXIdGrupoEmpresarialXArticulo,
  callMarcasXIdGrupoEmpresarial,
} from '@/js/services/traceability/procedimientos/maestros'
import { entorno } from '@/js/stores/entorno'

/** Where each packaging field looks. Without a code it wants the whole list. */
export interface EnvasadoSources {
  Familia: (codigo?: string) => Promise<SearchReply<FamiliaArticulo>>
  Articulo: (codigo?: string, familia?: FamiliaArticulo | null) => Promise<SearchReply<Articulo>>
  Pale: (codigo?: string) => Promise<SearchReply<Articulo>>
  Envase: (codigo?: string) => Promise<SearchReply<Articulo>>
  Marca: (codigo?: string) => Promise<SearchReply<Marca>>
}

/** The ERP gives the whole family, which may have a thousand products. */
async function articulosDeFamilia({ Id }: FamiliaArticulo, typed = '') {
  const reply = await callObtenerArticulosMateriaPrimaDeUnaFamilia(Id)
  // The call takes only the family, so what was typed is applied here. A reply without `Valor` is
  // not searched and goes back as it came.
  const matches = reply.Valor && recordsContaining(cargaDe(reply) ?? [], ['Codigo', 'Nombre'], typed)
  // When nothing matches, the reply itself is given and not an empty list, so the caller gets the
  // whole family.
  return matches && matches.length ? matches : reply
}

export const generalSources: EnvasadoSources = {
  Familia: codigoFamilia => callObtenerFamiliasDeArticulos({ codigoFamilia }),
  // With a family the code narrows that family's products here; without one the code goes to the
  // ERP.
  Articulo: (codigoArticulo, familia) =>
    familia
      ? articulosDeFamilia(familia, codigoArticulo)
      : callObtenerArticulos({ tipoArticulo: TipoArticulo.Producto, codigoArticulo }),
  Pale: codigoArticulo => callObtenerArticulos({ tipoArticulo: TipoArticulo.Palet, codigoArticulo }),
  Envase: codigoArticulo => callObtenerArticulos({ tipoArticulo: TipoArticulo.Envase, codigoArticulo }),
  Marca: codigoMarca => callObtenerMarcas({ codigoMarca }),
}

/**
 * Without a code the call still gets the bare prefix `q:`.
 */
const empresaArticulos = (tipo: TipoArticulo, codigo = '') =>
  callArticulosXTipoArticulo(`q:${codigo}`, tipo, entorno()?.Empresa?.Id)

/** Only what the user's company and enterprise group work with. */
export const environmentSources: EnvasadoSources = {
  Familia: (codigo = '') =>
    callFamiliasArticuloXIdGrupoEmpresarialXArticulo(`q:${codigo}`, entorno()?.GrupoEmpresarial?.Id),
  // The call knows nothing of families, so the filter runs on its result. Without a family every
  // article passes; with one, an article that has no family drops out.
  Articulo: async (codigo, familia) =>
    (await empresaArticulos(TipoArticulo.Producto, codigo)).filter(
      ({ Familia }) => !familia || Familia?.Id === familia.Id,
    ),
  Pale: codigo => empresaArticulos(TipoArticulo.Palet, codigo),
  Envase: codigo => empresaArticulos(TipoArticulo.Envase, codigo),
  Marca: (codigo = '') => callMarcasXIdGrupoEmpresarial(`q:${codigo}`, entorno()?.GrupoEmpresarial?.Id),
}

/** A line that packs a farm's harvest has families, containers and pallet types of its own. */
export function lineaSources(linea: LineaProduccion | null, usual: EnvasadoSources): EnvasadoSources {
  // No line, or one without a farm, gets the very object that was passed in.
  const idFinca = linea?.Id_FincaRelacionada
  if (!idFinca) return usual
  // `Articulo` and `Marca` are not replaced and go on looking where `usual` does.
  return {
    ...usual,
    // Of the three calls only this one is given the farm.
    Familia: codigo => callObtenerFamiliasDeArticulosRecoleccion(0, codigo, idFinca),
    Pale: codigo => callObtenerPaletsParaRecoleccion(0, codigo),
    Envase: codigo => callObtenerEnvasesParaRecoleccion(0, codigo),
  }
}
