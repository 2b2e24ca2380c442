import {
  EstadoOrdenCarga,
  EstadoPosicion,
  type LineaExpedicion,
  type OrdenCarga,
} from '@tillora/common/sales/expedicion'
import type { Articulo } from '@tillora/common/traceability/articulo'
import { existenciasOf } from '@tillora/common/traceability/existencias'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type { LineaPedidoVenta } from '@tillora/common/traceability/pedido'
import { useSettingRef } from '@tillora/settings'
import { byToast, failureText, type ErpSteps, type Subject } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callGetExpedition } from '@/js/services/expeditions/loadingOrders'
import { entorno } from '@/js/stores/entorno'

type Numbered = { Serie?: string | null; Numero?: number | null } | null | undefined

/** Of a loading order, a sales order or a delivery note. */
export const numberOf = (document: Numbered, separator = '/') =>
  `${document?.Serie ?? ''}${separator}${document?.Numero ?? ''}`

export const pedidoOf = (linea?: LineaPedidoVenta | null) =>
  linea?.PedidoVenta ? `${numberOf(linea.PedidoVenta)}-${linea.Orden ?? ''}` : ''

export function direccionOf({ Direccion }: LineaExpedicion) {
  if (!Direccion) return t('commercialization.common.noAddress')
  const text = Direccion.Direccion ?? ''
  return useSettingRef('Expediciones.MostrarNombreDireccion').value
    ? `${Direccion.Nombre ?? ''} - ${text}`
    : text
}

export const formatoOf = ({ Envase, Marca }: LineaExpedicion) =>
  [Envase?.Nombre, Marca?.Nombre].filter(Boolean).join(' | ')

export const isFinalizada = (orden?: OrdenCarga | null) =>
  orden?.EstadoOrdenCarga === EstadoOrdenCarga.Finalizada

export const holdsProducto = (pale: UnidadContenedora, { Producto }: LineaExpedicion) =>
  existenciasOf(pale, 'Producto').some(({ Articulo }) => Articulo.Id === Producto?.Id)

export const nameOfProducto = (producto?: Articulo | null) => producto?.Descripcion || producto?.Nombre

export const productosOf = (pale: UnidadContenedora) =>
  [...new Set(existenciasOf(pale, 'Producto').map(({ Articulo }) => nameOfProducto(Articulo)))].join(', ')

export const subjectOf = ({ Id }: OrdenCarga): Subject => `ordenCarga:${Id || 'new'}`

/** A place of its own within the order: no pallet waits for the outcome of another one. */
export const subjectOfPale = (orden: OrdenCarga, pallet: string): Subject => `${subjectOf(orden)}/${pallet}`

/** "Cargar palé 46001, 46002" */
export const whatFor = (action: string, pales: UnidadContenedora[]) =>
  `${action} ${pales.map(({ NumeroSerie }) => NumeroSerie).join(', ')}`

/** One that is read, before the ERP has told which it is. */
export const onReading = (orden: OrdenCarga, codigo: string) => ({
  what: `${t('common.pallet')} ${codigo}`,
  subject: subjectOfPale(orden, codigo),
})

/** What is done with these pallets of the order: its name, and where. */
export const onPales = (orden: OrdenCarga, action: string, pales: UnidadContenedora[]) => ({
  what: whatFor(action, pales),
  subject: pales.map(({ NumeroSerie }) => subjectOfPale(orden, NumeroSerie)),
})

/** What the user goes by who deletes an order, or one of its lines. */
export const loadOf = (lineas: LineaExpedicion[] | null = []) => ({
  [t('commercialization.common.loadedPallets')]: (lineas ?? [])
    .flatMap(({ Desglose }) => Desglose)
    .flatMap(({ Estado, UnidadContenedora }) =>
      Estado === EstadoPosicion.Cargada ? (UnidadContenedora?.NumeroSerie ?? []) : [],
    )
    .sort()
    .join(', '),
})

export const totalPales = ({ Lineas }: OrdenCarga, count: 'CantidadTotalCargada' | 'CantidadTotalPales') =>
  (Lineas ?? []).reduce((sum, linea) => sum + (linea[count] ?? 0), 0)

export const stateOf = (orden: OrdenCarga) => ({
  [t('commercialization.common.loadingOrder')]: isFinalizada(orden) ? t('common.numberCompleted') : '',
  [t('common.pallets')]: totalPales(orden, 'CantidadTotalPales'),
  ...loadOf(orden.Lineas),
})

export const centro = () => entorno()?.Centro

/** Null when the order is gone. */
export const fetchOrden = async (orden: OrdenCarga) =>
  (await callGetExpedition(orden, Object.values(EstadoOrdenCarga), centro()))[0] ?? null

/** What a write builds on. That the order is gone is told. */
export const ordenNow = (steps: ErpSteps, orden: OrdenCarga) =>
  steps.onNow({ read: () => steps.read(() => fetchOrden(orden)) })

/** By a toast, which after a server error, too, shows the ERP's reason. */
export const byToastWithReason = () => ({
  ...byToast(),
  tellFailure: (error: unknown) => BkNotification.Failure(failureText(error)),
})
