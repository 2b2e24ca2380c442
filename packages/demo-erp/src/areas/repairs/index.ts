/*
 * Puts the repairs area together: its records, seed, routes, procedures, parameters and menu
 * entries. The handlers live in the modules imported here and work on the records that this one
 * creates. State codes and article codes among the parameters are read from ESTADOS and the seeds,
 * so they cannot drift from what the handlers store.
 */
import type { Area } from '../../area'
import { haceMinutos } from '../../packing/fechas'
import { below } from '../../route'
import { crearNumeroSerie, procedimientos } from './maestros'
import { rutasArticulos } from './rutasArticulos'
import { rutasCierre } from './rutasCierre'
import { rutasIntervenciones } from './rutasIntervenciones'
import { rutasPartes } from './rutasPartes'
import { rutasTrabajo } from './rutasTrabajo'
import { crearReparaciones, DESPLAZAMIENTO, HORAS, sembrar } from './seeds'
import { ESTADOS, type Tickaje } from './tipos'

/**
 * A function, so that each call works out the start of the tickaje afresh, 180 minutes back. Its
 * fin of null leaves it open.
 */
export const records = () => ({
  ...crearReparaciones(),
  tickajes: [{ idTrabajador: 56_001, idPuesto: 56_001, inicio: haceMinutos(180), fin: null }] as Tickaje[],
})

/**
 * crearNumeroSerie stands outside below because it already carries its full path.
 */
export const area: Area = {
  block: 56,
  seed: sembrar,
  routes: [
    ...below('/api/Repairs', [...rutasPartes, ...rutasTrabajo, ...rutasArticulos, ...rutasCierre]),
    ...below('/api/Produccion', rutasIntervenciones),
    crearNumeroSerie,
  ],
  procedures: procedimientos,
  parameters: {
    EstadoDefectoPartesReparacion: ESTADOS.taller.Codigo,
    EstadoDefectoPartesReparacionCalle: ESTADOS.calle.Codigo,
    EstadoParteReapracionInicioDesplazamiento: ESTADOS.trayecto.Codigo,
    EstadoParteReparacionEnCliente: ESTADOS.enCurso.Codigo,
    EstadoValoracionDefectoParteReparacion: ESTADOS.valorado.Codigo,
    EstadoFinalizacionDefectoParteReparacion: ESTADOS.finalizado.Codigo,
    TipoLugarReparacionPorDefecto: '5',
    LineaProduccionDefectoReparaciones: '56',
    ActividadProduccionDefectoReparaciones: '56001',
    ArticuloConsumoReparacion: HORAS.Codigo,
    ArticuloConsumoDesplazamiento: DESPLAZAMIENTO.Codigo,
  },
  menu: [
    {
      lugar: 500,
      Id: 9749,
      modulo: 8551,
      Formulario: '/repairs/repairParts',
      nombres: ['Partes de reparación', 'Repair jobs', 'Bons de réparation'],
    },
    {
      lugar: 501,
      Id: 7637,
      modulo: 8551,
      Formulario: '/repairs/repairsInterventions',
      nombres: ['Intervenciones en partes', 'Time on repair jobs', 'Interventions sur les bons'],
    },
  ],
}
