/*
 * Gathers what the shell area starts with and what it offers to callers. `records` builds new
 * arrays at each call, so two sets of data share no rows, and the times of the alerts count from
 * that call. Sessions, processes, parameters, logos and versions start empty. `area` joins the
 * routes of five modules and adds the procedures and the default parameters, whose values are
 * strings, not booleans.
 */
import type { ConfiguracionDistribucionAPP } from '@tillora/common/distribucion'
import type { Area } from '../../area'
import type { FilaProceso } from '../../menu'
import { rutasAcceso } from './acceso'
import { rutasAlertas } from './alertas'
import { rutasAplicacion } from './aplicacion'
import { rutasEntorno } from './entorno'
import { rutasParametros } from './parametros'
import { procedimientosEntorno } from './procedures'
import { createAlertas } from './seeds/alertas'
import { createEntornos } from './seeds/entornos'
import { createUsuarios } from './seeds/usuarios'

export const records = () => ({
  usuarios: createUsuarios(),
  sesiones: [] as { token: string; usuario: string }[],
  /** The menu rows of all the areas, as `parametros` are their parameters. */
  procesos: [] as FilaProceso[],
  parametros: [] as { Codigo: string; Valor: unknown }[],
  alertas: createAlertas(),
  /** The first is the customer's, as a data URL. */
  logos: [] as string[],
  versiones: [] as ConfiguracionDistribucionAPP[],
  ...createEntornos(),
})

export const area: Area = {
  routes: [...rutasAcceso, ...rutasAlertas, ...rutasAplicacion, ...rutasEntorno, ...rutasParametros],
  procedures: procedimientosEntorno,
  parameters: { PermitirEstablecerEntornoDeTrabajo: 'true', ForzarVisibilidadBarraInformativa: 'true' },
}
