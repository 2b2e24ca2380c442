import type { Existencia, UnidadContenedora } from '@tillora/common/traceability/pale'
import type { Partida } from '@tillora/common/traceability/partida'
import { sumar } from './buscar'
import { existenciasDe } from './existencias'
import { comoUnidad } from './respuestasPale'
import type { Casa } from './seeds'
import type { Pale } from './tipos'

// The reads for dumping list the merchandise alone, without the lines of containers and pallet type.

const lineasParaVolcar = (pale: Pale): Existencia[] =>
  existenciasDe(pale, 'Producto').map(linea => ({
    ...linea,
    Id: 0, // A line is known by its batch.
    Cajas: linea.CantidadEnvases ?? 0,
    PesoNeto: linea.Cantidad,
    NumeroSerie: pale.NumeroSerie,
    IdUnidadLogistica: pale.Id,
  }))

export const comoUnidadParaVolcar = (casa: Casa, pale: Pale): UnidadContenedora => ({
  ...comoUnidad(casa, pale),
  Existencias: lineasParaVolcar(pale),
  DatosOrigen: pale.DatosOrigen,
})

/** With what is left of it on the pallets in which it came in. */
export function comoPartidaParaVolcar({ pales }: Casa, partida: Partida) {
  const Existencias = pales
    .flatMap(pale => (pale.idPunto ? [] : lineasParaVolcar(pale)))
    .filter(linea => linea.Partida?.Id === partida.Id)
  const PesoNeto = sumar(Existencias, linea => linea.Cantidad)
  const Envases = sumar(Existencias, linea => linea.Cajas ?? 0)
  return { ...partida, Existencias, Cantidad: PesoNeto, PesoNeto, Envases }
}
