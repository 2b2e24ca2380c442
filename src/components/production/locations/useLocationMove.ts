import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type {
  ReferenciaPale,
  ResultadoCambioUbicacion,
  Ubicacion,
} from '@tillora/common/traceability/ubicacion'
import { onScopeDispose, ref, shallowRef, watch } from 'vue'
import { refuseReading } from '@/components/common/reading/refuseReading'
import { recordsContaining } from '@/components/common/search/searchRecords'
import { alertRefusal, tellNotSent, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shieldTaps, shieldUntilSeen } from '@/js/common/feedback/dialogs'
import { MOVES, sendMove } from '@/js/common/locationMoves/BkSynchronizationSupport'
import {
  guardarMovimientosDeAlmacenPendientes,
  obtenerMovimientosDeAlmacenPendientes,
} from '@/js/common/locationMoves/storedMoves'
import { t, withColon } from '@/js/i18n'
import { modosLectura, useLocationModes } from './useLocationModes'

/** The pallet as the ERP has it, or only what was read without a connection. */
export type Lectura = UnidadContenedora | ReferenciaPale
export const isPale = (lectura: Lectura): lectura is UnidadContenedora => 'Id' in lectura

/** The queue holds numbers alone. */
const referenceOf = ({ NumeroSerie, CodigoBarrasPale }: Lectura): ReferenciaPale =>
  NumeroSerie ? { NumeroSerie } : { CodigoBarrasPale }

const nameOf = ({ NumeroSerie, CodigoBarrasPale }: Lectura) => NumeroSerie || CodigoBarrasPale
const describeMove = (lecturas: Lectura[], destino: Ubicacion) =>
  `${lecturas.map(nameOf).join(', ')} → ${destino.Nombre}`

export const alertQueueNotSaved = () =>
  BkNotification.Alert(t('production.locations.queueNotSaved'), t('common.error'))

/** The pallets that were read, their destination, and the move: at once, or into the queue. */
export function useLocationMove(ask: Parameters<typeof useLocationModes>[0]['ask']) {
  const erp = useErpCall({ subject: MOVES })
  const lecturas = shallowRef<Lectura[]>([])
  const ubicacionDestino = shallowRef<Ubicacion | null>(null)
  const resultados = shallowRef<ResultadoCambioUbicacion[]>([])
  const isSummaryOpen = ref(false)
  /** By the last "Confirm", which tells its own outcome. */
  let sent: Lectura[] = []
  const modes = useLocationModes({ hasReadings: () => lecturas.value.length > 0, ask })
  const { modoLectura, isOffline } = modes

  watch(modoLectura, () => (lecturas.value = []), { flush: 'sync' })
  watch(isOffline, offline => void (offline || (lecturas.value = [])), { flush: 'sync' })

  /** With a destination the pallets were to be moved, and "Confirm" was forgotten. `next` takes their place. */
  function tellForgotten(next?: Lectura) {
    const forgotten = lecturas.value.filter(
      lectura => !sent.includes(lectura) && !(next && nameOf(next) === nameOf(lectura)),
    )
    if (forgotten.length && ubicacionDestino.value)
      tellNotSent(describeMove(forgotten, ubicacionDestino.value))
  }
  onScopeDispose(tellForgotten)

  /** Whether it was taken. */
  function addLectura(lectura: Lectura) {
    const others = modoLectura.value === modosLectura.MULTIPLE ? lecturas.value : []
    const isRepeated = isPale(lectura) && others.some(other => isPale(other) && other.Id === lectura.Id)
    if (isRepeated) BkNotification.Toast(t('production.locations.changeLocation.action.alreadyRead'))
    else {
      if (!others.length) tellForgotten(lectura)
      lecturas.value = [...others, lectura]
    }
    return !isRepeated
  }

  const ubicacionesOf = (codigo: string) =>
    recordsContaining(modes.ubicacionesOffline.value, ['Codigo'], codigo, true)

  /** A number that is no location's, as far as the device knows them. */
  const isPaleNumber = (codigo: string) =>
    modes.ubicacionesOffline.value.length > 0 && /^\d+$/.test(codigo) && !ubicacionesOf(codigo).length

  /** A location's label is the destination, wherever it is read. */
  function takeUbicacion(codigo: string) {
    const [found, another] = ubicacionesOf(codigo)
    if (!found) return false
    if (another) refuseReading(codigo)
    else {
      ubicacionDestino.value = found
      BkNotification.Toast(`${withColon(t('common.destination'))} ${found.Nombre}`)
    }
    return true
  }

  const removeLecturas = (gone: Lectura[]) =>
    (lecturas.value = lecturas.value.filter(lectura => !gone.includes(lectura)))

  function removeLectura(gone: Lectura) {
    shieldTaps() // The next one comes to lie under the finger.
    removeLecturas([gone])
  }

  function queueMove(UbicacionDestino: Ubicacion) {
    const moves = lecturas.value.map(lectura => ({ ElementoMover: referenceOf(lectura), UbicacionDestino }))
    if (guardarMovimientosDeAlmacenPendientes([...obtenerMovimientosDeAlmacenPendientes(), ...moves]))
      lecturas.value = []
    else alertQueueNotSaved()
  }

  /** Whoever waits for the reply: pallets that stay would go along with the next ones. */
  async function move(pales: UnidadContenedora[], destino: Ubicacion) {
    const respuesta = await sendMove(pales, destino)
    const isEmptied = respuesta.resultados && !removeLecturas(pales).length
    if (isEmptied && ubicacionDestino.value === destino) ubicacionDestino.value = null
    return respuesta
  }

  async function moveNow(destino: Ubicacion) {
    const pales = (sent = lecturas.value.filter(isPale))
    resultados.value = []
    const respuesta = await erp.writeReply(() => move(pales, destino), {
      what: describeMove(pales, destino),
      tellFailure: () =>
        BkNotification.Failure(t('production.locations.changeLocation.action.toastErrorText')),
    })
    if (!respuesta) return
    isSummaryOpen.value = true
    shieldUntilSeen() // "Confirm" lies beside it, where one more tap would close it.
    if (!respuesta.resultados) return alertRefusal(respuesta)

    resultados.value = respuesta.resultados
    if (respuesta.Valor) BkNotification.Toast(t('production.info.locationChanged'))
    else BkNotification.Failure(t('production.info.notAllLocationsChanged'))
  }

  function confirmMove() {
    const destino = ubicacionDestino.value
    if (!destino) return BkNotification.Failure(t('common.needToSelectADestinationLocation'))
    if (lecturas.value.length) return isOffline.value ? queueMove(destino) : moveNow(destino)
  }

  return {
    ...modes,
    lecturas,
    ubicacionDestino,
    resultados,
    isSummaryOpen,
    addLectura,
    isPaleNumber,
    takeUbicacion,
    removeLectura,
    confirmMove,
  }
}
