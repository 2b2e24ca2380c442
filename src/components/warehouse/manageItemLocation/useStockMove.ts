/*
 * Runs the move of chosen stock to another location, on top of the list that `useStockList` keeps.
 * Ticked lines are gathered into `chosen`, a destination is picked, and `moved` works out what
 * really has to go there. `MoveMerchandise` then checks reservations, reads the stock anew and
 * sends the move, and afterwards the goods are taken off the list. The lines and the choice live
 * in the warehouse store, so work that ends after the page is left must not touch them.
 */
import { groupBy } from '@tillora/common/objects'
import type { AcumuladoExistencias, ExistenciaAMover } from '@tillora/common/warehouse/acumulado'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import { storeToRefs } from 'pinia'
import { computed, onScopeDispose, ref } from 'vue'
import { reasonOf, useErpCall, type Subject } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t, withColon } from '@/js/i18n'
import { callMovimientoMercanciaCambioUbicacion } from '@/js/services/traceability/ubicaciones'
import { useWarehouseStore } from '@/js/stores/warehouse'
import { joinNames } from '@/js/utils/joinNames'
import { formatNumber } from '@/js/utils/number'
import { sumOf } from '../quantities'
import type { ScanMode } from './scanModes'
import { chosenOf, isWhole, movedTo, unitOf } from './stockChoice'
import { byAlmacen, byArticulo, byPartida, groupsOf, together } from './stockGroups'
import { useStockList } from './useStockList'

/** Loose stock may get another line by its move, or come from another one at the next try. */
const placeOf = (linea: ExistenciaAMover): Subject =>
  linea.UnidadContenedora ? unitOf(linea) : `articulo:${linea.Articulo.Id}`

/** "52001 → Estantería B", or of a part: "52001, Caja 20 kg: 10 → Estantería B". */
function describe(lineas: ExistenciaAMover[], destino: Ubicacion, isPart: boolean) {
  // Loose lines have no unit and drop out here. A pallet gives its serial once per line, which the
  // Set below reduces to one.
  const serials = lineas.flatMap(({ UnidadContenedora }) => UnidadContenedora?.NumeroSerie ?? [])
  const goods = groupsOf(isPart ? lineas : [], byArticulo).map(
    ({ name, items }) => `${withColon(name)} ${formatNumber(chosenOf(items), 6)}`,
  )
  return `${[...new Set(serials), ...goods].join(', ')} → ${destino.Nombre}`
}

/** "52001 Caja 20 kg": 40 */
function stockIn(lineas: AcumuladoExistencias[]) {
  // Batches are not told apart: 30 and 10 of one article on the same pallet are reckoned as 40.
  const nameOf = ({ UnidadContenedora, Articulo }: AcumuladoExistencias) =>
    [UnidadContenedora?.NumeroSerie, Articulo.Nombre].filter(Boolean).join(' ')
  return Object.fromEntries(
    [...groupBy(lineas, nameOf)].map(([name, items]) => [
      name,
      formatNumber(
        sumOf(items, ({ Cantidad }) => Cantidad),
        6,
      ),
    ]),
  )
}

