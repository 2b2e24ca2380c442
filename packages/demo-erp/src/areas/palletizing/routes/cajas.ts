/*
 * Links manufactured boxes to pallets and records the activity readings taken on them. Requests
 * with many items come in two kinds: the plain association stops at the first refusal, while the
 * two that take activity readings go on and return what failed, each item with its message. A
 * box's idPale is the link that decides which pallet it is on, with 0 for none.
 */
import type {
  ArticuloElaborado,
  CajasDelPaleEnCurso,
  CajasNoGuardadas,
  RegistroActividad,
  RegistrosGuardados,
  Veredicto,
} from '@tillora/common/traceability/caja'
import { paleDe, porId, quitar, registroAbierto } from '../../../packing/buscar'
import {
  anotarActividad,
  articulosElaboradosDe,
  asociarCaja,
  cajaDe,
  comoArticuloElaborado,
  comoRegistroActividad,
} from '../../../packing/cajas'
import { aceptada, below, del, get, post, rechazada, rechazar, Rechazo } from '../../../route'

/**
 * Puts the payload in Tag, the field these answers carry their data in.
 */
const conTag = <Tag>(Tag: Tag) => ({ ...aceptada(), Tag })

/** A refusal of one item is noted, and does not stop the others. */
function intentar<Item, Resultado>(tag: Item, errores: Veredicto<Item>[], paso: () => Resultado) {
  try {
    return paso()
  } catch (error) {
    // Only refusals are collected. Any other error is a fault in the program and goes on up, and a
    // refused step returns undefined, which callers test for.
    if (!(error instanceof Rechazo)) throw error
    errores.push({ mensaje: error.message, tag })
  }
}

export const rutasCajas = below('/api/Produccion/IndividualProduction', [
  get('/ManufacturedElementsAssignedToThePalletInProgress', ({ datos, numero }) => {
    // Refused if the point has no pallet in progress. Cantidad is the number of boxes a full
    // pallet takes, not the number already on it.
    const { envasado, idPale } = registroAbierto(datos, numero('palletizingPointId'))
    return conTag<CajasDelPaleEnCurso>({
      PuntoPaletizadoRegistro: { Cantidad: envasado.EnvasesPorPale },
      ArticuloElaborado: articulosElaboradosDe(datos, idPale),
    })
  }),

  get('/ElaboratedItemXCode', ({ datos, query }) =>
    aceptada(comoArticuloElaborado(datos, cajaDe(datos, query.code))),
  ),

  get('/ManufacturedItemsXSerialNumber', ({ datos, numero }) => {
    const cajas = articulosElaboradosDe(datos, paleDe(datos, numero('itemSerialNumberId')).Id)
    // An existing pallet without boxes is answered as a refusal, not as an empty list.
    return cajas.length ? aceptada(cajas) : rechazada('El palé no tiene cajas.')
  }),

  post<string[]>('/AssociateAElementsManufacturedWithAPallet', ({ datos, numero, body }) => {
    // There is no intentar here, so the first box refused ends the loop and the ones after it are
    // not tried.
    for (const codigo of body) asociarCaja(datos, codigo, numero('idItemSerialNumber'))
    return conTag([])
  }),

  post<RegistroActividad[]>('/AssociateArticleManufacturedWithActivityRegistry', ({ datos, body }) => {
    const veredictos: RegistrosGuardados = { OK: [], ERROR: [] }
    for (const lectura of body) {
      // A reading without a box id is passed on as 0, and each reading ends up in OK or in ERROR
      // on its own.
      const fila = intentar(lectura, veredictos.ERROR, () =>
        anotarActividad(datos, lectura.ArticuloElaborado.Id ?? 0, lectura),
      )
      if (fila) veredictos.OK.push({ tag: comoRegistroActividad(datos, fila) })
    }
    return conTag(veredictos)
  }),

  post<ArticuloElaborado[]>(
    '/AssociateArticlesManufacturedWithActivitysRegistry',
    ({ datos, numero, body }) => {
      // Looked up before the loop, so an unknown pallet refuses the whole request instead of being
      // noted once for every box.
      const pale = paleDe(datos, numero('idItemSerialNumber'))
      const errores: CajasNoGuardadas = { ERROR_AE: [], ERROR_RA: [] }
      for (const leida of body) {
        const caja = intentar(leida, errores.ERROR_AE, () => asociarCaja(datos, leida.CodigoBarras, pale.Id))
        // The readings of a refused box are not tried. With three boxes and the second refused,
        // ERROR_AE has one entry and the readings of the first and third are still recorded.
        if (!caja) continue
        // Readings that already have an Id were saved before and are skipped, so sending a box
        // again does not record them twice.
        for (const lectura of leida.ArticuloRegistro?.filter(({ Id }) => !Id) ?? []) {
          // Done before the attempt, so that a reading returned in ERROR_RA names the box it
          // belongs to.
          lectura.ArticuloElaborado = { ...lectura.ArticuloElaborado, CodigoBarras: caja.CodigoBarras }
          intentar(lectura, errores.ERROR_RA, () => anotarActividad(datos, caja.Id, lectura))
        }
      }
      return conTag(errores)
    },
  ),

  del('/RemoveElementAssociationManufacturedFromAPallet', ({ datos, query }) => {
    const caja = datos.cajas.find(({ CodigoBarras }) => CodigoBarras === query.manufacturedArticleCode)
    // An unknown box and a box on no pallet get the same answer.
    if (!caja?.idPale) return rechazada('La caja no está en ningún palé.')
    // The box itself stays in the data, free to go on another pallet.
    caja.idPale = 0
    return aceptada()
  }),

  del('/RemoveElementAssociationManufacturedFromAActivityRegistry', ({ datos, numero }) => {
    const fila =
      porId(datos.actividadesCaja, numero('idRegistroActividad')) ??
      rechazar('El registro de actividad no existe.')
    quitar(datos.actividadesCaja, fila)
    return aceptada()
  }),
])
