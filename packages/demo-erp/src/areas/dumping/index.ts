/*
 * Puts the dumping area together for the rest of the program: its empty record lists, its seed,
 * its routes and procedures, its parameters and its menu entry. The lists made by records are the
 * ones that the seed fills and the routes read and change.
 */
import type { Area } from '../../area'
import { procedimientosCola, rutasCola } from './cola'
import { rutasDestrio } from './destrio'
import { rutasPunto } from './punto'
import { rutasRecuperacion } from './recuperacion'
import { sembrar } from './seeds'
import { rutasVolcado } from './volcado'

/**
 * Each call makes new arrays, so two sets of data never share rows. The casts give the empty
 * arrays their row types.
 */
export const records = () => ({
  recuperaciones: [] as { Id: number; idVolcado: number; envases: number; kilos: number; Fecha: string }[],
  destrios: [] as { idVolcado: number; idPale: number }[],
  envasesDestrio: [] as { idFamilia: number; idEnvase: number }[],
  /** The links in force between dump points and production outputs (type 1) or palletizing points (type 3). */
  enlacesPuntoVolcado: [] as {
    /**
     * Closing a link goes by this Id. An element without a link is sent to the app with Id 0.
     */
    Id: number
    idPuntoVolcado: number
    tipo: number
    idElemento: number
    FechaInicio: string | null
  }[],
})

export const area: Area = {
  block: 41,
  seed: sembrar,
  routes: [...rutasPunto, ...rutasVolcado, ...rutasCola, ...rutasRecuperacion, ...rutasDestrio],
  procedures: procedimientosCola,
  parameters: { RegistrarDestrioEnVolcado: 'true', ImprimirEtiquetaRecuperadoVolcado: 'true' },
  menu: [
    {
      lugar: 10,
      Id: 6624,
      modulo: 7529,
      Formulario: '/production/traceability/dumpAndRecoverMerchandise/FrmDumpMerchandiseLogisticUnitHome',
      nombres: ['Volcado', 'Dumping', 'Déversement'],
    },
  ],
}
