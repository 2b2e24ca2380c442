/*
 * Moves a line's outputs to a palletizing point or off it, switches their production on and off,
 * plans the chosen order once more and readies an output's packaging for its form. It keeps no
 * state of its own: it works on the refs that `useSalidas` hands over and on the order and point
 * chosen in the store. A move first compares the ERP's present outputs with the shown ones, and
 * planning reads the planned orders before it asks; a change of status is sent without such a
 * reading. After a move or a switch `refresh` closes the open point and loads the outputs anew.
 */
import { findRecord, sameRecord } from '@tillora/common/entidad'
import type { PuntoPaletizado } from '@tillora/common/traceability/linea'
import type { PedidoPlanificadoParaPaletizado as Pedido } from '@tillora/common/traceability/pedido'
import type { SalidaDeLinea, SalidaProduccion } from '@tillora/common/traceability/salida'
import { byToast, reasonOf, toastRefusal, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { shieldUntilSeen } from '@/js/common/feedback/dialogs'
import { t, withColon } from '@/js/i18n'
import { callObtenerPedidosPlanificadosLineaDeProduccion } from '@/js/services/traceability/paletizado/pedidos'
import {
  callProductionOutletsXLine,
  callUpdateProductionStatusXProductionOutputs,
} from '@/js/services/traceability/paletizado/salidas'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { joinNames } from '@/js/utils/joinNames'
import { numberOf, palesAt, planningWrite } from '../planningWrite'
import { envasadoOf } from './salidaEnvasado'
import type { Salidas } from './useSalidas'

const Accion = { Status: 0, Relation: 1 }

const tellNotDone = (reason: string) =>
  BkNotification.Failure(t('production.manageProductionOutputs.notDone', { reason }))

/** `closePedidos`: the list of orders that is open may have the planned one chosen again. */
export function useSalidaOperations(
  { erp, linea, puntos, openPunto, selected, refresh }: Salidas,
  closePedidos: () => void,
) {
  const store = useTraceabilityStore()

  // With no line chosen the Id sent is 0.
  const readSalidas = (steps: ErpSteps, preloader: string | false) =>
    steps.read(() => callProductionOutletsXLine(linea.value?.Id ?? 0), { preloader })

  async function update(salidas: SalidaDeLinea[], change: Partial<SalidaProduccion>, verb: string) {
    // Judged by the key and not by its value, as unassigning passes the point as null and is a
    // move too.
    const isMove = 'PuntoPaletizadoRelacionado' in change
    const [accion, preloader] = isMove
      ? [Accion.Relation, t('AsinSalProdPunto')]
      : [Accion.Status, t('ActuSalProd')]
    // Whole records go out: the fields outside `change` are sent as the page shows them.
    const sent = salidas.map(({ SalidaProduccion }) => ({ ...SalidaProduccion, ...change }))
    /** By output. One that is already where it is to go counts as not moved. */
    const puntosIn = (list: SalidaDeLinea[]) =>
      Object.fromEntries(
        salidas.map(({ SalidaProduccion: shown }) => {
          const now = list.find(({ SalidaProduccion }) =>
            sameRecord(SalidaProduccion, shown),
          )?.SalidaProduccion
          // For a move from P1 to P2, an output now at P1 or P2 is noted as P1, the same as shown,
          // and the move goes on. One now at P3 is noted as P3, which differs from what the user
          // saw. When unassigning, both Ids are undefined for an output that has no point any
          // more, so it counts as there already.
          const isThere = now?.PuntoPaletizadoRelacionado?.Id === change.PuntoPaletizadoRelacionado?.Id
          return [shown.DescripcionCorta, (isThere ? shown : now)?.PuntoPaletizadoRelacionado?.Nombre]
        }),
      )
    const done = await erp.operation(
      async steps => {
        const read = () => readSalidas(steps, preloader)
        // Another tablet may have put one at another point.
        if (isMove && !(await steps.onNow({ read, shown: salidas, judgedBy: puntosIn }))) return
        return steps.write(() => callUpdateProductionStatusXProductionOutputs(sent, accion), { preloader })
      },
      {
        what: `${withColon(verb)} ${sent.map(salida => salida.DescripcionCorta).join(', ')}`,
        // No output has to wait for another one's slow reply.
        subject: sent.map(({ Id }) => `linea:${linea.value?.Id}/salida-${Id}` as const),
      },
    )
    if (!done) return
    // The reply has a result for each output, and some may be refused while others go through. The
    // Set tells a reason shared by several outputs just once.
    for (const reason of new Set(done.reply.filter(({ Valor }) => !Valor).map(reasonOf))) tellNotDone(reason)
    // Also after refusals, since the other outputs may have changed.
    await refresh()
    shieldUntilSeen() // One more tap would switch an output back.
  }

  // Null takes the outputs off their point. `selected` is empty while the outputs load again, so a
  // tap during a refresh ends here with the message.
  function relateTo(PuntoPaletizadoRelacionado: PuntoPaletizado | null) {
    if (!selected.value.length) return tellNotDone(t('production.manageProductionOutputs.noOutput'))
    const verb = t(
      PuntoPaletizadoRelacionado
        ? 'production.manageProductionOutputs.assign'
        : 'production.manageProductionOutputs.unassign',
    )
    return update(selected.value, { PuntoPaletizadoRelacionado }, verb)
  }

  const assign = () =>
    openPunto.value ? relateTo(openPunto.value) : tellNotDone(t('production.manageProductionOutputs.noPoint'))

  // Outputs without a point are left out without a word: of three selected with one unrelated, two
  // are sent. The message comes only when none is left.
  function setStatus(EnProduccion: boolean, salidas = selected.value) {
    const related = salidas.filter(({ SalidaProduccion }) => SalidaProduccion.PuntoPaletizadoRelacionado)
    if (!related.length) return BkNotification.Failure(t('production.manageProductionOutputs.noneSelected'))
    const verb = t(
      EnProduccion
        ? 'production.manageProductionOutputs.switchOn'
        : 'production.manageProductionOutputs.switchOff',
    )
    return update(related, { EnProduccion }, verb)
  }

  /** The ERP plans its pallets once more, on top of those that it has already. */
  const confirmMore = (pedido: Pedido, now: Pedido[], planned: string) =>
    confirm({
      title: t('production.manageProductionOutputs.alreadyPlanned', { order: numberOf(pedido) }),
      text: t('production.manageProductionOutputs.planMore', {
        places: joinNames(
          ...now.map(each =>
            palesAt(each.CantidadPalet, findRecord(puntos.value, each.PuntoPaletizado)?.Nombre),
          ),
        ),
        planned,
      }),
      ok: t('production.manageProductionOutputs.plan'),
    })

  async function planChosenPedido() {
    // Taken once, before any waiting: a later choice in the store does not change what is asked or
    // sent here.
    const { pedidoPlanificadoSeleccionado: pedido, puntoDePaletizadoSeleccionado: punto } = store
    const productionLineId = linea.value?.Id
    if (!pedido) return tellNotDone(t('production.manageProductionOutputs.noOrderChosen'))
    if (!punto || !productionLineId) return
    const planned = palesAt(pedido.CantidadPalet, punto.Nombre)
    // Fixes the quantity and the point before the question, so the question and the write speak of
    // the same pallets.
    const { subject, planning, callPlan } = planningWrite(pedido, productionLineId, punto)
    const preloader = t('AsinLineaPedPuntoPal')
    const isConfirmed = await erp.operation(
      async steps => {
        const call = () => callObtenerPedidosPlanificadosLineaDeProduccion(productionLineId)
        const ofSameLine = (each: Pedido) => each.IdLineaPedidoVenta === pedido.IdLineaPedidoVenta
        const now = await steps.onNow({
          read: () => steps.readAction(call, { preloader, ...byToast() }),
          objection: pedidos => !pedidos.some(ofSameLine) && t('common.onNow.gone'),
        })
        // `now` is the fresh list of the whole line, so it is narrowed to this order line; the
        // question then names the pallets at each point as they are at this moment. Without a
        // usable reading nothing is asked, and the planning ends at the check below.
        return now && steps.ask(() => confirmMore(pedido, now.filter(ofSameLine), planned))
      },
      { what: planning.what, subject: null }, // An earlier one is asked about by the write.
    )
    if (!isConfirmed) return
    const isPlanned = await erp.writeAction(callPlan, {
      subject,
      preloader,
      onRefused: toastRefusal,
      counts: {
        ...planning,
        // The list of orders closes before the reload, so it does not stay open over plannings
        // that are loading.
        onDone() {
          closePedidos()
          return refresh()
        },
      },
    })
    if (isPlanned)
      BkNotification.Toast(
        joinNames(
          t('production.manageProductionLines.info.orderPlannedToastText'),
          numberOf(pedido),
          planned,
        ),
      )
  }

  /** Hands the packaging form its start; false when the output has none. */
  function prepareEnvasado(salida: SalidaDeLinea) {
    // A copy, so replacing a field in the form does not alter the output in the list.
    const envasado = envasadoOf(salida)
    if (!envasado) {
      BkNotification.Failure(t('production.manageProductionOutputs.noPackaging'))
      return false
    }
    // The form would offer the confections of that order's customer.
    store.pedidoPlanificadoSeleccionado = null
    store.tipoEnvasadoElementoProduccionSeleccionado = envasado
    return true
  }

  /** What the output packs now: another tablet may have changed it. */
  const readEnvasado = (steps: ErpSteps, Id: number) =>
    steps.onNow({
      async read() {
        const salidas = await readSalidas(steps, false)
        const salida = salidas?.find(({ SalidaProduccion }) => sameRecord(SalidaProduccion, { Id }))
        // Three outcomes are kept apart: a failed reading passes through as it is, an output no
        // longer listed gives null, and a listed one gives an object, even when its packaging is
        // empty.
        return salidas && (salida ? { envasado: envasadoOf(salida) } : null)
      },
      shown: { envasado: null }, // One that is no longer listed is sent as it was entered.
    })

  return {
    readEnvasado,
    assign,
    // Needs no open point, unlike `assign`.
    unassign: () => relateTo(null),
    setStatus,
    planChosenPedido,
    prepareEnvasado,
  }
}
