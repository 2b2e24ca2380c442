/*
 * Answers which source pallets and batches went into a finished product, or could have. Each
 * procedure gathers a flat list of origins from a different place: the pallet in progress, one
 * scanned pallet, or the recent dumps of a point. porPale then turns that list into rows of the
 * same shape. An unknown pallet or product gives an empty list, not an error.
 */
import type { Articulo } from '@tillora/common/traceability/articulo'
import {
  FAMILIA_IMPORTACION,
  FAMILIA_NACIONAL,
  type VolcadosPorArticuloNumeroSerie,
} from '@tillora/common/traceability/pale'
import type { Casa } from '../../../packing/seeds'
import { cajasDelPale, paleDe, partidaDe, porId, registroDelPale } from '../../../packing/buscar'
import { haceMinutos } from '../../../packing/fechas'
import type { Origen } from '../../../packing/tipos'
import { sirvePara, volcadosDePunto, volcadosEnUso } from '../../../packing/volcados'
import type { Procedimientos } from '../../../procedure'

/** One row for each source pallet, with each of its batches once. */
function porPale(casa: Casa, producto: Articulo, origenes: Origen[], { elegidos = true } = {}) {
  // A product without a family is looked up as 0.
  const importado = casa.idsFamiliasImportacion.includes(producto.Familia?.Id ?? 0)
  const pales = new Map<number, Map<number, number>>()
  // Origins with idPale 0 are dropped. A batch repeated on the same pallet keeps its last quantity
  // and is not added up: 10 and then 5 gives 5.
  for (const { idPale, idPartida, envases } of origenes.filter(({ idPale }) => idPale))
    pales.set(idPale, (pales.get(idPale) ?? new Map()).set(idPartida, envases))

  return [...pales].map(([Id, envases]): VolcadosPorArticuloNumeroSerie => {
    const partidas = [...envases].map(([id, Cantidad]) => ({ ...partidaDe(casa, id), Cantidad }))
    const DatosOrigen = partidas.map(Partida => ({
      Id: Partida.Id,
      Partida,
      CantidadEnvases: Partida.Cantidad,
    }))
    // With elegidos false the batches are still offered in MercanciaColaVolcado, but DatosOrigen
    // stays empty, so none counts as chosen.
    return {
      Id,
      TipoArticuloFamiliaConfeccion: importado ? FAMILIA_IMPORTACION : FAMILIA_NACIONAL,
      ArticuloNumeroSerie: {
        Id,
        NumeroSerie: paleDe(casa, Id).NumeroSerie,
        DatosOrigen: elegidos ? DatosOrigen : [],
      },
      MercanciaColaVolcado: partidas.map(Partidas => ({ Partidas })),
    }
  })
}

export const procedimientosOrigenes: Procedimientos = {
  /** Until the operator has said otherwise, all the boxes are put down to the latest dump. */
  APPTRAZABILIDAD_NumeroSerieOrigenXArticuloElaborado({ datos, parametro }) {
    const registro = registroDelPale(datos, Number(parametro('IdArticuloNumeroSerie')))
    if (!registro) return []
    const { idPunto, idPale, envasado, origenes } = registro
    // The proposal puts the current box count on a single dump: with 12 boxes on the pallet it
    // says 12. It is worked out anew on each call and not stored, and an empty origenes list
    // brings it back.
    const propuesta = volcadosEnUso(datos, idPunto, envasado.Articulo)
      .slice(0, 1)
      .map(volcado => ({ ...volcado, envases: cajasDelPale(datos, idPale).length }))
    return porPale(datos, envasado.Articulo, origenes.length ? origenes : propuesta)
  },

  APPTRAZABILIDAD_ExistenciasXPaleParaJSON({ datos, parametro }) {
    const pale = datos.pales.find(({ NumeroSerie }) => NumeroSerie === parametro('numeroSerie'))
    const producto = porId(datos.articulos, Number(parametro('idArticuloConfeccionado')))
    if (!pale || !producto) return []
    // A pallet's batches come from what it still holds and from what has been dumped from it. The
    // same batch may appear in both, and porPale merges the two.
    const idsPartidas = [
      ...pale.Existencias.flatMap(({ Partida }) => Partida?.Id ?? []),
      ...datos.volcados.filter(({ idPale }) => idPale === pale.Id).map(({ idPartida }) => idPartida),
    ].filter(id => sirvePara(datos, id, producto))
    return porPale(
      datos,
      producto,
      idsPartidas.map(idPartida => ({ idPale: pale.Id, idPartida, envases: 0 })),
    )
  },

  APPTRAZABILIDAD_VolcadosXPuntoPaletXArtConfSegunTiposFamilia({ datos, parametro }) {
    const producto = porId(datos.articulos, Number(parametro('idArticuloConfeccionado')))
    if (!producto) return []
    // Days are turned into minutes: 2 days are 2 * 24 * 60 = 2880.
    const desde = haceMinutos(Number(parametro('numeroDiasConsulta')) * 24 * 60)
    // Quantities start at 0 because these dumps are candidates, not a share already assigned.
    const origenes = volcadosDePunto(datos, Number(parametro('idPuntoPaletizado')))
      .filter(({ FechaInicio, idPartida }) => FechaInicio >= desde && sirvePara(datos, idPartida, producto))
      .map(volcado => ({ ...volcado, envases: 0 }))
    return porPale(datos, producto, origenes, { elegidos: false })
  },
}
