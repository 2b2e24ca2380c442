/*
 * Creates boxes, shapes them for the client and puts them on pallets. A box points to its pallet
 * through idPale, where 0 means that it is on none.
 */
import type { CajaDeLinea } from '@tillora/common/production/cajasDeLinea'
import type { Datos } from '../../data'
import { cajasDelPale, lineaDelPunto, porId, registroDelPale, siguienteId } from '../../packing/buscar'
import { comoArticuloElaborado } from '../../packing/cajas'
import { envasesDe } from '../../packing/existencias'
import { ahora } from '../../packing/fechas'
import { PALETS } from '../../packing/seeds/articulos'
import type { Caja } from '../../packing/tipos'

export function crearCaja(datos: Datos, resto: Pick<Caja, 'Producto' | 'Envase'> & Partial<Caja>) {
  const Id = siguienteId(datos)
  // What the caller passes is spread last and replaces these defaults, such as the bar code made
  // from the id.
  const caja: Caja = { Id, CodigoBarras: `${Id}`, Palet: PALETS.campo, Fecha: ahora(), idPale: 0, ...resto }
  datos.cajas.push(caja)
  return caja
}

export function comoCajaDeLinea(datos: Datos, caja: Caja): CajaDeLinea {
  const pale = porId(datos.pales, caja.idPale)
  // The expected number of containers comes from the pallet's production record if it has one,
  // otherwise from the pallet itself.
  const NumeroSerie = pale && {
    Id: pale.Id,
    NumeroSerie: pale.NumeroSerie,
    CantidadEnvasesPrevista: registroDelPale(datos, pale.Id)?.envasado.EnvasesPorPale ?? envasesDe(pale),
  }
  return { ...comoArticuloElaborado(datos, caja), NumeroSerie: NumeroSerie ?? null }
}

/** Onto a pallet in progress on its line, of its product and container, that has room. Whether there was one. */
export function asignarCaja(datos: Datos, caja: Caja) {
  // The first match wins. With 12 containers to a pallet, one holding 11 boxes still takes another
  // and one holding 12 is passed over.
  const registro = datos.registros.find(
    ({ idPunto, idPale, envasado }) =>
      lineaDelPunto(datos, idPunto).Id === caja.idLinea &&
      envasado.Articulo.Id === caja.Producto.Id &&
      envasado.Envase.Id === caja.Envase.Id &&
      cajasDelPale(datos, idPale).length < envasado.EnvasesPorPale,
  )
  if (registro) caja.idPale = registro.idPale
  return !!registro
}
