/*
 * Moves pallets to another location, either a list of them at once or a batch of moves kept
 * pending. Both routes go through mover, which turns a refusal into a result for that pallet, so
 * one bad move does not stop the next.
 */
import type {
  MovimientoPendiente,
  ReferenciaPale,
  ResultadoCambioUbicacion,
} from '@tillora/common/traceability/ubicacion'
import type { Datos } from '../../data'
import { moverPale } from '../../packing/almacen'
import { idsDe, paleDe, ubicacionDe } from '../../packing/buscar'
import { aceptada, below, get, post, rechazada, rechazar, veredictoDe } from '../../route'

/**
 * A closed location is refused with its own reason before it is looked up.
 */
function destinoDe(datos: Datos, id: number) {
  const cierre = datos.ubicacionesCerradas.find(({ idUbicacion }) => idUbicacion === id)
  return cierre ? rechazar(cierre.motivo) : ubicacionDe(datos, id)
}

/** The result names a pallet that does not exist as it was asked for. */
function mover(datos: Datos, leido: ReferenciaPale, idUbicacion: number): ResultadoCambioUbicacion {
  // The serial number decides when there is one, and the barcode is used otherwise.
  const pale = datos.pales.find(pale =>
    leido.NumeroSerie
      ? pale.NumeroSerie === leido.NumeroSerie
      : pale.CodigoBarrasPale === leido.CodigoBarrasPale,
  )
  // Both refusals must arise inside this callback to end up in the result.
  const { valor, mensaje } = veredictoDe(() =>
    moverPale(datos, pale ?? rechazar('El palé no existe.'), destinoDe(datos, idUbicacion)),
  )
  const { NumeroSerie, CodigoBarrasPale } = pale ?? leido
  return {
    UnidadLogistica: { NumeroSerie, CodigoBarrasPale },
    UbicacionDestino: valor ? pale?.Ubicacion : null,
    Resultado: valor,
    Mensaje: mensaje ?? '',
  }
}

export const rutasUbicaciones = below('/api/Almacen/Ubicaciones', [
  get('/CambiarUbicacion', ({ datos, query, numero }) => {
    // Looked up before the moves, so a bad destination or pallet refuses the whole request.
    const destino = destinoDe(datos, numero('idUbicacionDestino'))
    const pales = idsDe(query.idsArticulosNumerosSerie).map(id => paleDe(datos, id))
    return aceptada(pales.map(pale => mover(datos, pale, destino.Id)))
  }),

  post<MovimientoPendiente[]>('/SincronizarMovimientosCambioUbicacion', ({ datos, body }) => {
    const resultados = body.map(({ ElementoMover, UbicacionDestino }) =>
      mover(datos, ElementoMover, UbicacionDestino.Id),
    )
    // One refused move among several sends back the results of all.
    return resultados.every(({ Resultado }) => Resultado) ? aceptada() : rechazada(JSON.stringify(resultados))
  }),
])
