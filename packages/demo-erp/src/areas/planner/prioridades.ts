/*
 * Keeps the production priority of customers, countries and customer types. Saving writes it in
 * two places, on the entity and in a table of its own, and the two have to change together. The
 * planning proposal reads the table through prioridadDe, as does the write itself to find an
 * existing row.
 */
import { TipoEntidadPrioridadProduccion } from '@tillora/common/enumsProduccion'
import type { PrioridadProduccionPorTipoEntidad } from '@tillora/common/production/prioridad'
import type { Datos } from '../../data'
import { porId, siguienteId } from '../../packing/buscar'
import type { Procedimientos } from '../../procedure'
import { aceptada, post, rechazar } from '../../route'

const { Cliente, Pais, TipoCliente } = TipoEntidadPrioridadProduccion

/**
 * Type and entity id together are the key, since customers and countries may share id numbers.
 */
export const prioridadDe = ({ prioridades }: Datos, tipo: number, idEntidad: number) =>
  prioridades.find(fila => fila.TipoEntidad === tipo && fila.idEntidad === idEntidad)

/** The look-ups give the stored records, so the priority is written onto those too. */
export function priorizar(
  datos: Datos,
  TipoEntidad: TipoEntidadPrioridadProduccion,
  idEntidad: number,
  Prioridad: number,
) {
  const listas: Record<number, { Id: number }[]> = {
    [Cliente]: datos.clientes,
    [Pais]: datos.paises,
    [TipoCliente]: datos.tiposCliente,
  }
  // A type without a list here ends in the same refusal as an unknown id, before anything is
  // written.
  const entidad = porId(listas[TipoEntidad] ?? [], idEntidad) ?? rechazar('La entidad no existe.')
  Object.assign(entidad, { Prioridad })
  const fila = prioridadDe(datos, TipoEntidad, idEntidad)
  // Updating the row that exists keeps one row for each type and entity.
  if (fila) fila.Prioridad = Prioridad
  else datos.prioridades.push({ Id: siguienteId(datos), TipoEntidad, idEntidad, Prioridad })
}

export const rutasPrioridades = [
  post<PrioridadProduccionPorTipoEntidad>(
    '/api/Produccion/SaveProductionPriorityEntity',
    ({ datos, body }) => {
      priorizar(datos, body.TipoEntidad, body.Entidad.Id, body.Prioridad)
      return aceptada()
    },
  ),
]

export const procedimientosPrioridades: Procedimientos = {
  // The filter is an empty text for all rows, "id:7" for one row or "tipo:2" for a type. Any other
  // text matches nothing.
  APPTILLORA_PrioridadesProduccionPorTipoEntidad: ({ datos, parametro }) =>
    datos.prioridades
      .filter(({ Id, TipoEntidad }) => ['', `id:${Id}`, `tipo:${TipoEntidad}`].includes(parametro('filtro')))
      .map(({ idEntidad, ...fila }): PrioridadProduccionPorTipoEntidad => ({
        ...fila,
        Entidad: { Id: idEntidad },
      })),
}
