import type { AcumuladoExistencias, ExistenciaAMover } from '@tillora/common/warehouse/acumulado'
import { storeToRefs } from 'pinia'
import { onScopeDispose, ref } from 'vue'
import { useErpCall, type ErpSteps, type ReadOptions } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { callReservasXIdUnidadLogistica } from '@/js/services/warehouse/stock'
import { useWarehouseStore } from '@/js/stores/warehouse'
import { stockSources, type Found, type ScanMode, type StockSource } from './scanModes'
import { unitOf, UpdateCantidadFinal } from './stockChoice'

type Unit = Pick<Found, 'Id' | 'NumeroSerie'>
/** The reads of the screen, or of an operation. */
type Reads = Pick<ErpSteps, 'read'> & Partial<Pick<ErpSteps, 'ask'>>

/** Lines that were used up may still be listed. */
const stockOf = async ({ load }: StockSource) => (await load()).filter(({ Cantidad }) => Cantidad)

/** Two searches may bring the same line. */
const unique = <Row extends AcumuladoExistencias>(rows: Row[]) => [
  ...new Map(rows.map(row => [row.Id, row])).values(),
]

const listable = ({ inUnitsText }: StockSource, rows: AcumuladoExistencias[]) =>
  inUnitsText ? rows.filter(({ UnidadContenedora }) => !UnidadContenedora) : rows

/** The stock lines that the searches have gathered. */
export function useStockList() {
  const store = useWarehouseStore()
  const { listaExistenciasMovMerc: lineas } = storeToRefs(store)
  const erp = useErpCall()
  const hasReloadFailed = ref(false)
  /** The units that the user moves in spite of their reservation. */
  const released = new Set<number>()
  /** Searches add to it, so only its being emptied makes a reply unwanted. */
  let listing = { sources: [] as StockSource[] }
  let reloading: Promise<unknown> | undefined

  function LimpiarListaExistencias() {
    listing = { sources: [] }
    reloading = undefined
    hasReloadFailed.value = false
    released.clear()
    store.$reset()
  }

  /** What was chosen stays, unless the stock of its unit has changed. */
  function show(rows: AcumuladoExistencias[], before: ExistenciaAMover[] = []) {
    const sameIn = (row: AcumuladoExistencias) =>
      before.find(({ Id, Cantidad }) => Id === row.Id && Cantidad === row.Cantidad)
    const changed = new Set(rows.filter(row => !sameIn(row)).map(unitOf))
    lineas.value = rows.map(row => (!changed.has(unitOf(row)) && sameIn(row)) || UpdateCantidadFinal(row))
    store.listaExistenciasSeleccionadasMovMerc = []
    hasReloadFailed.value = false
  }

  const isListed = ({ holds }: StockSource) => lineas.value.some(holds)

  function read<Reply>(call: () => Promise<Reply>, options?: ReadOptions) {
    const asked = listing
    return erp.read(call, { ...options, stillWanted: () => asked === listing })
  }

  /** Whether the units may be moved. The ERP itself drops the reservations of what it moves. */
  async function GetReservation(units: Unit[], reads: Reads = { read }) {
    const reservas = await reads.read(
      () => Promise.all(units.map(({ Id }) => callReservasXIdUnidadLogistica(Id))),
      { preloader: t('stockMovements.reserved.searching') },
    )
    if (!reservas) return false
    for (const [index, { Id, NumeroSerie: serial }] of units.entries()) {
      if (!reservas[index]!.length || released.has(Id)) continue
      const ask = () =>
        confirm({
          title: t('stockMovements.reserved.title'),
          text: t('stockMovements.reserved.text', { serial }),
        })
      if (!(await (reads.ask ? reads.ask(ask) : ask()))) return false
      released.add(Id)
    }
    return true
  }

  async function add(mode: ScanMode, found: Found) {
    if (mode === 'UL' && !(await GetReservation([found]))) return
    const source = stockSources[mode](found)
    const rows = await read(async () => {
      const loaded = await stockOf(source)
      await reloading // Which would show the list without it.
      return loaded
    })
    if (!rows) return
    if (!rows.length) return BkNotification.Alert(source.noStockText, t('common.error'))

    const added = listable(source, rows)
    if (added.length < rows.length) BkNotification.Toast(source.inUnitsText)
    if (isListed(source)) return BkNotification.Alert(source.listedText)
    const others = listing.sources.filter(({ listedText }) => listedText !== source.listedText)
    listing.sources = [...others, source]
    if (hasReloadFailed.value) return reload()
    show(unique([...lineas.value, ...added]), lineas.value)
  }

  /** What is being added meanwhile stays wanted: the next pallet is read while the one before moves. */
  function drop(dropped: ExistenciaAMover[]) {
    const ids = new Set(dropped.map(({ Id }) => Id))
    lineas.value = lineas.value.filter(({ Id }) => !ids.has(Id))
    listing.sources = listing.sources.filter(source => isListed(source) || !dropped.some(source.holds))
    for (const { UnidadContenedora } of dropped) released.delete(UnidadContenedora?.Id ?? 0)
  }

  /** As the ERP has them now. */
  const load = async () => {
    const rows = listing.sources.map(async source => listable(source, await stockOf(source)))
    return unique((await Promise.all(rows)).flat())
  }

  /** The old figures go at once: a move may have made them untrue. */
  async function reload() {
    const before = lineas.value
    show([])
    const turn = (reloading = read(load))
    const rows = await turn
    if (turn !== reloading) return
    if (rows) show(rows, before)
    else hasReloadFailed.value = true
  }

  onScopeDispose(LimpiarListaExistencias)

  return { lineas, hasReloadFailed, add, drop, load, reload, GetReservation, LimpiarListaExistencias }
}
