import type { MercanciaIncluidaEnPale as Mercancia } from '@tillora/common/traceability/paletizado'
import type { Partida } from '@tillora/common/traceability/partida'

export interface Cantidades {
  envases: number
  kilos: number
}

/** Takes off the dust of binary fractions, nothing more: 3 times 12.3 is 36.900000000000006. */
const redondear = (kilos: number) => Number(kilos.toFixed(6))

/** There is one record at most for each point, batch, product and container. */
export const claveDe = ({ PuntoDePaletizado, Partida, TipoEnvasado }: Mercancia) =>
  [PuntoDePaletizado.Id, Partida?.Id, TipoEnvasado.Articulo.Id, TipoEnvasado.Envase.Id].join('-')

const igualA = (registro: Mercancia) => (otro: Mercancia) => claveDe(otro) === claveDe(registro)

const sumar = (registro: Mercancia, envases: number, kilos: number): Mercancia => ({
  ...registro,
  CantidadEnvases: registro.CantidadEnvases + envases,
  CantidadKilos: redondear(registro.CantidadKilos + kilos),
})

export const totalesDe = (mercancia: Mercancia[]): Cantidades => ({
  envases: mercancia.reduce((suma, { CantidadEnvases }) => suma + Math.trunc(CantidadEnvases), 0),
  kilos: redondear(mercancia.reduce((suma, { CantidadKilos }) => suma + CantidadKilos, 0)),
})

/** The operator enters the pallet's new totals; this is what they add. */
export const diferencia = (nuevos: Cantidades, actuales: Cantidades): Cantidades => ({
  envases: Math.trunc(nuevos.envases) - actuales.envases,
  kilos: redondear(nuevos.kilos - actuales.kilos),
})

export function incluir(mercancia: Mercancia[], nuevo: Mercancia) {
  const posicion = mercancia.findIndex(igualA(nuevo))
  if (posicion < 0) return [...mercancia, nuevo]
  return mercancia.map((registro, n) =>
    n === posicion ? sumar(registro, nuevo.CantidadEnvases, nuevo.CantidadKilos) : registro,
  )
}

export const quitar = (mercancia: Mercancia[], quitados: Mercancia[]) =>
  mercancia.filter(registro => !quitados.some(igualA(registro)))

/** Takes off exactly what was sent. The rest came later, so from a dumped batch and from no reopened pallet. */
export const descontar = (mercancia: Mercancia[], enviados: Mercancia[]) =>
  mercancia.flatMap(registro => {
    const enviado = enviados.find(igualA(registro))
    if (!enviado) return registro
    const resto = sumar(registro, -enviado.CantidadEnvases, -enviado.CantidadKilos)
    return resto.CantidadEnvases > 0 ? { ...resto, MovimientoDeRetrabajo: false } : []
  })

/** Products without a family count as one family of their own. */
export const esMixta = (mercancia: Mercancia[]) =>
  new Set(mercancia.map(({ TipoEnvasado }) => TipoEnvasado.Articulo.Familia?.Id)).size > 1

export const cuadraConCapacidad = ({ envases, kilos }: Cantidades, capacidad: number) =>
  redondear(kilos) === redondear(envases * capacidad)

/** A product without a family takes any batch. */
export function esDeOtraFamilia(partida?: Partida, envasado?: Mercancia['TipoEnvasado'] | null) {
  const familia = envasado?.Articulo.Familia
  return !!partida && !!familia && familia.Id !== partida.Articulo?.Familia?.Id
}
