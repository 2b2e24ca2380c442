import { groupBy } from '@tillora/common/objects'
import type {
  CajaDeLinea,
  FilaTrabajador,
  GrupoEnvase,
  GrupoPale,
} from '@tillora/common/production/cajasDeLinea'
import { groupByPath } from '@/components/common/lists/accordionOptions'

export const hasTrabajadores = (caja: CajaDeLinea) => !!caja.Trabajadores?.length

const workKeyOf = ({ Producto, Trabajadores }: CajaDeLinea) => `${Producto?.Id} ${Trabajadores?.[0]?.Id}`
const keyOf = (caja: CajaDeLinea) => `${workKeyOf(caja)} ${caja.Envase?.Id}`

const filaOf = (caja: CajaDeLinea): FilaTrabajador => ({
  key: keyOf(caja),
  Trabajadores: caja.Trabajadores ?? [],
  Cantidad: caja.Cantidad,
})

/** A worker's first box opens the row. Each further one counts 1, for each of its workers. */
function filasOf([first, ...others]: CajaDeLinea[]) {
  const filas = first ? [filaOf(first)] : []
  for (const caja of others) {
    const own = (caja.Trabajadores ?? []).map(trabajador =>
      filas.find(fila => fila.Trabajadores.some(other => other?.Id === trabajador?.Id)),
    )
    for (const fila of own)
      if (fila) fila.Cantidad = Number(fila.Cantidad ?? 0) + 1
      else filas.push(filaOf(caja))
  }
  return filas
}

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
        items: filasOf(ofPale),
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

/** A ticked row stands for every box of its worker, product and container. */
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