export function useStockMove() {
  const { LimpiarListaExistencias, GetReservation, ...list } = useStockList()
  const { lineas } = list
  const { listaExistenciasSeleccionadasMovMerc: chosen } = storeToRefs(useWarehouseStore())
  const mode = ref<ScanMode>('UL')
  const locationSelected = ref<Ubicacion | null>(null)
  const isDestinationOpen = ref(false)
  const erp = useErpCall({ subject: () => lineas.value.map(placeOf), reload })
  // `useStockList` empties the store when the scope ends, but a move under way may still finish
  // later.
  let isLeft = false
  onScopeDispose(() => (isLeft = true))

  // Tells from which lines `movedTo` may draw instead of those already at the destination. The
  // batch matters only when batches are scanned; `together` gives undefined for both lines and so
  // lets every pair pass.
  const isSameRow = (a: ExistenciaAMover, b: ExistenciaAMover) =>
    [byAlmacen, byArticulo, mode.value === 'PARTIDA' ? byPartida : together].every(
      grouping => grouping(a)?.Id === grouping(b)?.Id,
    )

  /** What goes to the chosen destination. */
  const moved = computed(() => movedTo(locationSelected.value?.Id ?? 0, lineas.value, isSameRow))

  // `chosen` does not follow the ticks by itself, so this has to run after whatever changes the
  // lines. With nothing left to move, the destination closes.
  function takeChosen() {
    chosen.value = lineas.value.filter(({ checked }) => checked)
    if (!chosen.value.length) isDestinationOpen.value = false
  }

  // The list's reload empties `chosen` but keeps the ticks of units whose stock is unchanged, so
  // the choice is gathered again from those.
  async function reload() {
    await list.reload()
    takeChosen()
  }

  /** False when the user would rather keep what is listed. */
  async function changeMode(next: ScanMode) {
    const question = { title: t('stockMovements.discard.title'), text: t('stockMovements.discard.text') }
    // An empty list changes mode without a question.
    if (lineas.value.length && !(await confirm(question))) return false
    LimpiarListaExistencias()
    locationSelected.value = null
    mode.value = next
    return true
  }

  function EventCheckBtn() {
    takeChosen()
    isDestinationOpen.value = true
  }

  /** Whatever else is listed stays, but for the rest of a batch: it could not be searched for again. */
  function takeOut(moved: ExistenciaAMover[]) {
    if (isLeft) return // The store holds another page's lines by now.
    // When batches are scanned, moving one line of a batch takes all its lines off the list.
    // Otherwise a pallet goes as a whole, and loose stock by its article and not by line Id, which
    // a move may change.
    const searchedAs = (linea: ExistenciaAMover) =>
      (mode.value === 'PARTIDA' && linea.Partida?.Id) || placeOf(linea)
    const places = new Set(moved.map(searchedAs))
    list.drop(lineas.value.filter(linea => places.has(searchedAs(linea))))
    takeChosen()
    // The next goods may go elsewhere, unless their place is being chosen already.
    if (!isDestinationOpen.value) locationSelected.value = null
  }

  // Everything to be sent is fixed before the first wait, so ticks or a destination changed during
  // the questions do not alter this move. The order matters: a declined reservation or a failed
  // read ends it before anything is written.
  async function MoveMerchandise() {
    // `send` closes the destination, so a second tap after that does nothing.
    if (!isDestinationOpen.value) return
    const destino = locationSelected.value
    if (!destino) return BkNotification.Failure(t('locationLists.needsDestination'))
    // `movedTo` hands out copies, so later ticks in the list do not reach these lines.
    const lineasMoved = moved.value
    if (!lineasMoved.length)
      return BkNotification.Failure(t('stockMovements.alreadyThere', { location: destino.Nombre }))
    // Keyed by Id, so a pallet with three lines is asked about once.
    const unidades = new Map(
      lineasMoved.flatMap(({ UnidadContenedora: unidad }) => (unidad ? [[unidad.Id, unidad]] : [])),
    )
    const isOfUnidad = ({ UnidadContenedora }: AcumuladoExistencias) =>
      unidades.has(UnidadContenedora?.Id ?? 0)
    // Looks at the listed lines and not at `lineasMoved`, where an unticked line would be missing.
    // A pallet with 30 of its 40 containers chosen counts as a part, and so does a move of loose
    // goods alone.
    const isPart = !unidades.size || !lineas.value.filter(isOfUnidad).every(isWhole)
    const what = describe(lineasMoved, destino, isPart)
    // The quantity becomes what was chosen: a line of 500 with 375 ticked goes as 375. `isShared`
    // and `entry` serve the choosing and are left out.
    const move = {
      existencias: lineasMoved.map(({ isShared, entry, ...linea }) => ({
        ...linea,
        Cantidad: linea.Seleccion,
        CantidadFinal: linea.Seleccion,
      })),
      idUbicacion: destino.Id,
    }
    function send({ existencias, idUbicacion }: typeof move, now: AcumuladoExistencias[]) {
      // Closes only now, so that declining a question before this leaves the destination open for
      // another try.
      isDestinationOpen.value = false
      // The newest figures replace the listed ones, but they carry the full stock, so the chosen
      // quantity is put back last. A line that is no longer found goes as it was.
      const fresh = existencias.map(linea => ({
        ...linea,
        ...now.find(({ Id }) => Id === linea.Id),
        Cantidad: linea.Cantidad,
      }))
      return callMovimientoMercanciaCambioUbicacion(fresh, idUbicacion, 0)
    }

    const done = await erp.operation(
      async (steps, sent) => {
        // Loose goods skip this. A reservation once accepted is remembered by the list, so a
        // second try does not ask again.
        if (unidades.size && !(await GetReservation([...unidades.values()], steps))) return
        const now = await steps.onNow<AcumuladoExistencias[]>({
          // `load` only returns rows and leaves the list on screen as it is, ticks included.
          read: () => steps.read(() => list.load()),
          shown: [...lineas.value],
          // What goes with a pallet is reckoned from all that is on it. Loose goods are only as many as were chosen.
          judgedBy: rows => stockIn(rows.filter(isOfUnidad)),
        })
        if (!now) return
        return steps.writeAction(() => send(sent, now), {
          preloader: t('stockMovements.moving'),
          onRefused: refusal =>
            BkNotification.Failure(`${t('stockMovements.notMoved')}. ${reasonOf(refusal)}`),
        })
      },
      {
        subject: move.existencias.map(placeOf),
        counts: {
          as: 'almacen',
          what,
          sent: move,
          // What is still ticked after a lost reply is known again, whatever else goes with it, and wherever.
          entries: lineasMoved.flatMap(({ entry }) => entry ?? []),
          // Goes by what was sent and not by `lineasMoved`, which belongs to this call.
          onDone: ({ existencias }) => takeOut(existencias),
        },
      },
    )
    if (done) BkNotification.Toast(joinNames(t('stockMovements.moved'), what))
  }

  return {
    ...list,
    mode,
    chosen,
    moved,
    locationSelected,
    isDestinationOpen,
    changeMode,
    EventCheckBtn,
    MoveMerchandise,
  }
}
