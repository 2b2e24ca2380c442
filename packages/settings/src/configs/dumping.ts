import type { Entidad } from '@tillora/common/entidad'
import { defineConfig } from '../defineConfig'

export const dumping = defineConfig({
  'Volcado.LecturaCodigoBarrasPorDefecto': { defaultValue: false },
  'Volcado.ConfirmacionAntesDeVolcar': { defaultValue: true },
  'Volcado.VolcarPorLecturaNFC': { defaultValue: false },
  'Volcado.VolcarPorLecturaNFCTrabajarConIdInverso': { defaultValue: false },
  'Volcado.LineaProduccionEstablecidaPorDefecto': { defaultValue: null as Entidad | null },
  'Volcado.PuntoVolcadoEstablecidoPorDefecto': { defaultValue: null as Entidad | null },
})
