import type { ConId } from '@tillora/common/entidad'
import type { RespuestaValidacion } from '@tillora/common/respuesta'
import type { FiltroExpediciones, LineaExpedicion, OrdenCarga } from '@tillora/common/sales/expedicion'
import { asDeletion, asList, UnreadableReply } from '@/js/services/api'
import type { Once } from '@/js/services/once'
import { del, post } from './resource'

export const callGetExpeditions = (filter: FiltroExpediciones) =>
  asList(post<OrdenCarga[]>('/Buscar', {}, filter))

/** The first row is the order, with its lines. */
export const callGetExpedition = (OrdenCarga: OrdenCarga, Estados: number[], Centro?: ConId) =>
  asList(post<OrdenCarga[]>('/Detalle', {}, { OrdenCarga, Estados, Centro }))

const save = (path: string) => async (order: OrdenCarga) => {
  const saved = await post<Once<OrdenCarga> | null>(path, {}, order)
  if (!saved) throw new UnreadableReply('The saved loading order has not come back')
  return saved
}

/** Creates the order when its `Id` is 0, else updates it. Lines without an `Id` are added. */
export const callSaveExpedition = save('/Guardar')

export const callSaveExpeditionNoSales = save('/GuardarSinPedido')

export const callChangeEspeditionState = (
  order: OrdenCarga,
  nuevoEstado: number,
  imprimirDocumentos: boolean,
) => post<RespuestaValidacion>('/CambiarEstadoExpedicion', { nuevoEstado, imprimirDocumentos }, order)

export const callDeleteExpedition = (order: OrdenCarga) => asDeletion(del('/Eliminar', {}, order))

/** Here only `null` means that nothing was deleted: a reply may have no body. */
export const callDeleteLinesExpedition = (lines: LineaExpedicion[]) =>
  asDeletion(del('/EliminarLineas', {}, lines).then(deleted => deleted === '' || deleted))
