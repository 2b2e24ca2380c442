/*
 * Puts the packing area together from its parts. The seeds run one after another on a single
 * `datos`, the route lists are spread into one array, and the procedure tables are merged into one
 * object. A procedure name found in two tables would be answered by the table spread last.
 */
import type { Area } from '../area'
import { rutasCostes } from './costes'
import { procedimientosAlmacen } from './lookups/almacen'
import { rutasElementos } from './lookups/elementos'
import { rutasMaestros } from './lookups/maestros'
import { rutaLineasParaPicking } from './lookups/picking'
import { procedimientosMaestros } from './lookups/procedimientos'
import { rutasTrabajadores } from './lookups/trabajadores'
import { procedimientosVentas, rutasTransporte } from './lookups/ventas'
import { sembrarAlmacen } from './seeds/almacen'
import { sembrarJornada } from './seeds/jornada'
import { ampliar } from './seeds/large'
import { sembrarEntradas } from './seeds/partidas'

export { crearCasa as records } from './seeds'

/** The packing house that all the areas work on. */
export const area: Area = {
  seed(datos) {
    // Every seed gets the same `datos`, so a later one sees whatever an earlier one has put there.
    sembrarEntradas(datos)
    sembrarJornada(datos)
    sembrarAlmacen(datos)
  },
  seedLarge: ampliar,
  routes: [
    ...rutasCostes,
    ...rutasMaestros,
    ...rutasElementos,
    ...rutasTrabajadores,
    ...rutasTransporte,
    rutaLineasParaPicking,
  ],
  procedures: { ...procedimientosMaestros, ...procedimientosAlmacen, ...procedimientosVentas },
}
