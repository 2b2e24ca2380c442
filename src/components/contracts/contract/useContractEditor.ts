/*
 * Holds the state of the contract form, from loading through saving and closing to sending the
 * e-mail. The loader fills the reactive `contract` from the stored one and keeps a copy in
 * `loaded`, which `hasChanges` compares with to decide whether saving or leaving needs more than a
 * step back. Saving writes to the contract repository service with a pending status, and a
 * contract that counts as firm is not saved again. The signature pad belongs to the component and
 * is only asked about its state.
 */
import { ContractState } from '@tillora/common/contracts/entities'
import { objectEntries } from '@tillora/common/objects'
import { computed, reactive, ref, shallowRef, type Ref } from 'vue'
import { reasonOf, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { joinNames } from '@/js/utils/joinNames'
import {
  countsAsFirm,
  isPending,
  SyncStatus,
  type Contract,
  type FieldWithFarmer,
} from '@/js/repositories/contracts/rows'
import { Contracts, contractWithField } from '@/js/services/contracts/Contracts'
import { Fields } from '@/js/services/contracts/Fields'
import { SendEmailContractPurchase } from '@/js/services/contracts/operations'
import { useEditor } from '../forms/useEditor'
import { useForm } from '../forms/useForm'
import { today, validateContract, withDistinctIds } from './contractRules'

/**
 * A new contract starts and ends today, as a proposal with the e-mail box ticked; a stored one
 * opens with the box unticked, whatever was asked for before. A stored firm state is shown as a
 * proposal until `countsAsFirm` agrees.
 */
const draftOf = (stored?: Contract<string>) => ({
  startDate: stored?.startDate ?? today(),
  endDate: stored?.endDate ?? today(),
  lines: withDistinctIds(stored?.lines ?? []),
  state: stored && countsAsFirm(stored) ? ContractState.Firm : ContractState.Proposal,
  signature: stored?.signature ?? '',
  images: stored?.images ?? [],
  sendEmail: !stored,
})

type SignaturePad = Record<'isUnconfirmed' | 'isBlank', () => boolean>

export function useContractEditor(
  fieldId: number,
  contractId: number,
  pad: Readonly<Ref<SignaturePad | null>>,
) {
  useForm()
  const erp = useErpCall({ subject: () => `contrato:${contractId}` })
  const { leave } = usePage()
  const contract = reactive(draftOf())
  /** To compare with: a change of a list puts another one in its place. */
  let loaded = { ...contract }
  let stored: Contract<string> | undefined
  const field = shallowRef<FieldWithFarmer>()
  const signed = ref(false)
  /** Why the ERP has not taken the contract as it stands here. */
  const reason = ref<string>()
  const awaitsFirm = ref(false)

  // A `contractId` of 0 stands for a new contract, so only another id must be found. The result is
  // false too when the field has no farmer: `save` and `SendEmailToClient` read both without a
  // check.
  const { isLoaded, canSave, store } = useEditor(async () => {
    stored = await Contracts.getById(contractId)
    if (contractId && !stored) return false
    Object.assign(contract, draftOf(stored))
    // Copied from `contract` and not from the draft: reading through the reactive object gives
    // proxies of the lists, and the raw lists would never equal those in `hasChanges`.
    loaded = { ...contract }
    signed.value = !!stored?.signed
    reason.value = stored?.sync_error_msg
    // Closed here, but not yet firm by `countsAsFirm`. `isFirm` is declared further down, which
    // works because the first await lets the setup run to its end.
    awaitsFirm.value = stored?.state === ContractState.Firm && !isFirm.value
    field.value = (await Fields.getByIdFull(stored?.field ?? fieldId))[0]
    return !!field.value?.farmer
  })
  const isFirm = computed(() => contract.state === ContractState.Firm)

  const keepSignature = () =>
    confirm({
      title: t('contracts.contract.signatureIsBlank'),
      text: t('contracts.contract.keepSignature', { clear: t('common.clear') }),
      ok: t('contracts.contract.keepIt'),
    })

  async function save(state: number) {
    if (isFirm.value) return
    const fault = validateContract(contract)
    if (fault) return BkNotification.Alert(...fault)
    // Not simply taken: a thumb that scrolls the page draws too, and the ERP would call the contract signed.
    if (pad.value?.isUnconfirmed())
      return BkNotification.Alert(
        t('contracts.contract.confirmSignature', { sign: t('common.sign'), clear: t('common.clear') }),
        t('contracts.contract.missingInformation'),
      )
    // The contract holds a signature while the pad shows none, so the user has to agree to keep
    // it.
    if (contract.signature && pad.value?.isBlank() && !(await keepSignature())) return
    // What waits for its upload may still ask for an e-mail that its box does not show.
    if (state === stored?.state && !isPending(stored) && !hasChanges()) return leave()
    // The new state goes into this copy alone. `contract.state` stays as it was, so a failed
    // attempt to close does not make the form firm.
    const finalContract = { ...contract, state, field: field.value!.id, sync_status: SyncStatus.PendingSave }
    return store(() =>
      contractId ? Contracts.updateById(contractId, finalContract, stored) : Contracts.add(finalContract),
    )
  }

  // Values are compared by identity: a date that is changed and put back is no change, but a list
  // replaced by an equal one is.
  const hasChanges = () =>
    !isFirm.value &&
    (pad.value?.isUnconfirmed() || objectEntries(loaded).some(([key, value]) => contract[key] !== value))

  /** The supplier who has signed may be gone by the next visit. */
  async function goBack() {
    const isSure =
      !hasChanges() ||
      (await confirm({
        title: t('contracts.contract.notSaved.title'),
        text: t('contracts.contract.notSaved.text'),
        ok: t('contracts.contract.notSaved.leave'),
        danger: true,
      }))
    if (isSure) await leave()
  }

  async function SendEmailToClient() {
    const { name, email } = field.value!.farmer!
    // Reads the contract from storage again, so what is on screen but not saved is not in the
    // e-mail.
    const sent = await erp.writeAction(
      async () => SendEmailContractPurchase(await contractWithField((await Contracts.getById(contractId))!)),
      {
        onRefused: refusal =>
          BkNotification.Failure(`${t('contracts.contract.emailNotSent')}. ${reasonOf(refusal)}`),
        counts: {
          as: 'correo',
          what: joinNames(t('common.contract'), name, email),
          sent: null,
          onDone() {},
        },
      },
    )
    if (sent) BkNotification.Toast(joinNames(t('contracts.contract.emailSent'), email))
  }

  return {
    contract,
    field,
    signed,
    reason,
    awaitsFirm,
    isFirm,
    isLoaded,
    canSave,
    isSending: erp.busy,
    // Saving keeps the state the form has, while closing asks for the firm one; both pass the same
    // checks.
    saveContract: () => save(contract.state),
    closeContract: () => save(ContractState.Firm),
    SendEmailToClient,
    goBack,
  }
}
