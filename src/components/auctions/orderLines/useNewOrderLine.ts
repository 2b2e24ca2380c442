import type { Formulacion } from '@tillora/common/sales/subasta'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Confeccion } from '@tillora/common/traceability/envasado'
import type { PedidoVenta } from '@tillora/common/traceability/pedido'
import { onMounted, shallowReactive } from 'vue'
import { toastRefusal, useErpCall } from '@/composables/useErpCall'
import { useFieldErrors } from '@/composables/useFieldErrors'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callSaveOrderLine } from '@/js/services/auctions/listings'
import { callFetchArticlesPackaging } from '@/js/services/auctions/lookups'
import { idEmpresa, idGrupo } from '@/js/stores/entorno'
import { idEnvaseOf } from '../rules/lineas'
import { useOrderLinePage, type OrderLinePageProps } from './useOrderLinePage'

export function useNewOrderLine(props: OrderLinePageProps) {
  const listin = props.currentListin
  const subject = `lineaPedidoVenta:new:${listin?.Id}` as const
  const { backToListin, backToOrderLines } = useOrderLinePage(props)
  // A line saved by an earlier visit of this page shows in the list, and need not be entered again.
  const erp = useErpCall({ subject, reload: () => void backToOrderLines() })

  const form = shallowReactive({
    pedido: null as PedidoVenta | null,
    confeccion: null as Confeccion | null,
    envase: null as Articulo | null,
    palet: null as Articulo | null,
    formulacion: null as Formulacion | null,
    boxesPerPallet: 0,
    pallets: 0,
    boxes: 0,
    netWeight: 0 as number | null,
  })

  const missing = {
    envase: () => !form.envase && t('common.package'),
    netWeight: () => !form.netWeight && t('alhondiga.auctions.labels.salesOrderNewLine.netWeightStep'),
  }
  const missingText = (...names: (string | false)[]) =>
    names.some(Boolean) &&
    `${t('alhondiga.auctions.info.salesOrderNewLine.missingFields')} ${names.filter(Boolean).join(', ')}`
  const errors = useFieldErrors({
    envase: () => missingText(missing.envase()),
    netWeight: () => missingText(missing.netWeight()),
  })

  /** A tied listing takes only batches in the line's container, so the line starts with theirs. */
  onMounted(async () => {
    if (!idEnvaseOf(listin)) return
    const found = await erp.read(
      () =>
        callFetchArticlesPackaging({
          filter: `id:${idEnvaseOf(listin)}`,
          date: new Date(),
          idsBusinessGroup: idGrupo(),
          idCompany: idEmpresa(),
        }),
      {
        preloader: t('alhondiga.auctions.labels.salesOrderNewLine.packagingSearching'),
        tellFailure: () =>
          BkNotification.Failure(t('alhondiga.auctions.info.salesOrderNewLine.packagingErrorSearch')),
      },
    )
    form.envase ??= found?.[0] ?? null
  })

  function setBoxesPerPallet(boxesPerPallet: number | null) {
    form.boxesPerPallet = boxesPerPallet ?? form.boxesPerPallet
    if (boxesPerPallet) form.boxes = boxesPerPallet * form.pallets
  }

  function setPallets(pallets: number | null) {
    form.pallets = pallets ?? form.pallets
    if (pallets && form.boxesPerPallet) form.boxes = form.boxesPerPallet * pallets
  }

  function chooseConfeccion(confeccion: Confeccion | null) {
    form.confeccion = confeccion
    if (!confeccion)
      return void Object.assign(form, { envase: null, palet: null, boxesPerPallet: 0, boxes: 0 })
    form.envase = confeccion.Envase ?? form.envase
    form.palet = confeccion.Palet ?? form.palet
    setBoxesPerPallet(Math.trunc(confeccion.EnvasesPorPalet) || 0)
  }

  async function save() {
    if (!errors.check({ toast: false }))
      return BkNotification.Failure(missingText(missing.envase(), missing.netWeight()) || '')
    const line = {
      CantidadPales: form.pallets,
      EnvasesPorPalet: form.boxesPerPallet,
      CantidadEnvases: form.boxes,
      InfoProducto: listin?.Articulo,
      InfoEnvase: form.envase,
      InfoPale: form.palet,
      Id: 0,
      Confeccion: form.confeccion,
      PedidoVenta: form.pedido ?? { Id: 0, Cliente: listin?.Cliente ?? null },
      Formulacion: form.formulacion,
      PesoNeto: form.netWeight!,
    }
    const saved = await erp.writeAction(() => callSaveOrderLine(line), {
      preloader: t('alhondiga.auctions.info.salesOrderNewLine.savingOrderLine'),
      onRefused: toastRefusal,
      reload: () => {}, // What was entered stays; the next try asks first.
      askBeforeRepeat: { key: subject, onAlreadyDone: backToOrderLines },
    })
    if (saved) await backToListin(saved.Tag)
  }

  return { form, errors, setBoxesPerPallet, setPallets, chooseConfeccion, save, backToOrderLines }
}
