/*
 * Lets the user pick stock from a part's warehouses and adds it to the part. Opening the dialog
 * empties the earlier choice and loads the warehouses; a search gives stock of the selected
 * warehouse, and the lines taken from it gather in selectedArticles. Saving sends the lines with a
 * quantity above zero, and onSaved then matches the results to the lines by their entry. What is
 * left over stays for another save, and the dialog closes once no line waits to be sent.
 */
import type { Almacen } from '@tillora/common/entorno'
import type { ExistenciaReparacion, NuevaEntrada } from '@tillora/common/reparaciones'
import { ref, shallowRef, watch, type Ref } from 'vue'
import { filtroOf } from '@/components/common/search/searchKind'
import { newEntry, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { callFetchWarehouses } from '@/js/services/repairs/articles'
import { callFetchAccumulatedStock } from '@/js/services/repairs/lookups'
import { articleText, inBold } from '../partTexts'
import { failsWith } from '../repairCalls'
import { enterpriseGroupId } from '../useRepairParts'
import { amountLeft, saveArticles, startingQuantityOf } from './saveArticles'

/**
 * A null quantity blocks saving, while a zero just leaves the line out of the request.
 */
type ChosenLine = ExistenciaReparacion & { CantidadSeleccionada: number | null; entry: string }

/**
 * The same article may be taken from two warehouses: article 7 from warehouses 3 and 4 gives "3/7"
 * and "4/7", two separate lines.
 */
const keyOf = ({ Almacen, Articulo }: ExistenciaReparacion) => `${Almacen.Id}/${Articulo.Id}`
const isToBeSent = (line: ChosenLine) => (line.CantidadSeleccionada ?? 0) > 0

/** Stock from a part's warehouses, chosen line by line and added to it in one request. */
export function useWarehouseArticles(
  erp: ErpCall,
  workPartId: number,
  opened: Ref<boolean>,
  emit: (event: 'added' | 'complete') => void,
) {
  /** Undefined while they load. */
  const warehouses = shallowRef<Almacen[]>()
  const selectedWarehouse = shallowRef<Almacen | null>(null)
  const selectedArticles = ref<ChosenLine[]>([])

  async function fetchWorkPartWarehouses() {
    const { tellFailure } = failsWith(t('repairArticles.warehousesFailed'))
    const found = await erp.read(() => callFetchWarehouses(workPartId), {
      latest: 'warehouses',
      preloader: false,
      // Closing the dialog here also runs the watcher below, which clears the lists.
      tellFailure() {
        tellFailure()
        opened.value = false
      },
    })
    if (!found) return
    warehouses.value = found
    // A single warehouse is selected at once. With none or several the field is emptied, which
    // also drops the selection of an earlier opening.
    selectedWarehouse.value = found.length === 1 ? found[0]! : null
  }

  /** Each line keeps the warehouse that it was found in, whatever the field shows later. */
  async function fetchArticles(text: string) {
    // Read before the request, because the field may change while the stock is loading.
    const Almacen = selectedWarehouse.value
    const idGrupo = enterpriseGroupId()
    if (!Almacen || !idGrupo) return null
    const search = { filter: text && filtroOf(text), warehouseId: Almacen.Id, enterpriseGroupId: idGrupo }
    return (await callFetchAccumulatedStock(search))
      .filter(line => line.Articulo)
      .map(line => ({ ...line, Almacen }))
  }

  function takeLines(lines: ExistenciaReparacion[]) {
    const kept = selectedArticles.value
    // A line that is chosen already keeps its quantity and its entry; taking it again changes
    // nothing.
    const added = lines.filter(line => !kept.some(other => keyOf(other) === keyOf(line)))
    selectedArticles.value = [
      ...kept,
      ...added.map(line => ({ ...line, CantidadSeleccionada: startingQuantityOf(line), entry: newEntry() })),
    ]
  }

  // The line has to be the object held in the list, since it is removed by identity and a copy
  // would match nothing.
  async function deleteLine(line: ChosenLine) {
    const markup = t('repairArticles.removeQuestion', { article: inBold(articleText(line.Articulo)) })
    if (await confirm({ title: t('repairs.goOn'), markup, danger: true }))
      selectedArticles.value = selectedArticles.value.filter(other => other !== line)
  }

  // A line without a result stays untouched. For a saved one, undefined from amountLeft removes
  // the line; any other amount stays under a new entry, so that it counts as a new request.
  function onSaved(saved: Map<string, NuevaEntrada>) {
    const before = selectedArticles.value
    selectedArticles.value = before.flatMap(line => {
      const sent = saved.get(line.entry)
      if (!sent) return line
      const CantidadSeleccionada = amountLeft(line.CantidadSeleccionada, sent)
      return CantidadSeleccionada === undefined ? [] : { ...line, CantidadSeleccionada, entry: newEntry() }
    })
    emit('added')
    // The list is empty when the dialog was closed or reopened during the save, and then a dialog
    // opened since must stay open. Lines at zero do not keep it open.
    if (!before.length || selectedArticles.value.some(isToBeSent)) return
    opened.value = false
    emit('complete')
  }

  function save() {
    const lines = selectedArticles.value.filter(isToBeSent)
    // Quantities 2 and 0 send one line; 0 and 0 are refused, and so are 2 and null, because an
    // empty field may have been forgotten.
    if (!lines.length || selectedArticles.value.some(line => line.CantidadSeleccionada === null))
      return BkNotification.Failure(t('repairArticles.needsQuantity'))

    const DatosEntrada = lines.map(({ Almacen, Articulo, CantidadSeleccionada }) => ({
      Id: 0,
      Almacen: { Id: Almacen.Id },
      Articulo,
      Cantidad: CantidadSeleccionada!,
      Observaciones: '',
      Precio: 0,
    }))
    // The entries and DatosEntrada both come from the same filtered lines, so they have the same
    // order and length.
    return saveArticles(erp, {
      workPartId,
      real: { Id: 0, DatosEntrada },
      entries: lines.map(({ entry }) => entry),
      preloader: t('repairArticles.adding'),
      done: t(lines.length > 1 ? 'repairArticles.addedMany' : 'repairArticles.addedOne'),
      failed: t('repairArticles.addFailed'),
      onSaved,
    })
  }

  watch(opened, isOpen => {
    warehouses.value = undefined
    selectedArticles.value = []
    if (isOpen) void fetchWorkPartWarehouses()
    else erp.forget('warehouses')
  })

  return {
    warehouses,
    selectedWarehouse,
    selectedArticles,
    fetchArticles,
    takeLines,
    deleteLine,
    save,
  }
}
