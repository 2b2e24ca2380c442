import type {
  EntradaDeMercancia,
  MercanciaIncluidaEnPale as Mercancia,
} from '@tillora/common/traceability/paletizado'
import type { Partida } from '@tillora/common/traceability/partida'
import { newEntry } from '@/composables/useErpCall'
import { FormatearXDecimales } from '@/js/common/BkNumerationSupport'

export interface Quantities {
  envases: number
  kilos: number
}

/** Takes off the dust of binary fractions, nothing more: 3 times 12.3 is 36.900000000000006. */
const round = (kilos: number) => FormatearXDecimales(kilos, 6)

/** There is one record at most for each point, batch, product and container. */
export const keyOf = ({ PuntoDePaletizado, Partida, TipoEnvasado }: Mercancia) =>
  [PuntoDePaletizado.Id, Partida?.Id, TipoEnvasado.Articulo.Id, TipoEnvasado.Envase.Id].join('-')

const sameAs = (registro: Mercancia) => (other: Mercancia) => keyOf(other) === keyOf(registro)

/** A record from before they were kept is one entry. */
function entradasOf(registro: Mercancia): EntradaDeMercancia[] {
  const { Entradas, CantidadEnvases, CantidadKilos, MovimientoDeRetrabajo } = registro
  return Entradas ?? [{ clave: keyOf(registro), CantidadEnvases, CantidadKilos, MovimientoDeRetrabajo }]
}

export const clavesOf = (mercancia: Mercancia[]) =>
  mercancia.flatMap(registro => entradasOf(registro).map(({ clave }) => clave))

/** Whether these are all of the earlier goods, and more. */
export function hasGrown(earlier: Mercancia[], mercancia: Mercancia[]) {
  const claves = clavesOf(mercancia)
  return (
    totalsOf(mercancia).envases > totalsOf(earlier).envases &&
    clavesOf(earlier).every(clave => claves.includes(clave))
  )
}

/** As the ERP takes them. */
export const asRecords = (mercancia: Mercancia[]) =>
  mercancia.map((registro): Mercancia => ({ ...registro, Entradas: undefined }))

const withEntradas = (registro: Mercancia, Entradas: EntradaDeMercancia[]): Mercancia => ({
  ...registro,
  CantidadEnvases: Entradas.reduce((sum, { CantidadEnvases }) => sum + CantidadEnvases, 0),
  CantidadKilos: round(Entradas.reduce((sum, { CantidadKilos }) => sum + CantidadKilos, 0)),
  MovimientoDeRetrabajo: Entradas.some(({ MovimientoDeRetrabajo }) => MovimientoDeRetrabajo),
  Entradas,
})

export const totalsOf = (mercancia: Mercancia[]): Quantities => ({
  envases: mercancia.reduce((sum, { CantidadEnvases }) => sum + Math.trunc(CantidadEnvases), 0),
  kilos: round(mercancia.reduce((sum, { CantidadKilos }) => sum + CantidadKilos, 0)),
})

/** The operator enters the pallet's new totals; this is what they add. */
export const difference = (updated: Quantities, current: Quantities): Quantities => ({
  envases: Math.trunc(updated.envases) - current.envases,
  kilos: round(updated.kilos - current.kilos),
})

export function include(mercancia: Mercancia[], added: Mercancia) {
  const { CantidadEnvases, CantidadKilos, MovimientoDeRetrabajo } = added
  const entrada = { clave: newEntry(), CantidadEnvases, CantidadKilos, MovimientoDeRetrabajo }
  const position = mercancia.findIndex(sameAs(added))
  if (position < 0) return [...mercancia, withEntradas(added, [entrada])]
  return mercancia.map((registro, n) =>
    n === position ? withEntradas(registro, [...entradasOf(registro), entrada]) : registro,
  )
}

export const remove = (mercancia: Mercancia[], removed: Mercancia[]) =>
  mercancia.filter(registro => !removed.some(sameAs(registro)))

const withoutEntradas = (mercancia: Mercancia[], isLeaving: (entrada: EntradaDeMercancia) => unknown) =>
  mercancia.flatMap(registro => {
    const entradas = entradasOf(registro)
    const rest = entradas.filter(entrada => !isLeaving(entrada))
    if (rest.length === entradas.length) return registro
    return rest.length ? withEntradas(registro, rest) : []
  })

/** Takes off exactly what was sent. */
export function subtract(mercancia: Mercancia[], sent: Mercancia[]) {
  const claves = new Set(clavesOf(sent))
  return withoutEntradas(mercancia, ({ clave }) => claves.has(clave))
}

/** What has been added to a reopened pallet. */
export const addedSince = (mercancia: Mercancia[]) =>
  withoutEntradas(mercancia, ({ MovimientoDeRetrabajo }) => MovimientoDeRetrabajo)

/** Products without a family count as one family of their own. */
export const isMixed = (mercancia: Mercancia[]) =>
  new Set(mercancia.map(({ TipoEnvasado }) => TipoEnvasado.Articulo.Familia?.Id)).size > 1

export const matchesCapacidad = ({ envases, kilos }: Quantities, capacidad: number) =>
  round(kilos) === round(envases * capacidad)

/** A product without a family takes any batch. */
export function isOfOtherFamilia(partida?: Partida, envasado?: Mercancia['TipoEnvasado'] | null) {
  const familia = envasado?.Articulo.Familia
  return !!partida && !!familia && familia.Id !== partida.Articulo?.Familia?.Id
}

/** Goods keep the packaging that they were added with, whatever the point packs by now. */
export const inOtherEnvasado = (mercancia: Mercancia[], envasado?: Mercancia['TipoEnvasado'] | null) =>
  mercancia.filter(
    ({ TipoEnvasado: { Articulo, Envase } }) =>
      envasado && (Articulo.Id !== envasado.Articulo.Id || Envase.Id !== envasado.Envase.Id),
  )
