import type { ArticuloElaborado, RegistroActividad } from '@tillora/common/traceability/caja'
import type { Subject } from '@/composables/useErpCall'

/** A box whose reply is late holds up no other. */
export const cajaSubject = (codigo: string): Subject => `caja:${codigo}`

/** No box code begins as an activity label does. */
export const isActividadEtiqueta = (codigo: string) => codigo.startsWith('80')

/** What the ERP knows a box by. As text: it may send a code as a number, or none. */
export const lookupCodigo = (codigo: string) => String(codigo).slice(-20)

export const codigoOf = ({ CodigoBarras, IdUnicoCodigoBarras }: ArticuloElaborado) =>
  String(CodigoBarras || IdUnicoCodigoBarras)

/** A label is "80", three places for the activity and seven for the worker's card. */
export const registroFromEtiqueta = (
  etiqueta: string,
  caja: RegistroActividad['ArticuloElaborado'],
): RegistroActividad => ({
  IdUnicoCodigoBarras: etiqueta,
  ArticuloElaborado: caja,
  ActividadProduccion: { Codigo: etiqueta.slice(2, 5) },
  Trabajador: { Codigo: etiqueta.slice(5, 12).replace(/^0+/, '') },
})
