import type { ConId } from '@tillora/common/entidad'
import type { MarcajeCerco } from '@tillora/common/production/presencia'
import { verdictOf, type RespuestaValidacion, type Verdict } from '@tillora/common/respuesta'
import type { ErpSteps, WriteOptions } from '@/composables/useErpCall'
import eventBus, { type EventBusEvents } from '@/js/event-bus'
import { callMakeNewRecordsWorkers } from '@/js/services/presence/clockings'
import { formatDate } from '@/js/utils/date'

/** The ids of a clocking. Whole, with the pictures of its worker, it would fill the device's storage. */
export type Marcado = EventBusEvents['some-records-done'][number]

const NAMES = 3

const marcadoOf = ({ Trabajador, ActividadProduccion, LineaProduccion }: MarcajeCerco): Marcado => ({
  trabajador: Trabajador.Id,
  actividad: ActividadProduccion?.Id,
  linea: LineaProduccion?.Id,
})

/** Whether one more clocking would end what one of these has begun. Without a line it is made on the worker's own. */
export const isAmong = (
  done: Marcado[],
  trabajador: ConId | null,
  actividad: ConId | null,
  linea?: MarcajeCerco['LineaProduccion'],
) =>
  done.some(
    other =>
      other.trabajador === trabajador?.Id &&
      other.actividad === actividad?.Id &&
      (!other.linea || !linea?.Id || other.linea === linea.Id),
  )

function describe(marcajes: MarcajeCerco[]) {
  const names = [
    ...new Set(marcajes.map(({ Trabajador: { Sujeto } }) => Sujeto.NombreSujeto ?? Sujeto.Nombre)),
  ]
  const { ActividadProduccion, LineaProduccion, FechaHora } = marcajes.at(-1)!
  return [
    names.slice(0, NAMES).join(', ') + (names.length > NAMES ? ` +${names.length - NAMES}` : ''),
    ActividadProduccion?.Nombre,
    LineaProduccion?.Nombre,
    formatDate(FechaHora, 'DD/MM/YYYY HH:mm:ss'),
  ].filter(Boolean)
}

interface Options extends WriteOptions {
  /** What they are for, unless their activity says it. */
  title?: string
  /** Takes these off the screen: at the next tap they would end what they have begun. */
  onDone: (done: Marcado[]) => unknown
  shownByReload?: true
  onRefused: (refusal: Verdict<RespuestaValidacion<MarcajeCerco[]>>) => unknown
}

/** From whichever screen, clockings are the same work, and each worker is its place. */
export const sendMarcajes = (
  steps: ErpSteps,
  marcajes: MarcajeCerco[],
  { title, onDone, shownByReload, ...options }: Options,
) =>
  steps.writeAction(
    async () => {
      const reply = await callMakeNewRecordsWorkers(marcajes)
      const verdict = verdictOf(reply)
      // Told here, since a late refusal has no other way to the screens.
      if (verdict && !verdict.Valor && Array.isArray(reply.tag))
        eventBus.emit('some-records-done', reply.tag.map(marcadoOf))
      return reply
    },
    {
      ...options,
      subject: marcajes.map(({ Trabajador }) => `trabajador:${Trabajador.Id}` as const),
      counts: {
        as: 'marcaje',
        what: [title, ...describe(marcajes)].filter(Boolean).join(' · '),
        sent: marcajes.map(marcadoOf),
        onDone,
        shownByReload,
      },
    },
  )
