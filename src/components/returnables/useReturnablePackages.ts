/*
 * Builds the labels for account types, movement types, order line states and the marks for an
 * order's lines, and turns them into lists to choose from. Four computed label maps, keyed by enum
 * number, hold the translated texts. Two of them also go out as they are, and the lists are
 * derived from the maps, so a list and its labels cannot drift apart.
 */
import type { Retornable } from '@tillora/common/sales/retornables'
import { computed } from 'vue'
import {
  MarcarPedidoArticuloRetornableLinea as Marca,
  TipoCuenta,
  TipoEstadoPedidoArticuloRetornableLinea as Estado,
  TipoMovimientoArticRetornables as Tipo,
} from '@tillora/common/enumsRetornables'
import { t } from '@/js/i18n'
import { getOrderAccountType } from './retornable'

export interface Choice {
  type: number | null
  name: string
}

type Labels = Record<number, string>

/**
 * Object keys are strings, so the number is restored here. Whole-number keys come out in ascending
 * order whatever order they were written in: { 2: 'b', 1: 'a' } gives 1 with 'A', then 2 with 'B'.
 */
const choicesOf = (labels: Labels): Choice[] =>
  Object.entries(labels).map(([type, label]) => ({ type: Number(type), name: label.toUpperCase() }))

/** The area's labels, and the lists to choose them from. */
export function useReturnablePackages() {
  const AccountTypeLabels = computed<Labels>(() => ({
    [TipoCuenta.Proveedor]: t('returnables.accountTypes.supplier'),
    [TipoCuenta.Cliente]: t('returnables.accountTypes.customer'),
    [TipoCuenta.Acreedor]: t('returnables.accountTypes.creditor'),
  }))
  const MovementTypeLabels = computed<Labels>(() => ({
    [Tipo.Entrega]: t('returnables.movementTypes.delivery'),
    [Tipo.Retira]: t('returnables.movementTypes.collection'),
  }))
  const OrderLineStatuses = computed<Labels>(() => ({
    [Estado.Pendiente]: t('returnables.states.pending'),
    [Estado.ParcialmenteServida]: t('returnables.states.partlyServed'),
    [Estado.TotalmenteServida]: t('returnables.states.served'),
    [Estado.Rechazada]: t('returnables.states.rejected'),
  }))
  const makeAnOrderStatuses = computed<Labels>(() => ({
    [Marca.Rechazadas]: t('returnables.marks.rejected'),
    [Marca.Servidas]: t('returnables.marks.served'),
    [Marca.Servir]: t('returnables.marks.serve'),
    [Marca.PendienteServir]: t('returnables.marks.pending'),
  }))

  return {
    OrderLineStatuses,
    MovementTypeLabels,
    accountTypes: computed(() => choicesOf(AccountTypeLabels.value)),
    movementTypes: computed(() => choicesOf(MovementTypeLabels.value)),
    lineStatuses: computed(() => choicesOf(OrderLineStatuses.value)),
    makeOrderStatuses: computed(() => choicesOf(makeAnOrderStatuses.value)),
    // A record without an account type is looked up under -1, and a number that has no label gives
    // null rather than undefined.
    getAccountTypeLabel: (record: Retornable) =>
      AccountTypeLabels.value[getOrderAccountType(record) ?? -1] ?? null,
  }
}
