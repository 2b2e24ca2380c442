/*
 * Device settings for dumping: confirmation starts on, and reading by barcode or NFC starts off.
 * The casts give the empty list and the nulls their full types, without which no user, line or
 * point could be assigned.
 */
import type { LineaProduccion, PuntoVolcado } from '@tillora/common/traceability/linea'
import { defineConfig } from '../defineConfig'

export const dumping = defineConfig({
  'Volcado.LecturaCodigoBarrasPorDefecto': { defaultValue: false },
  'Volcado.ConfirmacionAntesDeVolcar': { defaultValue: true },
  /** Who has switched that off here, while others are signed in. */
  'Volcado.UsuariosSinConfirmacion': { defaultValue: [] as string[] },
  'Volcado.VolcarPorLecturaNFC': { defaultValue: false },
  'Volcado.VolcarPorLecturaNFCTrabajarConIdInverso': { defaultValue: false },
  'Volcado.LineaProduccionEstablecidaPorDefecto': { defaultValue: null as LineaProduccion | null },
  'Volcado.PuntoVolcadoEstablecidoPorDefecto': { defaultValue: null as PuntoVolcado | null },
})
