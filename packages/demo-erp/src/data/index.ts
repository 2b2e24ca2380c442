import type { ConfiguracionDistribucionAPP } from '@tillora/common/distribucion'
import { createAdjuntos } from './adjuntos'
import { createAlertas } from './alertas'
import { createComplementarios } from './complementarios'
import { createParametros } from './parametros'
import { createEntornos } from './entornos'
import { createPersonalizaciones } from './personalizaciones'
import { createProcesos } from './procesos'
import { createUsuarios } from './usuarios'
import { crearCasa } from './packing'

export type DataSet = 'demo' | 'large'

/** One packing house. Each field is a list of records that `/_control/records` can read and replace. */
export const createDatos = (set: DataSet) => ({
  usuarios: createUsuarios(),
  procesos: createProcesos(),
  parametros: createParametros(),
  alertas: createAlertas(),
  adjuntos: createAdjuntos(),
  /** The first is the customer's, as a data URL. */
  logos: [] as string[],
  versiones: [] as ConfiguracionDistribucionAPP[],
  sesiones: [] as { token: string; usuario: string }[],
  ...createComplementarios(),
  ...createEntornos(),
  ...createPersonalizaciones(),
  ...crearCasa(set),
})

export type Datos = ReturnType<typeof createDatos>
