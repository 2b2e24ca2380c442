import { groupBy } from '@tillora/common/objects'
import type {
  CajaDeLinea,
  FilaTrabajador,
  GrupoEnvase,
  GrupoPale,
} from '@tillora/common/production/cajasDeLinea'
import { groupByPath } from '@/components/common/lists/accordionOptions'

export const hasTrabajadores = (caja: CajaDeLinea) => !!caja.Trabajadores?.length

/** Who has filled the box: one worker, or several in whatever order. */
const teamOf = ({ Trabajadores }: CajaDeLinea) => `${Trabajadores?.map(trabajador => trabajador?.Id).sort()}`
const workKeyOf = (caja: CajaDeLinea) => `${caja.Producto?.Id} ${teamOf(caja)}`
const keyOf = (caja: CajaDeLinea) => `${workKeyOf(caja)} ${caja.Envase?.Id}`

/** A team's first box opens its row, and each further one counts 1. */
const filasOf = (cajas: CajaDeLinea[]) =>
  [...groupBy(cajas, teamOf).values()].map(([first, ...others]): FilaTrabajador => ({
    key: keyOf(first!),
    Trabajadores: first!.Trabajadores ?? [],
    Cantidad: others.length ? Number(first!.Cantidad ?? 0) + others.length : first!.Cantidad,
  }))

const byEnvase = (cajas: CajaDeLinea[]) => [...groupBy(cajas, ({ Envase }) => Envase?.Id).values()]

export const groupPendientes = (cajas: CajaDeLinea[]) =>
  byEnvase(cajas.filter(hasTrabajadores)).map((ofEnvase): GrupoEnvase => ({
    EnvaseId: ofEnvase[0]?.Envase?.Id,
    NombreAgrupacion: ofEnvase[0]?.Envase?.Nombre,
    Productos: groupByPath(ofEnvase, 'Producto.Codigo').map(({ items }) => ({
      NombreLista: items[0]?.Producto?.Nombre,
      items: filasOf(items),
    })),
  }))

function palesOf(cajas: CajaDeLinea[]) {
  const pales = [...groupBy(cajas, ({ NumeroSerie }) => NumeroSerie?.Id ?? 0)].map(
    ([Id, ofPale]): GrupoPale => {
      const { NumeroSerie: pale, Envase, Producto } = ofPale[0]!
      return {
        Id,
        NombreAgrupacion: pale?.NumeroSerie ?? '',
        NombreEnvase: Envase?.Nombre,
        NombreProducto: Producto?.Nombre,
        CantidadMaxima: pale?.CantidadEnvasesPrevista ?? 0,
        items: filasOf(ofPale.filter((caja, n) => !n || hasTrabajadores(caja))),
      }
    },
  )
  return pales.sort((a, b) => a.Id - b.Id)
}

/** The container of the newest pallet first; within a container, the oldest pallet first. */
export const groupAsignadas = (cajas: CajaDeLinea[]) =>
  byEnvase(cajas)
    .map(palesOf)
    .sort((a, b) => b.at(-1)!.Id - a.at(-1)!.Id)
    .flat()

export const sumCantidades = ({ items }: { items: FilaTrabajador[] }) =>
  items.reduce((sum, { Cantidad }) => sum + Math.trunc(Number(Cantidad ?? 0)), 0)

/** A ticked row stands for every box of its workers, product and container. */
export function selectedCajas(cajas: CajaDeLinea[], filas: FilaTrabajador[]) {
  const ticked = new Set(filas.filter(({ checked }) => checked).map(({ key }) => key))
  return cajas.filter(caja => hasTrabajadores(caja) && ticked.has(keyOf(caja)))
}

/** The user's own boxes of the selected workers and products, in whatever container. */
export function cajasToAssign(cajas: CajaDeLinea[], selected: CajaDeLinea[], idUsuario?: number) {
  const wanted = new Set(selected.map(workKeyOf))
  return cajas.filter(
    caja => hasTrabajadores(caja) && wanted.has(workKeyOf(caja)) && caja.UsuarioCreacion?.Id === idUsuario,
  )
}
