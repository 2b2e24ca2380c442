import type {
  ArticuloElaborado as Caja,
  CajasNoGuardadas,
  RegistroActividad,
} from '@tillora/common/traceability/caja'
import { findCaja, isCaja, type KnownCaja } from '@/components/common/reading/knownCaja'
import { registroFromEtiqueta } from './cajaCodes'

// One list holds a pallet's boxes, the newest last. What is still to be saved is derived from it.

export const registrosOf = (caja: Caja) => caja.ArticuloRegistro ?? []
export const localRegistros = (caja: Caja) => registrosOf(caja).filter(({ Id }) => !Id)

export const hasEtiqueta = (caja: Caja, etiqueta: string) =>
  registrosOf(caja).some(({ IdUnicoCodigoBarras }) => IdUnicoCodigoBarras === etiqueta)

export const isPending = (caja: Caja) => !caja.Id || !!caja.mensajeError || localRegistros(caja).length > 0
export const pendingOf = (cajas: Caja[]) => cajas.filter(isPending)

export const hasRefusal = (caja: Caja) =>
  !!caja.mensajeError || registrosOf(caja).some(({ mensajeError }) => mensajeError)

export { findCaja }

export const withoutCaja = (cajas: Caja[], known: KnownCaja) => cajas.filter(caja => !isCaja(caja, known))

/** As the newest, in place of its earlier reading. */
export const withCaja = (cajas: Caja[], caja: Caja) => [...withoutCaja(cajas, caja), caja]

export const localCaja = (codigo: string, Id = 0): Caja => ({
  IdUnicoCodigoBarras: codigo,
  CodigoBarras: codigo,
  ArticuloRegistro: [],
  Producto: null,
  Envase: null,
  Id,
  sinSincronizar: true,
})

export const localRegistro = (etiqueta: string, { IdUnicoCodigoBarras, CodigoBarras }: Caja) => ({
  Id: 0,
  ...registroFromEtiqueta(etiqueta, { IdUnicoCodigoBarras, CodigoBarras, Id: 0 }),
})

const changeRegistros = (cajas: Caja[], known: KnownCaja, change: (caja: Caja) => RegistroActividad[]) =>
  cajas.map(caja => (isCaja(caja, known) ? { ...caja, ArticuloRegistro: change(caja) } : caja))

export const withRegistro = (cajas: Caja[], known: KnownCaja, registro: RegistroActividad) =>
  changeRegistros(cajas, known, caja => [...registrosOf(caja), registro])

export const withoutRegistro = (
  cajas: Caja[],
  known: KnownCaja,
  { Id, IdUnicoCodigoBarras }: RegistroActividad,
) =>
  changeRegistros(cajas, known, caja =>
    registrosOf(caja).filter(other => other.Id !== Id || other.IdUnicoCodigoBarras !== IdUnicoCodigoBarras),
  )

/**
 * A label that the ERP has after all, as after a lost reply, is not pending any more. Those of an earlier reading
 * of the box, saved late, are not taken over.
 */
const mergeRegistros = (savedOnes: RegistroActividad[], caja: Caja) => [
  ...savedOnes.filter(
    ({ IdUnicoCodigoBarras }) => !caja.sinSincronizar || hasEtiqueta(caja, IdUnicoCodigoBarras),
  ),
  ...localRegistros(caja).filter(
    local => !savedOnes.some(({ IdUnicoCodigoBarras }) => IdUnicoCodigoBarras === local.IdUnicoCodigoBarras),
  ),
]

export const withErpRegistros = (cajas: Caja[], known: KnownCaja, savedOnes: RegistroActividad[]) =>
  changeRegistros(cajas, known, caja => mergeRegistros(savedOnes, caja))

const isFromErp = (caja: Caja) => !caja.sinSincronizar && !isPending(caja)

/**
 * The ERP's boxes, and after them what only the device has. They were asked for when the list was `asked`: what has been
 * saved or taken off here since is newer.
 */
export function withErpCajas(cajas: Caja[], fromErp: Caja[], asked = cajas) {
  const newer = cajas.filter(caja => isFromErp(caja) && !asked.includes(caja))
  const isGone = (caja: Caja) => findCaja(asked, caja) && !findCaja(cajas, caja)
  const known = fromErp.filter(caja => !isGone(caja)).map(caja => findCaja(newer, caja) ?? caja)
  const current = [...known, ...newer.filter(caja => !known.includes(caja))]
  return cajas
    .filter(caja => !isFromErp(caja))
    .reduce((list, local) => {
      const saved = findCaja(current, local)
      if (!saved) return withCaja(list, { ...local, Id: 0 })
      const { sinSincronizar } = local
      const ArticuloRegistro = mergeRegistros(registrosOf(saved), local)
      return withCaja(list, { ...saved, sinSincronizar, ArticuloRegistro })
    }, current)
}

/** What stays pending after a save: the boxes and labels that the ERP refused, each with its reason. */
export function refusedCajas(sent: Caja[], { ERROR_AE, ERROR_RA }: CajasNoGuardadas) {
  return sent.flatMap((caja): Caja[] => {
    const refusal = ERROR_AE.find(({ tag }) => isCaja(caja, tag))
    const registros = ERROR_RA.filter(({ tag }) => isCaja(caja, tag.ArticuloElaborado)).map(
      ({ tag, mensaje }) => ({ ...tag, Id: 0, mensajeError: mensaje }),
    )
    if (refusal) return [{ ...caja, mensajeError: refusal.mensaje }]
    const saved = { ...caja, mensajeError: undefined, sinSincronizar: false }
    return registros.length ? [{ ...saved, ArticuloRegistro: registros }] : []
  })
}

export const pendingFirst = (cajas: Caja[]) => [
  ...pendingOf(cajas),
  ...cajas.filter(caja => !isPending(caja)),
]
