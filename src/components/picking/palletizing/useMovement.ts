/*
 * Gathers the pallets that are read into a draft with one destination and a list of goods, and
 * turns it into a movement ready to be posted. Each read goes through `ProcessPaleRead`, which
 * sends it to the destination or the goods depending on whether a destination exists. Reservations
 * that must be removed are collected beside the draft and join the movement in `finish`. Both are
 * emptied together by `reset`, which also marks reads still under way as unwanted.
 */
import { findRecord } from '@tillora/common/entidad'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type {
  DatosMovimientoPicking,
  LineaPedidoVentaPicking,
  ReservaEliminar,
} from '@tillora/common/traceability/picking'
import { computed, ref } from 'vue'
import { newEntry, useErpCall } from '@/composables/useErpCall'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { deepToRaw } from '@/js/utils/deepToRaw'
import {
  refuse,
  ValidateUsePaleInBase,
  ValidateUsePaleInMerchandise,
  type PaleCheck,
} from '../reading/paleChecks'
import {
  asLinesToReprocess,
  asWholePale,
  summaryOf,
  totalOf,
  type Draft,
  type PendingMovement,
} from './movement'

export interface MovementTabProps {
  conPedido: boolean
  selectedOrderLine: LineaPedidoVentaPicking | null
}

const emptyDraft = (): Draft => ({ Base: null, Mercancia: [], InfoNuevoPale: null })

/** What a transfer and a reprocessing share: the first pallet read is the destination, the later ones are goods. */
export function useMovement(use: 'transfer' | 'reprocessing', props: MovementTabProps) {
  const erp = useErpCall()
  const draft = ref(emptyDraft())
  let reservas: ReservaEliminar[] = []
  // A new pallet counts as a destination too: once `InfoNuevoPale` is set, the very first pallet
  // read goes to the goods.
  const hasDestino = computed(() => !!(draft.value.Base || draft.value.InfoNuevoPale))
  const isComplete = computed(() => hasDestino.value && totalOf(draft.value.Mercancia) > 0)

  // Without an order the reservations are not checked. After a refusal `Base` stays empty, so the
  // next pallet read is tried as the destination again.
  async function takeAsBase(check: PaleCheck) {
    if (!props.conPedido || (await ValidateUsePaleInBase(check))) draft.value.Base = asWholePale(check.pale)
  }

  async function takeAsMercancia(check: PaleCheck) {
    const { Base, Mercancia } = draft.value
    const { NumeroSerie } = check.pale
    if (Base?.NumeroSerie === NumeroSerie)
      return refuse(t('commercialization.picking.palletizing.info.palletAsBase'))
    if (Mercancia.some(listed => listed.NumeroSerie === NumeroSerie))
      return refuse(t('commercialization.picking.palletizing.info.palletAsMerchandise'))

    // An empty object means allowed with nothing to remember; undefined means not allowed.
    const allowed = await ValidateUsePaleInMerchandise(check, use)
    if (!allowed) return
    if (allowed.reserva) reservas.push(allowed.reserva)
    const pale = { ...check.pale, LineaPedidoVentaOrigen: allowed.origen }
    // A transfer adds one row for the whole pallet, while a reprocessing adds the rows that
    // `asLinesToReprocess` gives. The last one added is returned.
    Mercancia.push(...(use === 'transfer' ? [asWholePale(pale)] : asLinesToReprocess(pale)))
    return Mercancia.at(-1)
  }

  /** Gives the pallet if it has joined the goods. One at a time, so that none is listed twice. */
  function ProcessPaleRead(pale: UnidadContenedora) {
    // `reset` puts a new object in `draft`, so comparing identities tells whether this read still
    // belongs to the current draft.
    const readFor = draft.value
    const stillWanted = () => draft.value === readFor
    const check = { erp, pale, linea: props.selectedOrderLine?.LineaPedidoVenta, stillWanted }
    return erp.operation(
      async () => {
        // Decided when the operation runs, not when the pallet was read, so an earlier read may
        // have become the destination by then.
        if (hasDestino.value) return takeAsMercancia(check)
        await takeAsBase(check)
      },
      { what: null, subject: `pale:${pale.Id}` },
    )
  }

  function DeletePaleSelection({ NumeroSerie }: UnidadContenedora) {
    // Drops all rows with this serial number. Its entry in `reservas` stays and is filtered out in
    // `finish`.
    draft.value.Mercancia = draft.value.Mercancia.filter(pale => pale.NumeroSerie !== NumeroSerie)
  }

  function reset() {
    draft.value = emptyDraft()
    reservas = []
  }

  /** Asks, and gives a copy that nothing changes any more. */
  async function finish(
    title: string,
    text: string,
    build: (draft: Draft) => DatosMovimientoPicking,
  ): Promise<PendingMovement | undefined> {
    // The pallet that was read first is the one that is filled.
    const summary = summaryOf(build(draft.value))
    const isSure = await confirm({ title, text: `${summary}. ${text}`, onSheet: true })
    // Checked again because the draft may have changed while the question was open; for the same
    // reason `build` runs a second time below.
    if (!isSure || !isComplete.value) return
    const { Mercancia } = draft.value
    // Leaves out reservations of pallets that were read and then deleted from the goods.
    const ofGoods = reservas.filter(({ UnidadContenedora }) => findRecord(Mercancia, UnidadContenedora))
    const movement = deepToRaw({ ...build(draft.value), reservas: ofGoods, entry: newEntry() })
    // Must follow the copy, as it empties the draft from which the movement is built.
    reset()
    return movement
  }

  return {
    draft,
    hasDestino,
    isComplete,
    isBusy: erp.busy,
    ProcessPaleRead,
    DeletePaleSelection,
    reset,
    finish,
  }
}
