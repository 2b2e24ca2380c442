/*
 * Builds search functions for the lists that an expedition refers to, such as customers and docks.
 * Each sends an optional `filtro` to its own path and passes the reply through `asList`. The row
 * type is a promise to the compiler only.
 */
import type { Almacen } from '@tillora/common/entorno'
import type {
  LineaPedidoDisponible,
  MuelleCarga,
  Transportista,
  Vehiculo,
} from '@tillora/common/sales/expedicion'
import type { Cliente } from '@tillora/common/sujetos'
import type { Articulo } from '@tillora/common/traceability/articulo'
import { asList } from '@/js/services/api'
import { get } from './resource'

/** Without a filter, the whole list. */
const lookup =
  <Row>(path: string) =>
  (filtro?: string | null) =>
    asList(get<Row[]>(path, { filtro }))

export const callGetCustomers = lookup<Cliente>('/Clientes')

export const callGetCarrier = lookup<Transportista>('/Transportistas')

export const callGetArticlesExpedition = lookup<Articulo>('/Articulos')

export const callGetVehicle = lookup<Vehiculo>('/Vehiculos')

export const callGetStore = lookup<Almacen>('/Almacenes')

export const callSalesOrderLinesAvailableForExpedition = lookup<LineaPedidoDisponible>(
  '/LineasPedidoVentaDisponiblesParaExpedicion',
)

export const GetDockByCode = lookup<MuelleCarga>('/Muelles')

/**
 * Takes no parameter, so that as a callback it cannot turn an argument into a filter.
 */
export const callGetDock = () => GetDockByCode()
