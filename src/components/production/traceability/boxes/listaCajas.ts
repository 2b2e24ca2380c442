/*
 * Holds the list operations on a pallet's boxes and their labels, all as functions that return new
 * arrays and leave their arguments unchanged. An Id of 0 or none marks a box or label as unsaved,
 * and the pending state follows from that and from refusal messages. After a reload,
 * `conCajasDelErp` lays what is pending over the ERP's boxes; after a save, `rechazadas` first
 * reduces what was sent to what was refused.
 */
import type {
  ArticuloElaborado as Caja,
  CajasNoGuardadas,
  RegistroActividad,
} from '@tillora/common/traceability/caja'
import { registroDeEtiqueta } from './codigos'

// One list holds a pallet's boxes, the newest last. What is still to be saved is derived from it.

export const registrosDe = (caja: Caja) => caja.ArticuloRegistro ?? []
export const registrosLocales = (caja: Caja) => registrosDe(caja).filter(({ Id }) => !Id)
export const registrosGuardados = (caja: Caja) => registrosDe(caja).filter(({ Id }) => Id)

export const tieneEtiqueta = (caja: Caja, etiqueta: string) =>
  registrosDe(caja).some(({ IdUnicoCodigoBarras }) => IdUnicoCodigoBarras === etiqueta)

/**
 * A saved box is pending too when it carries a refusal or has at least one label without an Id.
 */
export const esPendiente = (caja: Caja) =>
  !caja.Id || !!caja.mensajeError || registrosLocales(caja).length > 0

export const tieneRechazo = (caja: Caja) =>
  !!caja.mensajeError || registrosDe(caja).some(({ mensajeError }) => mensajeError)

/**
 * A box answers to either of its two codes, so searching, replacing and removing work with
 * whichever one was read.
 */
const esCaja = (caja: Caja, codigo?: string) =>
  caja.CodigoBarras === codigo || caja.IdUnicoCodigoBarras === codigo

export const buscarCaja = (cajas: Caja[], codigo?: string) =>
  codigo ? cajas.find(caja => esCaja(caja, codigo)) : undefined

export const sinCaja = (cajas: Caja[], codigo: string) => cajas.filter(caja => !esCaja(caja, codigo))

/** As the newest, in place of its earlier reading. */
export const conCaja = (cajas: Caja[], caja: Caja) => [...sinCaja(cajas, caja.CodigoBarras), caja]

/**
 * Passing the Id of an earlier reading keeps the box known as saved; undefined falls back to 0.
 */
export const cajaLocal = (codigo: string, Id = 0): Caja => ({
  IdUnicoCodigoBarras: codigo,
  CodigoBarras: codigo,
  ArticuloRegistro: [],
  Producto: null,
  Envase: null,
  Id,
  sinSincronizar: true,
})

/**
 * The box is referred to by its codes with Id 0, even when the box given has an Id of its own.
 */
export const registroLocal = (etiqueta: string, { IdUnicoCodigoBarras, CodigoBarras }: Caja) => ({
  Id: 0,
  ...registroDeEtiqueta(etiqueta, { IdUnicoCodigoBarras, CodigoBarras, Id: 0 }),
})

const cambiarRegistros = (cajas: Caja[], codigo: string, cambio: (caja: Caja) => RegistroActividad[]) =>
  cajas.map(caja => (esCaja(caja, codigo) ? { ...caja, ArticuloRegistro: cambio(caja) } : caja))

export const conRegistro = (cajas: Caja[], codigo: string, registro: RegistroActividad) =>
  cambiarRegistros(cajas, codigo, caja => [...registrosDe(caja), registro])

/**
 * Both fields are compared because unsaved labels share Id 0 and only their code tells them apart.
 */
export const sinRegistro = (cajas: Caja[], codigo: string, { Id, IdUnicoCodigoBarras }: RegistroActividad) =>
  cambiarRegistros(cajas, codigo, caja =>
    registrosDe(caja).filter(otro => otro.Id !== Id || otro.IdUnicoCodigoBarras !== IdUnicoCodigoBarras),
  )

/** A label that the ERP has after all, as after a lost reply, is not pending any more. */
const unirRegistros = (guardados: RegistroActividad[], caja: Caja) => [
  ...guardados,
  ...registrosLocales(caja).filter(
    local => !guardados.some(({ IdUnicoCodigoBarras }) => IdUnicoCodigoBarras === local.IdUnicoCodigoBarras),
  ),
]

/**
 * Saved labels are replaced by the ERP's, and local ones follow unless their code is among them:
 * x? y? merged with x gives x y?.
 */
export const conRegistrosDelErp = (cajas: Caja[], codigo: string, guardados: RegistroActividad[]) =>
  cambiarRegistros(cajas, codigo, caja => unirRegistros(guardados, caja))

/** The ERP's boxes, and after them what only the device has. */
export const conCajasDelErp = (cajas: Caja[], delErp: Caja[]) =>
  cajas.filter(esPendiente).reduce((lista, local) => {
    const guardada = buscarCaja(delErp, local.CodigoBarras)
    // The ERP no longer lists this box on the pallet, so its old Id is cleared and the whole box
    // counts as unsaved.
    if (!guardada) return conCaja(lista, { ...local, Id: 0 })
    // The box's own fields come from the ERP, and only its unsaved labels are carried over.
    // `conCaja` moves it to the end of the list.
    return conCaja(lista, { ...guardada, ArticuloRegistro: unirRegistros(registrosDe(guardada), local) })
  }, delErp)

/** What stays pending after a save: the boxes and labels that the ERP refused, each with its reason. */
export function rechazadas(enviadas: Caja[], { ERROR_AE, ERROR_RA }: CajasNoGuardadas) {
  return enviadas.flatMap((caja): Caja[] => {
    const rechazo = ERROR_AE.find(({ tag }) => esCaja(caja, tag.CodigoBarras))
    // Id 0 makes each refused label count as unsaved, so its box stays pending.
    const registros = ERROR_RA.filter(({ tag }) => esCaja(caja, tag.ArticuloElaborado.CodigoBarras)).map(
      ({ tag, mensaje }) => ({ ...tag, Id: 0, mensajeError: mensaje }),
    )
    // This comes before the labels are looked at: a refused box keeps all of its labels, not just
    // those with an error.
    if (rechazo) return [{ ...caja, mensajeError: rechazo.mensaje }]
    // Without a refusal the empty array makes `flatMap` drop the box. Otherwise an earlier box
    // message is cleared and only the refused labels remain.
    return registros.length ? [{ ...caja, mensajeError: undefined, ArticuloRegistro: registros }] : []
  })
}

/**
 * Both groups keep their order, so the newest is last within each.
 */
export const pendientesPrimero = (cajas: Caja[]) => [
  ...cajas.filter(esPendiente),
  ...cajas.filter(caja => !esPendiente(caja)),
]
