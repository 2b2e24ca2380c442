/*
 * Keeps the state and actions for placing the lines of one location list at the location chosen in
 * the commercialisation store. A tap or a scanned barcode selects a line, and Confirm writes its
 * portion to the line's own location. An article can also be added through isAdding and
 * EventConfirmAddNewArticle, which writes to the chosen location instead. Both ways end in update,
 * which sends the call and tells the verdict. List and location live in the store and may change
 * during a wait, so the actions look again after isFresh.
 */
import { isRecord } from '@tillora/common/objects'
import { verdictOf, type Respuesta } from '@tillora/common/respuesta'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import type { LineaUbicada } from '@tillora/common/warehouse/listas'
import { storeToRefs } from 'pinia'
import { computed, ref } from 'vue'
import { toastConnectionFailed } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t, withColon } from '@/js/i18n'
import { callUpdateQuantityLocationList } from '@/js/services/warehouse/locationLists'
import { useCommercialisationStore } from '@/js/stores/commercialisation'
import { formatNumber } from '@/js/utils/number'
import { hasBarcode, numberOf } from '../locationLists/listRows'
import type { Portion } from '../locationLists/PortionField.vue'
import { countsMove, useLocationDetails, type DetailsProps } from '../locationLists/useLocationDetails'
import { leftOf, leftToPlace, lineaToPlace, mayAdd, putAwaySubjectOf } from './putAwayList'

/** Only a `Valor` that is false refuses: the ERP need not send one. */
const withVerdict = (reply: Respuesta) =>
  verdictOf(reply) ?? (isRecord(reply) ? { ...reply, Valor: true } : reply)

const tellOverstock = () => BkNotification.Toast(t('putAway.overstock'))
const cannotAdd = (text: string) => BkNotification.Alert(text, t('locationLists.cannotAdd'))

function isComplete({ Articulo }: LineaUbicada, { existencia }: Portion) {
  const lacksSerial = Articulo?.PeticionNumeroSerie && !existencia
  if (lacksSerial) BkNotification.Failure(t('locationLists.needsSerial'))
  return !lacksSerial
}

/**
 * With a stock line chosen the move is of one piece, whatever cantidad says: 5 gives 1 with
 * existencia, and 5 without.
 */
const cantidadOf = ({ cantidad, existencia }: Portion) => (existencia ? 1 : cantidad)

