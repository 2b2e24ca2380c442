import type { AcumuladoExistencias, ExistenciaAMover } from '@tillora/common/warehouse/acumulado'
import { storeToRefs } from 'pinia'
import { onScopeDispose, ref } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { callReservasXIdUnidadLogistica } from '@/js/services/warehouse/stock'
import { useWarehouseStore } from '@/js/stores/warehouse'
import { stockSources, type Found, type ScanMode, type StockSource } from './scanModes'
import { UpdateCantidadFinal } from './stockChoice'

const listable = ({ inUnitsText }: StockSource, rows: AcumuladoExistencias[]) =>
  inUnitsText ? rows.filter(({ UnidadContenedora }) => !UnidadContenedora) : rows

/** The stock lines that the searches have gathered. */
export function useStockList() {
  const store = useWarehouseStore()
  const { listaExistenciasMovMerc: lineas } = storeToRefs(store)
  const erp = useErpCall()
  const hasReloadFailed = ref(false)
  /** Searches add to it, so only its being emptied makes a reply unwanted. */
  let listing = { sources: [] as StockSource[] }

  function LimpiarListaExistencias() {
    listing = { sources: [] }
    hasReloadFailed.value = false
    store.$reset()
  }

  /** What was chosen on a line stays, unless its stock has changed. */
  function show(rows: AcumuladoExistencias[], before: ExistenciaAMover[] = []) {
    lineas.value = [...new Map(rows.map(row => [row.Id, row])).values()].map(
      row =>
        before.find(({ Id, Cantidad }) => Id === row.Id && Cantidad === row.Cantidad) ??
        UpdateCantidadFinal(row),
    )
    store.listaExistenciasSeleccionadasMovMerc = []
    hasReloadFailed.value = false
  }

  const choices = () => lineas.value.map(({ Seleccion }) => Seleccion).join()

  const isListed = ({ holds }: StockSource) => lineas.value.some(holds)

  function read<Reply>(call: () => Promise<Reply>, preloader?: string) {
    const asked = listing
    return erp.read(call, { preloader, stillWanted: () => asked === listing })
  }

  /** Whether the unit may be moved. The ERP itself drops the reservation of what it moves. */
  async function GetReservation({ Id, NumeroSerie: serial }: Found) {
    const reservas = await read(
      () => callReservasXIdUnidadLogistica(Id),
      t('stockMovements.reserved.searching'),
    )
    if (!reservas?.length) return !!reservas
    return confirm({
      title: t('stockMovements.reserved.title'),
      text: t('stockMovements.reserved.text', { serial }),
    })
  }

  async function add(mode: ScanMode, found: Found) {
    const choicesBefore = choices()
    if (mode === 'UL' && !(await GetReservation(found))) return
    const source = stockSources[mode](found)
    const rows = await read(source.load)
    if (!rows) return
    if (!rows.length) return BkNotification.Alert(source.noStockText, t('common.error'))

    const added = listable(source, rows)
    if (added.length < rows.length) BkNotification.Toast(source.inUnitsText)
    if (isListed(source)) return BkNotification.Alert(source.listedText)
    listing.sources = [...listing.sources.filter(isListed), source]
    // A new source unticks the others, but not what was ticked while it was on its way.
    show([...lineas.value, ...added], choices() === choicesBefore ? [] : lineas.value)
  }

  function drop(dropped: ExistenciaAMover[]) {
    const ids = new Set(dropped.map(({ Id }) => Id))
    lineas.value = lineas.value.filter(({ Id }) => !ids.has(Id))
    listing.sources = listing.sources.filter(isListed)
    if (!lineas.value.length) LimpiarListaExistencias()
  }

  /** The old figures go at once: a move may have made them untrue. */
  async function reload() {
    const asked = (listing = { ...listing })
    const before = lineas.value
    show([])
    const rows = await read(() =>
      Promise.all(asked.sources.map(async source => listable(source, await source.load()))),
    )
    if (rows) show(rows.flat(), before)
    else if (asked === listing) hasReloadFailed.value = true
  }

  onScopeDispose(LimpiarListaExistencias)

  return { lineas, hasReloadFailed, add, drop, reload, LimpiarListaExistencias }
}
