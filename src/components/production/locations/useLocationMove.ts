import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type {
  ReferenciaPale,
  ResultadoCambioUbicacion,
  Ubicacion,
} from '@tillora/common/traceability/ubicacion'
import { onScopeDispose, ref, shallowRef, watch } from 'vue'
import { isUnitLabel } from '@/components/common/palletFinder/usePaleSearch'
import { refuseReading } from '@/components/common/reading/refuseReading'
import { recordsContaining } from '@/components/common/search/searchRecords'
import { alertRefusal, connectionText, tellNotSent, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shieldUntilSeen } from '@/js/common/feedback/dialogs'
import { MOVES, sendMove } from '@/js/common/locationMoves/BkSynchronizationSupport'
import {
  guardarMovimientosDeAlmacenPendientes,
  obtenerMovimientosDeAlmacenPendientes,
} from '@/js/common/locationMoves/storedMoves'
import { t, withColon } from '@/js/i18n'
import { isPale, nameOf, type Lectura } from './lecturas'
import { describeMove, useDestinos } from './useDestinos'
import { modosLectura, useLocationModes } from './useLocationModes'

/** The queue holds numbers alone. */
const referenceOf = ({ NumeroSerie, CodigoBarrasPale }: Lectura): ReferenciaPale =>
  NumeroSerie ? { NumeroSerie } : { CodigoBarrasPale }

interface Move<Pale extends Lectura = Lectura> {
  pales: Pale[]
  destino: Ubicacion
}
const describeMoves = (moves: Move[]) =>
  moves.map(({ pales, destino }) => describeMove(pales, destino)).join(', ')

const isNumber = (codigo: string) => /^\d+$/.test(codigo)

export const alertQueueNotSaved = () =>
  BkNotification.Alert(t('production.locations.queueNotSaved'), t('common.error'))

