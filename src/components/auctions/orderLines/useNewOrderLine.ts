/*
 * Runs the entry of a new order line for a listing, from the container filled in on mounting to
 * the save and the way out. The page edits one shared form, and the setters keep its box count in
 * step with the packing and pallets. A save sends a copy of the form under the key of the entry;
 * once it is done, that key and copy decide whether the page is left. It has to be called during a
 * component's setup, as it registers a mount hook.
 */
import { sameContent } from '@tillora/common/entidad'
import type { Formulacion, NuevaLineaPedidoVenta } from '@tillora/common/sales/subasta'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Confeccion } from '@tillora/common/traceability/envasado'
import type { LineaPedidoVenta, PedidoVenta } from '@tillora/common/traceability/pedido'
import { onMounted, shallowReactive } from 'vue'
import { newEntry, toastRefusal, useErpCall } from '@/composables/useErpCall'
import { useFieldErrors } from '@/composables/useFieldErrors'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { callSaveOrderLine } from '@/js/services/auctions/listings'
import { callFetchArticlesPackaging } from '@/js/services/auctions/lookups'
import { idEmpresa, idGrupo } from '@/js/stores/entorno'
import { formatNumber } from '@/js/utils/number'
import { idEnvaseOf } from '../rules/lineas'
import { useOrderLinePage, type OrderLinePageProps } from './useOrderLinePage'

interface Sent {
  entry: string
  linea: NuevaLineaPedidoVenta
}

export function useNewOrderLine(props: OrderLinePageProps) {
  const listin = props.currentListin
  const { subject, backToListin, backToOrderLines } = useOrderLinePage(props)
  const { isActive } = usePage()
  const erp = useErpCall({ subject })

  // Shallow: replacing a field updates the page, but a change inside a chosen record does not.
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

  // Each gives the field's name while it is empty and false once it is filled. A net weight of 0
  // counts as empty.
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
    // 0 means that there is no batch to take a container from, so the choice is left to the clerk.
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
    // The clerk may have chosen a container while the read was under way, and that choice stays. A
    // failed or empty read leaves null.
    form.envase ??= found?.[0] ?? null
  })

  // Null keeps the former count, while 0 is stored but leaves the boxes alone. With 3 pallets, 40
  // gives 120 boxes; a 0 after that still leaves 120.
  function setBoxesPerPallet(boxesPerPallet: number | null) {
    form.boxesPerPallet = boxesPerPallet ?? form.boxesPerPallet
    if (boxesPerPallet) form.boxes = boxesPerPallet * form.pallets
  }

  function setPallets(pallets: number | null) {
    form.pallets = pallets ?? form.pallets
    // Without a count per pallet there is nothing to multiply, and the boxes already there stay.
    if (pallets && form.boxesPerPallet) form.boxes = form.boxesPerPallet * pallets
  }

  function chooseConfeccion(confeccion: Confeccion | null) {
    form.confeccion = confeccion
    // Dropping the packing also clears what it may have filled in; the number of pallets and the
    // net weight stay.
    if (!confeccion)
      return void Object.assign(form, { envase: null, palet: null, boxesPerPallet: 0, boxes: 0 })
    form.envase = confeccion.Envase ?? form.envase
    form.palet = confeccion.Palet ?? form.palet
    // Goes through the setter so that the boxes follow: 40.5 becomes 40, and with 2 pallets that
    // makes 80. A missing count ends as 0.
    setBoxesPerPallet(Math.trunc(confeccion.EnvasesPorPalet) || 0)
  }

  // Built anew at each call, both to send and to compare later. With no order chosen, an order
  // with Id 0 carries the listing's customer. The weight can be null only in the comparison, since
  // a save is refused without it.
  const enteredLine = () => ({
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
  })

  let entry = newEntry()

  /** What has been changed since is another line, which the ERP does not have. */
  function leaveIfStill(sent: Sent, reply?: { Tag?: LineaPedidoVenta | null }) {
    if (!isActive.value || sent.entry !== entry) return
    // Renewed before the comparison, so that a changed form is next sent under a key of its own,
    // and a second call for the same save does nothing.
    entry = newEntry()
    if (!sameContent(enteredLine(), sent.linea))
      return BkNotification.Toast(t('alhondiga.auctions.info.salesOrderNewLine.changedSince'), 6000)
    // A null Tag becomes undefined so that the default of `backToListin` applies, which is the
    // order line the listing already has. Without a reply there is no line to hand over.
    return reply ? backToListin(reply.Tag ?? undefined) : backToOrderLines()
  }

  async function save() {
    const tellMissing = () => BkNotification.Failure(missingText(missing.envase(), missing.netWeight()) || '')
    if (!errors.check({ tellMissing })) return
    await erp.writeAction(({ linea }: Sent) => callSaveOrderLine(linea), {
      preloader: t('alhondiga.auctions.info.salesOrderNewLine.savingOrderLine'),
      onRefused: toastRefusal,
      counts: {
        as: 'pedidoVenta',
        what: [
          listin?.Articulo.Nombre,
          form.boxes && `${form.boxes} × ${form.envase?.Nombre}`,
          `${formatNumber(form.netWeight, 3)} ${t('common.kg')}`,
        ]
          .filter(Boolean)
          .join(' · '),
        sent: { entry, linea: enteredLine() },
        entries: [entry],
        onDone: leaveIfStill,
      },
    })
  }

  return { form, errors, setBoxesPerPallet, setPallets, chooseConfeccion, save, backToOrderLines }
}