export function usePutAwayDetails(props: DetailsProps) {
  const store = useCommercialisationStore()
  const { locationList, locationSelected } = storeToRefs(store)
  const allLineas = computed(() => locationList.value?.Lineas ?? [])
  const lineas = computed(() =>
    locationList.value ? ((store.locationsArticlesSelected ?? []) as LineaUbicada[]) : [],
  )
  const isAdding = ref(false)
  const { erp, selected, reload, record, isFresh, articleReader, disallowLocationAdvancement } =
    useLocationDetails(props, {
      flag: 'ResetFrmLocation',
      subject: () => putAwaySubjectOf(locationList.value),
      find: ({ Id }: LineaUbicada) => lineas.value.find(linea => linea.Id === Id),
      leftOf: leftToPlace,
    })

  async function EventArticleQuantitySelected({ Id }: LineaUbicada) {
    if (disallowLocationAdvancement.value || !(await isFresh())) return
    // Looked up again by Id, as the tapped object may be outdated after the wait. A line that is
    // gone gets the same message as one with nothing left.
    const linea = lineas.value.find(fresh => fresh.Id === Id)
    if (linea && leftToPlace(linea) > 0) selected.value = linea
    else BkNotification.Failure(t('putAway.maximumReached'))
  }

  const CodeScannerReaded = articleReader(async codigo => {
    if (!(await isFresh()) || !locationList.value) return
    // Sought in the whole list and not just among the lines here, so that the refusals below can
    // tell an unknown code from an article that is all placed or not planned here.
    const articulo = allLineas.value.find(({ Articulo }) => hasBarcode(Articulo, codigo))?.Articulo
    if (!articulo) return cannotAdd(t('putAway.unknownCode', { number: numberOf(locationList.value) }))
    if (leftOf(allLineas.value, articulo.Id) <= 0) return cannotAdd(t('putAway.allPlaced'))
    if (mayAdd(allLineas.value, lineas.value, articulo.Id)) return cannotAdd(t('putAway.notPlannedHere'))
    selected.value = lineaToPlace(lineas.value, articulo.Id)
  })

  async function EventAddNewArticle() {
    if (await isFresh()) isAdding.value = true
  }

  /** Gives the verdict, if there is one. */
  async function update(linea: LineaUbicada, destino: Ubicacion, portion: Portion) {
    function close() {
      if (selected.value === linea) selected.value = undefined
    }
    const numeroSerie = portion.existencia?.NumeroSerie ?? null
    const cantidad = cantidadOf(portion)
    // The order is that of the call's arguments: where the goods go, then where the list has the
    // line. From Confirm both are the same location.
    const values = [linea.Id, destino.Id, linea.Ubicacion.Id, cantidad, numeroSerie] as const
    const goods = [linea.Articulo?.Nombre, numeroSerie].filter(Boolean).join(' ')
    const reply = await erp.writeReply(
      async (sent: { values: typeof values }) => {
        // Done before the reply comes, so that Confirm finds no selected line and cannot send this
        // one twice.
        close()
        return withVerdict(await callUpdateQuantityLocationList(...sent.values))
      },
      {
        preloader: t('putAway.updating'),
        tellFailure: toastConnectionFailed,
        reload,
        counts: countsMove(
          `${withColon(goods)} ${formatNumber(cantidad, 6)} → ${destino.Nombre}`,
          values,
          portion,
          close,
        ),
      },
    )
    if (reply && !reply.Valor) BkNotification.Failure(reply.Mensaje || t('putAway.notUpdated'))
    else if (reply && reply.Mensaje !== null) tellOverstock() // Also when it is left out.
    return reply
  }

  async function Confirm(portion: Portion) {
    const linea = selected.value
    // The line is compared by identity after the wait: if another was selected meanwhile, the
    // portion was entered for the old one and nothing is sent.
    if (!linea || !isComplete(linea, portion) || !(await isFresh()) || selected.value !== linea) return
    await record(async () => (await update(linea, linea.Ubicacion, portion)) && reload())
  }

  async function EventConfirmAddNewArticle({ Id }: Articulo, portion: Portion) {
    // Taken before the wait, to notice below that the amount left has changed under the operator.
    const seen = leftOf(allLineas.value, Id)
    if (!(await isFresh()) || !isAdding.value) return
    const linea = lineaToPlace(allLineas.value, Id)
    const here = locationSelected.value
    // A write whose reply was lost may have put the article here.
    if (!linea || !here || leftToPlace(linea) !== seen || !isComplete(linea, portion)) return
    // Refuses more than the line still lacks: with 4 left, 5 is turned down and 4 passes.
    if (cantidadOf(portion) > leftToPlace(linea))
      return BkNotification.Failure(t('putAway.tooMany', { left: formatNumber(leftToPlace(linea), 6) }))

    const reply = await update(linea, here, portion)
    if (reply?.Valor) {
      const { Almacen, Id: idPlanned } = linea.Ubicacion
      // Planned for location 7 and placed in 9, this tells of overstock, unless the planned
      // warehouse is mobile or not given.
      if (Almacen && !Almacen.AlmacenMovil && idPlanned !== here.Id) tellOverstock()
      isAdding.value = false
    }
    // A refusal reloads too, but leaves isAdding on, so the entry can be changed.
    if (reply) await reload()
  }

  return {
    locationList,
    locationSelected,
    allLineas,
    lineas,
    selected,
    isAdding,
    EventArticleQuantitySelected,
    CodeScannerReaded,
    EventAddNewArticle,
    Confirm,
    EventConfirmAddNewArticle,
  }
}
