/*
 * Registers the presence area: the lists it adds to the demo data, its seeding, routes,
 * procedures, parameters and menu. The area's code works on those lists: a request to leave the
 * line becomes a row of salidasAseo, and marcar refuses the workers in trabajadoresDeBaja.
 */
import type { DispositivoAcceso } from '@tillora/common/production/presencia'
import type { Area } from '../../area'
import { rutasAseos, type SalidaAseo } from './aseos'
import { procedimientosPresencia, rutasPresencia, rutasProduccion } from './routes'
import { sembrarPlantilla } from './seeds'

/**
 * Each call builds new lists, so data sets do not share rows. The casts give the empty arrays
 * their row types. For seHaceEn, actividadUnica goes before reglasActividad: a line listed there
 * admits that activity and no other.
 */
export const records = () => ({
  /** An activity that is not listed is done on every line that has no `actividadUnica`, for as long as it takes. */
  reglasActividad: [] as { idActividad: number; idsLinea?: number[]; minutosPermitidos?: number }[],
  actividadUnica: [] as { idLinea: number; idActividad: number }[],
  incidenciasMarcaje: [] as { Id: number; idLinea: number; idTrabajador: number; Descripcion: string }[],
  /** Workers whose clockings are refused. */
  trabajadoresDeBaja: [] as number[],
  salidasAseo: [] as SalidaAseo[],
  dispositivosAcceso: [] as DispositivoAcceso[],
  recalculosDeJornada: [] as { idLinea: number; desde: string }[],
  reiniciosDeCaptura: [] as string[],
})

/**
 * Parameter values are text, so 'true' is a string and not a boolean. The names of each menu entry
 * stand in the order Spanish, English, French.
 */
export const area: Area = {
  block: 54,
  seed: sembrarPlantilla,
  routes: [...rutasPresencia, ...rutasProduccion, ...rutasAseos],
  procedures: procedimientosPresencia,
  parameters: { MostrarTurnosPresencia: 'true', PermitirReiniciarServicioCapturaMarcajesAPP: 'true' },
  menu: [
    {
      lugar: 200,
      Id: 6601,
      modulo: 7541,
      Formulario: '/presence/workerRecords/workerRecords',
      nombres: ['Consulta marcajes', 'Clockings', 'Consultation des pointages'],
    },
    {
      lugar: 201,
      Id: 6619,
      modulo: 7541,
      Formulario: '/presence/workerRecords/newMassiveRecords',
      nombres: ['Marcajes masivos', 'Mass clockings', 'Pointages groupés'],
    },
    {
      lugar: 202,
      Id: 6621,
      modulo: 7546,
      Formulario: '/production/productionLines/productiveActivityLine',
      nombres: ['Actividades productivas en línea', 'Activities on the line', 'Activités sur la ligne'],
    },
    {
      lugar: 203,
      Id: 6620,
      modulo: 7546,
      Formulario: '/production/workerRecords/workersActivity',
      nombres: ['Actividades trabajadores', 'Worker activities', 'Activités des travailleurs'],
    },
    {
      lugar: 204,
      Id: 6618,
      modulo: 7546,
      Formulario: '/production/accessDevice/accessDeviceActivity',
      nombres: ['Actividades dispositivos', 'Device activities', 'Activités des terminaux'],
    },
  ],
}
