import { containsTyped } from '@/components/common/search/searchRecords'
import { findRecord, type Entidad } from '@tillora/common/entidad'
import type {
  ActividadProduccion,
  Asignacion,
  IncidenciaMarcaje,
  MarcajeCerco,
} from '@tillora/common/production/presencia'
import type { Trabajador, TurnoHorario } from '@tillora/common/sujetos'
import { BkDateTimeSupport } from '@/js/common/BKConversionSupport'
import { valueAt } from '@/js/utils/valueAt'
import { marcajeOf } from '../clocking/marcaje'
import type { Situacion } from '../clocking/situacion'
import { rowsOf } from '../clocking/whoNeedsIt'

/** A worker on the line, as the ERP tells it. A worker may stand twice. */
export interface LoadedEntry extends Asignacion {
  Id: number
  Trabajador: Trabajador
  TurnoHorario?: TurnoHorario | null
  FueraDeLinea?: boolean
}

type Ticked<Row> = Row & { checked: boolean }

export interface LineEntry extends Ticked<LoadedEntry> {
  ActividadProduccion?: Ticked<ActividadProduccion> | null
  TurnoHorario?: Ticked<TurnoHorario> | null
  Incidencias: IncidenciaMarcaje[]
  lastRecordError?: boolean
  lastRecordErrorText?: string
}

export const actividadesOf = (entries: LineEntry[]) =>
  entries.flatMap(entry => entry.ActividadProduccion ?? [])
export const turnosOf = (entries: LineEntry[]) => entries.flatMap(entry => entry.TurnoHorario ?? [])

/** A newcomer is ticked only if all were. */
const tickOf = <Row extends { checked: boolean }>(before: Row[], isSame: (row: Row) => boolean) =>
  before.find(isSame)?.checked ?? before.every(row => row.checked)

/** With the ticks of the entries `before`; without any, all is ticked. */
export function entriesOf(loaded: LoadedEntry[], before: LineEntry[] = []): LineEntry[] {
  const ticked = <Row extends { Id: number }>(row: Row | null | undefined, earlier: Ticked<Row>[]) =>
    row && { ...row, checked: tickOf(earlier, ({ Id }) => Id === row.Id) }
  const [actividades, turnos] = [actividadesOf(before), turnosOf(before)]

  const entries = loaded.map((entry): LineEntry => {
    const isSameWorker = ({ Trabajador }: LineEntry) => Trabajador.Id === entry.Trabajador.Id
    return {
      ...entry,
      checked:
        before.find(other => isSameWorker(other) && other.Id === entry.Id)?.checked ??
        tickOf(before, isSameWorker),
      ActividadProduccion: ticked(entry.ActividadProduccion, actividades),
      TurnoHorario: ticked(entry.TurnoHorario, turnos),
      Incidencias: [],
    }
  })
  for (const entry of entries) showUnticked(entry, actividades, turnos)
  // All who showed have left, or got an activity that was unticked: the line would look deserted. Whoever has no shift
  // still shows then.
  const turnosLeft = turnosOf(entries)
  const isShiftOver =
    turnosLeft.length > 0 &&
    turnos.some(({ checked }) => checked) &&
    !turnosLeft.some(({ checked }) => checked)
  if (isShiftOver || !inSelection(entries).length)
    for (const entry of entries) {
      showUnticked(entry)
      entry.checked = false
    }
  return entries
}

/** Nobody has unticked an activity or a shift that is not among the `known`: it hides no worker, but ticks none. */
function showUnticked(entry: LineEntry, ...known: { Id: number }[][]) {
  for (const [n, hides] of [entry.ActividadProduccion, entry.TurnoHorario].entries()) {
    if (!hides || hides.checked || findRecord(known[n], hides)) continue
    hides.checked = true
    entry.checked = false
  }
}

/** Who else would show, with the activities and shifts that are ticked now. */
export function showsBeside(entries: LineEntry[]) {
  const actividades = actividadesOf(entries).map(row => ({ ...row }))
  const turnos = turnosOf(entries).map(row => ({ ...row }))
  return ({ ActividadProduccion, TurnoHorario }: LineEntry) =>
    tickOf(actividades, ({ Id }) => Id === ActividadProduccion?.Id) &&
    (!TurnoHorario || tickOf(turnos, ({ Id }) => Id === TurnoHorario.Id))
}

/**
 * Unticking an activity or a shift takes its workers out, whatever their own tick says. Whoever is on no activity does
 * not go along with those of a chosen one.
 */
export function inSelection(entries: LineEntry[]) {
  const areAllTicked = actividadesOf(entries).every(({ checked }) => checked)
  return entries.filter(
    ({ ActividadProduccion, TurnoHorario }) =>
      (ActividadProduccion?.checked ?? areAllTicked) && (TurnoHorario?.checked ?? true),
  )
}

export const matchesText = ({ Trabajador }: LineEntry, text: string) =>
  [Trabajador.Sujeto.NombreCompleto, Trabajador.Codigo].some(field => containsTyped(field, text))

/** By character codes: "Zoe" comes before "Álvaro". */
export function sortEntries(entries: LineEntry[], path: string) {
  const textOf = (entry: LineEntry) => String(valueAt(entry, path) ?? '')
  return entries.sort((a, b) => Number(textOf(a) > textOf(b)) - Number(textOf(a) < textOf(b)))
}

export const oncePerWorker = <Row extends { Trabajador: Trabajador }>(rows: Row[]) =>
  rows.filter((row, n) => rows.findIndex(other => other.Trabajador.Id === row.Trabajador.Id) === n)

export const entriesOfWorkers = <Row extends { Trabajador: Trabajador }>(
  entries: Row[],
  workers: Trabajador[],
) => entries.filter(({ Trabajador }) => findRecord(workers, Trabajador))

/** A further clocking on the activity that a worker is on ends it. */
export const endRecords = (entries: LineEntry[], linea: Entidad, instant: Date) =>
  entries.flatMap(({ Trabajador, ActividadProduccion }) =>
    ActividadProduccion ? marcajeOf(Trabajador, ActividadProduccion, linea, instant) : [],
  )

/** `now`: what the workers are on. */
export function lineChangeRecords(
  workers: Trabajador[],
  now: Situacion[],
  linea: Entidad,
  actividad: ActividadProduccion,
  instant: Date,
): MarcajeCerco[] {
  const justBefore = BkDateTimeSupport.AddSeconds(instant, -1)
  return workers.flatMap(worker => [
    ...rowsOf(now, worker).flatMap(({ ActividadProduccion: current, LineaProduccion }) =>
      current?.ModoMarcaje === 1 ? marcajeOf(worker, current, LineaProduccion ?? null, justBefore) : [],
    ),
    marcajeOf(worker, actividad, linea, instant),
  ])
}

export const markFailed = (entry: LineEntry, lastRecordErrorText?: string) =>
  void Object.assign(entry, { lastRecordError: true, lastRecordErrorText })
