/*
 * Closes a load and opens it again. Closing takes the loaded pallets out of the stock, writes
 * delivery notes, frees the slots that were not loaded and marks the load as finished. Reopening
 * brings the pallets back, and is refused while a delivery note still points to the load. Both
 * work on the stored records in place, so the refusals come before the changes.
 */
import { EstadoOrdenCarga } from '@tillora/common/sales/expedicion'
import type { Datos } from '../../data'
import { comprobarEnAlmacen, devolverPale, expedirPale } from '../../packing/almacen'
import { paleDe, porId, siguienteId } from '../../packing/buscar'
import { ahora } from '../../packing/fechas'
import { rechazar } from '../../route'
import { estaCargada, nombreDe, sitiosDe, vaciar, type Sitio } from './cargas'
import type { Carga } from './tipos'

/** The house's own, which it has as an internal customer. */
export const ID_DIRECCION_REMITENTE = 460011

const cargadosDe = (carga: Carga) => sitiosDe([carga]).filter(({ posicion }) => estaCargada(posicion))

/** A mixed pallet may stand on two lines. */
const idsDe = (sitios: Sitio[]) => [...new Set(sitios.map(({ posicion }) => posicion.idPale))]

/**
 * sitios must not be empty and must belong to one customer, because the first one supplies the
 * load, the customer, the address and the order reference for the whole note.
 */
function emitirAlbaran(datos: Datos, sitios: Sitio[]) {
  const { carga, linea } = sitios[0]!
  const Referencia = porId(datos.lineasPedido, linea.idLineaPedido)?.PedidoVenta.Referencia ?? null
  const idsPales = idsDe(sitios)
  // Numero follows the highest one in use, with 8800 as the floor: the first note is 8801 if none
  // is higher.
  datos.albaranesVenta.push({
    Id: siguienteId(datos),
    Serie: 'AV',
    Numero: Math.max(8800, ...datos.albaranesVenta.map(({ Numero }) => Numero)) + 1,
    Referencia,
    NombreCliente: linea.Cliente.Nombre,
    Cliente: { Id: linea.Cliente.Id },
    idOrdenCarga: carga.Id,
    idsPales,
    impresiones: 0,
    cmr: {
      NombreRemitente: 'Cítricos La Vega S. Coop. V.',
      IdentificadorFiscalRemitente: 'F46000001',
      Id_DireccionRemitente: ID_DIRECCION_REMITENTE,
      PoblacionCargaRemitente: 'Carcaixent',
      Id_PaisCarga: 1,
      TotalPalets: idsPales.length,
      TotalPaletsDevueltos: 0,
      Id_DireccionLugarEntrega: linea.Direccion?.Id ?? null,
      Observaciones: carga.Observaciones,
      ObservacionesAdicionales: null,
      Referencia,
      FechaCarga: ahora(),
    },
  })
}

/** The loaded pallets leave the stock, on one delivery note for each customer; those left behind may go elsewhere. */
export function finalizar(datos: Datos, carga: Carga) {
  const cargados = cargadosDe(carga)
  if (!cargados.length) rechazar(`La orden de carga ${nombreDe(carga)} no tiene ningún palé cargado.`)
  // Goes through idsDe so that a pallet standing on two lines is expedited once.
  const pales = idsDe(cargados).map(id => paleDe(datos, id))
  // A loop of its own, so that every pallet is checked before the first one leaves the stock.
  for (const pale of pales) comprobarEnAlmacen(datos, pale)

  for (const pale of pales) expedirPale(datos, pale)
  // Two lines for the same customer share a note; a load for two customers gets two.
  for (const idCliente of new Set(cargados.map(({ linea }) => linea.Cliente.Id)))
    emitirAlbaran(
      datos,
      cargados.filter(({ linea }) => linea.Cliente.Id === idCliente),
    )
  // Once emptied, these slots no longer tie their pallets to this load, so another load can
  // reserve them.
  for (const { posicion } of sitiosDe([carga])) if (!estaCargada(posicion)) vaciar(posicion)
  carga.EstadoOrdenCarga = EstadoOrdenCarga.Finalizada
}

export function reabrir(datos: Datos, carga: Carga) {
  if (carga.EstadoOrdenCarga !== EstadoOrdenCarga.Finalizada)
    rechazar('La orden de carga no está finalizada.')
  // finalizar writes at least one note, so a load closed by it can be reopened only once its notes
  // are gone.
  if (datos.albaranesVenta.some(({ idOrdenCarga }) => idOrdenCarga === carga.Id))
    rechazar('La orden de carga tiene albaranes.')
  for (const id of idsDe(cargadosDe(carga))) devolverPale(paleDe(datos, id))
  carga.EstadoOrdenCarga = EstadoOrdenCarga.EnProceso
}
