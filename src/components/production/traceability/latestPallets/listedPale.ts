import type { Existencia, UnidadContenedora } from '@tillora/common/traceability/pale'
import type { PaleConfeccionado } from '@tillora/common/traceability/paletizado'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'

/** A made pallet with the stock lines that reopening it needs. */
export interface PaleToReopen {
  Id: number
  NumeroSerie: string
  FechaFabricacion_NumeroSerie?: string
  NombreProducto: string
  PedidoVenta_NombreCliente: string
  Articulo: Existencia
  Envase: Existencia
  Pale: Existencia
}

/** A row of the lists: one of the latest pallets, or the one found by a search. */
export type ListedPale = PaleConfeccionado | (PaleToReopen & Partial<PaleConfeccionado>)

export const paleIdOf = ({ Id, Id_NumeroSerie }: ListedPale) => Id || Id_NumeroSerie || 0

/** Undefined, and the user is told, when the pallet lacks its product, container or pallet type. */
export function FormatearPropiedadesPale(pale: UnidadContenedora): PaleToReopen | undefined {
  const [Articulo, Envase, Pale] = ['Producto', 'Envase', 'Palet'].map(tipo =>
    pale.Existencias.find(linea => linea.Articulo.TipoArticulo === tipo),
  )
  if (!Articulo || !Envase || !Pale)
    return void BkNotification.Failure(t('production.lastGeneratedPallets.reopeningPallet.noStockToastText'))
  return {
    Id: pale.Id,
    NumeroSerie: pale.NumeroSerie,
    FechaFabricacion_NumeroSerie: pale.FechaFabricacion,
    NombreProducto: Articulo.Articulo.Nombre,
    PedidoVenta_NombreCliente: pale.PedidoVenta?.Cliente?.Nombre ?? '',
    Articulo,
    Envase,
    Pale,
  }
}
