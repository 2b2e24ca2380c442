import { isRecord } from '@tillora/common/objects'
import { verdictOf, type Respuesta } from '@tillora/common/respuesta'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { LineaUbicada } from '@tillora/common/warehouse/listas'
import { storeToRefs } from 'pinia'
import { computed, ref, shallowRef } from 'vue'
import type { ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callUpdateQuantityLocationList } from '@/js/services/warehouse/locationLists'
import { useCommercialisationStore } from '@/js/stores/commercialisation'
import { formatNumber } from '@/js/utils/number'
import { hasBarcode, numberOf } from '../locationLists/listRows'
import type { Portion } from '../locationLists/PortionField.vue'
import { useLocationDetails, type DetailsProps } from '../locationLists/useLocationDetails'
import { leftToPlace, lineaToPlace, putAwaySubjectOf } from './putAwayList'

/** Only a `Valor` that is false refuses: the ERP need not send one. */
const withVerdict = (reply: Respuesta) =>
  verdictOf(reply) ?? (isRecord(reply) ? { ...reply, Valor: true } : reply)

const tellOverstock = () => BkNotification.Toast(t('putAway.overstock'))
const tellNotUpdated = (reason?: string | null) => BkNotification.Failure(reason || t('putAway.notUpdated'))
const cannotAdd = (text: string) => BkNotification.Alert(text, t('locationLists.cannotAdd'))

function isComplete({ Articulo }: LineaUbicada, { existencia }: Portion) {
  const lacksSerial = Articulo?.PeticionNumeroSerie && !existencia
  if (lacksSerial) BkNotification.Failure(t('locationLists.needsSerial'))
  return !lacksSerial
}

const cantidadOf = ({ cantidad, existencia }: Portion) => (existencia ? 1 : cantidad)

export function usePutAwayDetails(props: DetailsProps) {
  const store = useCommercialisationStore()
  const { locationList, locationSelected } = storeToRefs(store)
  const allLineas = computed(() => locationList.value?.Lineas ?? [])
  const lineas = computed(() =>
    locationList.value ? ((store.locationsArticlesSelected ?? []) as LineaUbicada[]) : [],
  )
  const selected = shallowRef<LineaUbicada>()
  const isAdding = ref(false)
  const { erp, reload, isFresh, disallowLocationAdvancement } = useLocationDetails(props, {
    flag: 'ResetFrmLocation',
    subject: () => putAwaySubjectOf(locationList.value),
    onStale() {
      selected.value = undefined
      isAdding.value = false
    },
  })

  async function EventArticleQuantitySelected({ Id }: LineaUbicada) {
    if (disallowLocationAdvancement.value || !(await isFresh())) return
    const linea = lineas.value.find(fresh => fresh.Id === Id)
    if (linea && leftToPlace(linea) > 0) selected.value = linea
    else BkNotification.Failure(t('putAway.maximumReached'))
  }

  async function CodeScannerReaded(codigo: string) {
    if (!(await isFresh()) || !locationList.value) return
    const articulo = allLineas.value.find(({ Articulo }) => hasBarcode(Articulo, codigo))?.Articulo
    if (!articulo) return cannotAdd(t('putAway.unknownCode', { number: numberOf(locationList.value) }))
    const linea = lineaToPlace(lineas.value, articulo.Id)
    if (!linea) return cannotAdd(t('putAway.notPlannedHere'))
    if (leftToPlace(linea) <= 0) return cannotAdd(t('putAway.allPlaced'))
    selected.value = linea
  }

  async function EventAddNewArticle() {
    if (await isFresh()) isAdding.value = true
  }

  /** Gives the verdict, if there is one. */
  async function update(steps: ErpSteps, linea: LineaUbicada, idDestino: number, portion: Portion) {
    const numeroSerie = portion.existencia?.NumeroSerie ?? null
    const reply = await steps.writeReply(
      () =>
        callUpdateQuantityLocationList(
          linea.Id,
          idDestino,
          linea.Ubicacion.Id,
          cantidadOf(portion),
          numeroSerie,
        ).then(withVerdict),
      { preloader: t('putAway.updating'), tellFailure: () => tellNotUpdated(), reload },
    )
    if (reply && !reply.Valor) tellNotUpdated(reply.Mensaje)
    else if (reply && reply.Mensaje !== null) tellOverstock()
    return reply
  }

  async function Confirm(portion: Portion) {
    const linea = selected.value
    if (!linea || !isComplete(linea, portion)) return
    const reply = await erp.operation(steps => {
      selected.value = undefined
      return update(steps, linea, linea.Ubicacion.Id, portion)
    })
    if (reply) await reload()
  }

  async function EventConfirmAddNewArticle({ Id }: Articulo, portion: Portion) {
    if (!(await isFresh()) || !isAdding.value) return
    const linea = lineaToPlace(allLineas.value, Id)
    const here = locationSelected.value
    // It may have been put here by a write whose reply was lost.
    if (!linea || !here || lineaToPlace(lineas.value, Id) || !isComplete(linea, portion)) return
    if (cantidadOf(portion) > leftToPlace(linea))
      return BkNotification.Failure(t('putAway.tooMany', { left: formatNumber(leftToPlace(linea), 6) }))

    const reply = await erp.operation(steps => update(steps, linea, here.Id, portion))
    if (reply?.Valor) {
      const { Almacen, Id: idPlanned } = linea.Ubicacion
      if (Almacen && !Almacen.AlmacenMovil && idPlanned !== here.Id) tellOverstock()
      isAdding.value = false
    }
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
