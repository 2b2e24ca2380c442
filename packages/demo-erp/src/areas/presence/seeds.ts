/*
 * Fills the demo with lines, activities, rules, workers, marks, incidents and access terminals.
 * sembrarPlantilla is the way in; it hands the workers to sembrarTrabajadores, which walks the
 * PLANTILLA table. Ids are fixed numbers from 54_001 up, so that records can point at one another,
 * and only marks take theirs from siguienteId. Mark times are relative to the moment of seeding,
 * which keeps the working day current.
 */
import type { Datos } from '../../data'
import { siguienteId } from '../../packing/buscar'
import { enDias, hoyHaceMinutos } from '../../packing/fechas'
import { linea } from '../../packing/seeds/lineas'
import { actividad, trabajador } from '../../packing/seeds/personal'

const MESAS = 54
const MONTAJE = 154

/**
 * Codigo comes after the spread so that it wins over one given by actividad. Entries not taken out
 * by name below still reach the data through Object.values.
 */
const ACTIVIDADES = {
  embolsado: { ...actividad(54_001, 'Embolsado', 'Embolsado'), Codigo: 'EMB' },
  etiquetado: { ...actividad(54_002, 'Etiquetado', 'Etiquetado'), Codigo: 'ETI', ModoMarcaje: 1 },
  descanso: { ...actividad(54_003, 'Descanso', 'Descanso'), Codigo: 'DES' },
  montaje: { ...actividad(54_004, 'Montaje de cajas', 'Montaje'), Codigo: 'MON' },
  presencia: { ...actividad(54_005, 'Presencia', 'Presencia'), Codigo: 'PRE' },
  aseos: { ...actividad(54_006, 'Aseos', 'Aseos'), Codigo: 'ASE' },
  ninguna: { ...actividad(54_007, 'Sin actividad asignable', 'No asignable'), Codigo: 'NOA' },
}
const { embolsado, etiquetado, descanso, montaje, presencia } = ACTIVIDADES

const fijos = {
  GruposTrabajadores: [{ Id: 54_001, Codigo: 'FIJ', Descripcion: 'Fijos' }],
  turno: { Id: 54_001, Descripcion: 'Mañana' },
}
const refuerzo = {
  GruposTrabajadores: [{ Id: 54_002, Codigo: 'REF', Descripcion: 'Refuerzo' }],
  turno: { Id: 54_002, Descripcion: 'Partido' },
}

/** Name, surname, group and shift; then line, activity and minutes of rest, for those who have come in. */
const PLANTILLA = [
  ['Carmen', 'Soler', fijos, MESAS, embolsado, 15],
  ['Andrei', 'Munteanu', fijos, MESAS, embolsado, 30],
  ['Fátima', 'Benali', fijos, MESAS, etiquetado, 20],
  ['Pau', 'Ribes', refuerzo, MESAS, etiquetado, 0],
  ['Inés', 'Cano', refuerzo, MESAS, embolsado, 0],
  ['Óscar', 'Vidal', undefined, MESAS, null, 0],
  ['Teresa', 'Mompó', fijos, MONTAJE, montaje, 0],
  ['Karim', 'Haddad', refuerzo],
  ['Elena', 'Bosch', refuerzo],
] as const

function sembrarTrabajadores(datos: Datos) {
  for (const [n, [nombre, apellido, resto, idLinea, suya, descansado]] of PLANTILLA.entries()) {
    // The place in PLANTILLA gives the id: the second row is 54_002 and the sixth 54_006. The
    // incidents below name those two numbers, so moving rows would give them to other people.
    const idTrabajador = 54_001 + n
    datos.trabajadores.push({
      ...trabajador(idTrabajador, nombre, apellido, resto),
      Codigo: `${idTrabajador}`,
    })
    // The card carries the same text as the worker's Codigo, so typing the number and scanning the
    // card find the same person.
    datos.tarjetasTrabajador.push({ tarjeta: `${idTrabajador}`, idTrabajador })
    // Rows without a line leave a worker and a card but no marks: those people have not come in.
    if (!idLinea) continue

    const marcar = (idActividad: number, FechaHora: string, enLinea: number = idLinea) =>
      datos.marcajes.push({ Id: siguienteId(datos), idTrabajador, idActividad, idLinea: enLinea, FechaHora })
    // Yesterday gets two marks of the worker's own activity. The row whose activity is null gets
    // none.
    if (suya) for (const hora of ['07:00', '14:30']) marcar(suya.Id, enDias(-1, hora))
    marcar(presencia.Id, hoyHaceMinutos(240 - n), 0)
    // Work starts ten minutes after arrival. A worker on a line without an activity is marked with
    // activity 0, the case that the second incident describes.
    marcar(suya?.Id ?? 0, hoyHaceMinutos(240 - 10 - n))
    if (!descansado) continue
    marcar(descanso.Id, hoyHaceMinutos(90))
    // Going back to work closes the rest: 30 minutes of rest put this mark 60 minutes ago.
    marcar(suya.Id, hoyHaceMinutos(90 - descansado))
  }
}

export function sembrarPlantilla(datos: Datos) {
  const conAseos = { ZonasAutorizadasAseos: [{ Id: 54_001 }], TrabajadoresFueraLineaAutorizados: 2 }
  datos.lineas.push(
    linea(MESAS, 'Mesas de embolsado', 'Embolsado', { ...conAseos, PuntosDeVolcado: [] }),
    linea(MONTAJE, 'Montadora de cajas', 'Montadora', { PuntosDeVolcado: [] }),
  )
  datos.actividades.push(...Object.values(ACTIVIDADES))
  // Of the seeded rests of 15, 30 and 20 minutes, only the one of 30 goes over this limit of 20.
  // It belongs to the worker of the first incident.
  datos.reglasActividad.push(
    { idActividad: descanso.Id, minutosPermitidos: 20 },
    { idActividad: montaje.Id, idsLinea: [MONTAJE] },
  )
  datos.actividadUnica.push({ idLinea: MONTAJE, idActividad: montaje.Id })
  sembrarTrabajadores(datos)
  datos.incidenciasMarcaje.push(
    { Id: 54_001, idLinea: MESAS, idTrabajador: 54_002, Descripcion: 'Descanso más largo de lo permitido.' },
    { Id: 54_002, idLinea: MESAS, idTrabajador: 54_006, Descripcion: 'Marcaje sin actividad.' },
  )

  const terminales = [
    ['Terminal de las mesas', embolsado],
    ['Terminal de la etiquetadora', etiquetado],
    ['Terminal del comedor', descanso],
    ['Torno de entrada', presencia],
  ] as const
  // Activities are compared by identity, which works because the table holds the very objects of
  // ACTIVIDADES. The terminal for presence is the one that does not allow its activity to be
  // changed, and /DispositivosAcceso refuses to do so.
  for (const [n, [Nombre, ActividadProduccion]] of terminales.entries())
    datos.dispositivosAcceso.push({
      Id: 54_001 + n,
      Nombre,
      ActividadProduccion,
      PermiteCambioActividad: ActividadProduccion !== presencia,
      DispositivoEnIncidencia: ActividadProduccion === descanso,
    })
}