/** The pallets that were read, their destination, and the move: at once, or into the queue. */
export function useLocationMove() {
  const erp = useErpCall({ subject: MOVES })
  const lecturas = shallowRef<Lectura[]>([])
  const resultados = shallowRef<ResultadoCambioUbicacion[]>([])
  const isSummaryOpen = ref(false)
  /** By the last "Confirm", which tells its own outcome. */
  let sent: Lectura[] = []
  let moving: Lectura[] = []
  const modes = useLocationModes(() => lecturas.value.length > 0)
  const { modoLectura, isOffline } = modes
  const { ubicacionDestino, ...destinos } = useDestinos(
    lecturas,
    () => modoLectura.value === modosLectura.MULTIPLE,
    lectura => moving.includes(lectura),
  )

  watch(modoLectura, () => (lecturas.value = []), { flush: 'sync' })
  watch(isOffline, offline => void (offline || (lecturas.value = [])), { flush: 'sync' })

  /** With a destination the pallets were to be moved, and "Confirm" was forgotten. `next` takes their place. */
  function tellForgotten(next?: Lectura) {
    const forgotten = lecturas.value.filter(
      lectura => !sent.includes(lectura) && !(next && nameOf(next) === nameOf(lectura)),
    )
    if (forgotten.length && ubicacionDestino.value)
      tellNotSent(describeMoves(destinos.movesTo(ubicacionDestino.value, forgotten)))
  }
  onScopeDispose(tellForgotten)

  const tellRepeated = () => BkNotification.Toast(t('production.locations.changeLocation.action.alreadyRead'))

  /** Whether it was taken. */
  function addLectura(lectura: Lectura) {
    const others = modoLectura.value === modosLectura.MULTIPLE ? lecturas.value : []
    const isRepeated = isPale(lectura) && others.some(other => isPale(other) && other.Id === lectura.Id)
    if (isRepeated) tellRepeated()
    else {
      if (!others.length) tellForgotten(lectura)
      lecturas.value = [...others, lectura]
    }
    return !isRepeated
  }

  const ubicacionesOf = (codigo: string) =>
    recordsContaining(modes.ubicacionesOffline.value, ['Codigo'], codigo, true)

  /**
   * A number that is no location's, as far as the device knows them. Where it knows none of their barcodes, the ERP may
   * still know this one.
   */
  function isPaleNumber(codigo: string) {
    const ubicaciones = modes.ubicacionesOffline.value
    if (!ubicaciones.length || !isNumber(codigo) || ubicacionesOf(codigo).length) return false
    return isOffline.value || ubicaciones.some(({ CodigoBarras }) => CodigoBarras) || isUnitLabel(codigo)
  }

  const tellDestino = () =>
    ubicacionDestino.value &&
    BkNotification.Toast(`${withColon(t('common.destination'))} ${ubicacionDestino.value.Nombre}`)

  /** A location's label is the destination, wherever it is read. Its code alone may be a pallet's number. */
  function takeUbicacion(codigo: string) {
    const [found, another] = ubicacionesOf(codigo).filter(
      ({ CodigoBarras }) => !isNumber(codigo) || !CodigoBarras || CodigoBarras === codigo,
    )
    if (!found) {
      destinos.notePale(codigo)
      return false
    }
    if (another) refuseReading(codigo)
    else void destinos.chooseDestino(found).then(tellDestino)
    return true
  }

  const removeLecturas = (gone: Lectura[]) =>
    (lecturas.value = lecturas.value.filter(lectura => !gone.includes(lectura)))

  function removeLectura(gone: Lectura) {
    shieldUntilSeen() // The next one comes to lie under the finger.
    removeLecturas([gone])
  }

  function queueMoves(moves: Move[]) {
    const queued = moves.flatMap(({ destino: UbicacionDestino, pales }) =>
      pales.map(pale => ({ ElementoMover: referenceOf(pale), UbicacionDestino })),
    )
    if (!guardarMovimientosDeAlmacenPendientes([...obtenerMovimientosDeAlmacenPendientes(), ...queued]))
      return alertQueueNotSaved()
    lecturas.value = []
    destinos.forgetDestinos()
  }

  /** Whoever waits for the reply: pallets that stay would go along with the next ones. */
  async function move({ pales, destino }: Move<UnidadContenedora>, shown: Ubicacion) {
    const respuesta = await sendMove(pales, destino)
    // A place that was read meanwhile is for the next pallets.
    if (respuesta.resultados && !removeLecturas(pales).length && ubicacionDestino.value === shown) {
      destinos.forgetDestinos()
      ubicacionDestino.value = null
    }
    return respuesta
  }

  async function moveNow(moves: Move<UnidadContenedora>[], shown: Ubicacion) {
    resultados.value = []
    const respuestas = await erp.operation(
      async steps => {
        const own: Lectura[] = (sent = moves.flatMap(({ pales }) => pales))
        moving = [...moving, ...own] // An earlier one that nobody waits for may still be under way.
        const answered = []
        for (const each of moves) {
          const respuesta = await steps.writeReply(() => move(each, shown), {
            what: describeMove(each.pales, each.destino),
            tellFailure: error =>
              BkNotification.Failure(
                `${connectionText(error)} ${t('production.locations.changeLocation.action.toastErrorText')}`,
              ),
          })
          if (respuesta) answered.push(respuesta)
        }
        moving = moving.filter(pale => !own.includes(pale))
        return answered
      },
      { what: describeMoves(moves) },
    )
    if (!respuestas?.length) return
    isSummaryOpen.value = true
    shieldUntilSeen() // "Confirm" lies beside it, where one more tap would close it.
    resultados.value = respuestas.flatMap(({ resultados }) => resultados ?? [])
    respuestas.filter(({ resultados }) => !resultados).forEach(alertRefusal)
    if (!resultados.value.length) return
    if (respuestas.every(({ Valor }) => Valor)) BkNotification.Toast(t('production.info.locationChanged'))
    else BkNotification.Failure(t('production.info.notAllLocationsChanged'))
  }

  function confirmMove() {
    const destino = ubicacionDestino.value
    if (!destino) return BkNotification.Failure(t('common.needToSelectADestinationLocation'))
    if (!lecturas.value.length) return
    destinos.noteConfirm()
    if (isOffline.value) return queueMoves(destinos.movesTo(destino, lecturas.value))
    return moveNow(destinos.movesTo(destino, lecturas.value.filter(isPale)), destino)
  }

  return {
    ...modes,
    lecturas,
    ubicacionDestino,
    chooseDestino: destinos.chooseDestino,
    ownDestino: destinos.ownDestino,
    resultados,
    isSummaryOpen,
    tellRepeated,
    addLectura,
    isPaleNumber,
    takeUbicacion,
    removeLectura,
    confirmMove,
  }
}
