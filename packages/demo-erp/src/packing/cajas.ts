/*
 * Handles single boxes: putting them on pallets, noting which worker did what to them, and shaping
 * both for the app's replies. A box knows its pallet by `idPale`, while activities are rows of
 * their own that point to box, activity and worker by id. The `como...` functions resolve those
 * ids again when a reply is built.
 */
import type { ArticuloElaborado, RegistroActividad } from '@tillora/common/traceability/caja'
import type { Casa } from './seeds'
import { rechazar } from '../route'
import { cajasDelPale, paleDe, porId, registroDelPale, siguienteId } from './buscar'
import type { ActividadCaja, Caja } from './tipos'

/** The second code of a box, which its label bears too. */
export const codigoUnico = ({ CodigoBarras }: Pick<Caja, 'CodigoBarras'>) => `9${CodigoBarras}`

/**
 * Either code finds the box: one with the barcode 123 also answers to 9123.
 */
export const cajaDe = ({ cajas }: Casa, codigo = '') =>
  cajas.find(caja => caja.CodigoBarras === codigo || codigoUnico(caja) === codigo) ??
  rechazar('No existe ninguna caja con ese código.')

/** A box that is on the pallet already may be read again. */
export function asociarCaja(casa: Casa, codigo: string, idPale: number) {
  const caja = cajaDe(casa, codigo)
  // This comes before the count, so that a box can be read again on a full pallet. `paleDe` also
  // refuses an unknown pallet here, before anything changes.
  if (caja.idPale === paleDe(casa, idPale).Id) return caja
  if (caja.idPale) rechazar(`La caja ya está en el palé ${paleDe(casa, caja.idPale).NumeroSerie}.`)
  // The limit comes from the pallet's open record. Without a record, or without a figure in it,
  // there is no limit.
  const cabida = registroDelPale(casa, idPale)?.envasado.EnvasesPorPale ?? Infinity
  // With room for 80, the 80th box still finds 79 and goes on; the 81st is refused.
  if (cajasDelPale(casa, idPale).length >= cabida) rechazar('El palé ya tiene todas sus cajas.')
  caja.idPale = idPale
  return caja
}

export function anotarActividad(casa: Casa, idCaja: number, lectura: RegistroActividad) {
  if (!porId(casa.cajas, idCaja)) rechazar('La caja no existe.')
  const etiqueta = lectura.IdUnicoCodigoBarras
  const actividad = casa.actividades.find(({ Codigo }) => Codigo === lectura.ActividadProduccion.Codigo)
  const trabajador = casa.trabajadores.find(({ Codigo }) => Codigo === lectura.Trabajador.Codigo)
  if (!actividad) rechazar('La actividad no existe.')
  if (!trabajador) rechazar('El trabajador no existe.')
  // A label counts once per box; the same label on another box is accepted.
  if (casa.actividadesCaja.some(fila => fila.idCaja === idCaja && fila.etiqueta === etiqueta))
    rechazar('La etiqueta ya está registrada en la caja.')

  // The reading names activity and worker by code, but the row keeps their ids. All checks are
  // done by now, so a refused reading leaves no row and uses up no id.
  const fila = {
    Id: siguienteId(casa),
    idCaja,
    etiqueta,
    idActividad: actividad.Id,
    idTrabajador: trabajador.Id,
  }
  casa.actividadesCaja.push(fila)
  return fila
}

export const comoRegistroActividad = (casa: Casa, fila: ActividadCaja): RegistroActividad => ({
  Id: fila.Id,
  IdUnicoCodigoBarras: fila.etiqueta,
  ArticuloElaborado: { Id: fila.idCaja, CodigoBarras: porId(casa.cajas, fila.idCaja)?.CodigoBarras },
  ActividadProduccion: porId(casa.actividades, fila.idActividad)!,
  Trabajador: porId(casa.trabajadores, fila.idTrabajador)!,
})

export const actividadesDeCaja = (casa: Casa, idCaja: number) =>
  casa.actividadesCaja.filter(fila => fila.idCaja === idCaja).map(fila => comoRegistroActividad(casa, fila))

/**
 * `idPale` and `idLinea` are taken out so that they don't reach the reply; the pallet shows up as
 * its serial number instead, or null for a box on none.
 */
export const comoArticuloElaborado = (casa: Casa, { idPale, idLinea, ...caja }: Caja): ArticuloElaborado => ({
  ...caja,
  IdUnicoCodigoBarras: codigoUnico(caja),
  NumeroSerie: porId(casa.pales, idPale)?.NumeroSerie ?? null,
  Cantidad: 1,
  ArticuloRegistro: actividadesDeCaja(casa, caja.Id),
})

export const articulosElaboradosDe = (casa: Casa, idPale: number) =>
  cajasDelPale(casa, idPale).map(caja => comoArticuloElaborado(casa, caja))
