/*
 * Plugs the kilo records into the program: their empty list, seed, routes, menu entry and a
 * procedure that filters the raw materials by the text it receives.
 */
import type { LineaProduccionArticuloUtilizado } from '@tillora/common/production/materiaPrima'
import type { Area } from '../../area'
import { filtrar } from '../../procedure'
import { materiasPrimas, rutasKilos } from './routes'
import { sembrarKilos } from './seeds'

/**
 * Builds a new array on each call, so two sets of data never share their records.
 */
export const records = () => ({ registrosKilos: [] as LineaProduccionArticuloUtilizado[] })

export const area: Area = {
  seed: sembrarKilos,
  routes: rutasKilos,
  procedures: {
    APPTILLORA_ArticuloMateriaPrimaLeerXFiltro: ({ datos, parametro }) =>
      filtrar(materiasPrimas(datos), parametro('CadenaFiltro')),
  },
  menu: [
    {
      lugar: 60,
      Id: 7634,
      modulo: 7529,
      Formulario: '/production/traceability/frmKiloRecord',
      nombres: ['Registro de Kilos', 'Kilo record', 'Registre des kilos'],
    },
  ],
}
