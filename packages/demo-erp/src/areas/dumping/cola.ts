/*
 * Serves what a dump point has dumped, as a queue, by lote or by family, and closes dumps that are
 * still active. The reads start from volcadosEn, narrow or group its dumps, and mostly pass them
 * through colaDe, which adds the recoveries as entries. The route and the procedure that close
 * dumps choose them differently but share finalizar, which writes FechaFin on the stored records.
 */
import { FECHA_VACIA } from '@tillora/common/entidad'
import type { LoteVolcado, ResumenFamiliaVolcada } from '@tillora/common/traceability/volcado'
import dayjs from 'dayjs'
import type { Datos } from '../../data'
import { idsDe, partidaDe, sumar } from '../../packing/buscar'
import { ahora } from '../../packing/fechas'
import type { Volcado } from '../../packing/tipos'
import { esActivo } from '../../packing/volcados'
import type { Procedimientos } from '../../procedure'
import { aceptada, below, get, post, rechazar } from '../../route'
import { colaDe, VOLCADO, volcadosEn } from './entradas'

const deLaFamilia = (datos: Datos, idPunto: number, idFamilia: number) =>
  volcadosEn(datos, idPunto).filter(
    ({ idPartida }) => partidaDe(datos, idPartida).Articulo?.Familia?.Id === idFamilia,
  )

/** Newest first. A lote is open while one of its dumps is active. */
function lotesDe(datos: Datos, idPunto: number): Required<LoteVolcado>[] {
  // The newest-first order matters twice below: the last of a lote's dumps gives its start and the
  // first gives its end. Neither can be missing, because a lote is found only through a dump that
  // carries it.
  const volcados = volcadosEn(datos, idPunto)
  // Keying by Lote.Id keeps one entry per lote, and dumps without a Lote drop out.
  const lotes = new Map(volcados.flatMap(({ Lote }) => (Lote ? [[Lote.Id, Lote]] : [])))
  return [...lotes.values()].map(Lote => {
    const suyos = volcados.filter(volcado => volcado.Lote?.Id === Lote.Id)
    return {
      Lote,
      FechaInicio: suyos.at(-1)!.FechaInicio,
      FechaFin: suyos.some(esActivo) ? FECHA_VACIA : suyos[0]!.FechaFin,
      ColasVolcado: colaDe(datos, suyos),
    }
  })
}

function finalizar(volcados: Volcado[]) {
  for (const volcado of volcados.filter(esActivo)) volcado.FechaFin = ahora()
}

/**
 * The queue is cut after recoveries are added, so a dump with two recoveries uses up three of
 * cantidad.
 */
export const rutasCola = below(VOLCADO, [
  get('/ColaDeVolcadoPorIdPuntoVolcado', ({ datos, numero }) =>
    aceptada(colaDe(datos, volcadosEn(datos, numero('idPuntoVolcado'))).slice(0, numero('cantidad'))),
  ),

  get('/ObtenerLotesVolcadosParaXPuntoVolcado', ({ datos, numero, query }) =>
    lotesDe(datos, numero('idPuntoVolcado'))
      .filter(({ FechaFin }) => FechaFin === FECHA_VACIA || dayjs(query.fechaJornada).isSame(FechaFin, 'day'))
      .map(lote => (query.obtenerColasVolcadoRelacionadas === 'true' ? lote : { ...lote, ColasVolcado: [] })),
  ),

  get('/ResumenDeVolcadosPorFamilia', ({ datos, numero }) =>
    aceptada(
      datos.familias.flatMap(({ Id, Nombre }): ResumenFamiliaVolcada[] => {
        const suyos = deLaFamilia(datos, numero('idPuntoVolcado'), Id)
        const CantidadEnvases = sumar(suyos, volcado => volcado.envases)
        const CantidadKilos = sumar(suyos, volcado => volcado.kilos)
        // A family with no dumps at the point gets no row. The sums use what is left after
        // recoveries.
        return suyos.length ? [{ Id, NombreFamilia: Nombre, CantidadEnvases, CantidadKilos }] : []
      }),
    ),
  ),

  get('/VolcadosDeUnaFamilia', ({ datos, numero }) =>
    aceptada(colaDe(datos, deLaFamilia(datos, numero('idPuntoVolcado'), numero('idFamilia')))),
  ),

  post('/FinalizarLotesActivosPuntoVolcado', ({ datos, query }) => {
    // Active dumps without a Lote are passed over here and stay active.
    const abiertos = idsDe(query.idsPuntosVolcado)
      .flatMap(id => volcadosEn(datos, id))
      .filter(volcado => volcado.Lote && esActivo(volcado))
    if (!abiertos.length) rechazar('El punto de volcado no tiene ningún lote abierto.')
    finalizar(abiertos)
    return aceptada()
  }),
])

export const procedimientosCola: Procedimientos = {
  APPTILLORA_PartidasActivasXPuntoVolcado({ datos, parametro }) {
    const activos = volcadosEn(datos, Number(parametro('idPuntoVolcado'))).filter(esActivo)
    // Filtering the partidas, not the dumps, returns a partida once even if several of its dumps
    // are active.
    return datos.partidas.filter(({ Id }) => activos.some(({ idPartida }) => idPartida === Id))
  },
  APPTILLORA_FinalizarPartidasActivas({ datos, parametro }) {
    const ids = idsDe(parametro('idsPartidas'))
    // No point is asked for, so the partidas' active dumps end wherever they were made.
    finalizar(datos.volcados.filter(({ idPartida }) => ids.includes(idPartida)))
    return []
  },
}
