import { onMounted, shallowRef } from 'vue'
import { useErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { SignTypes } from '@/js/enums/externalRepairParts'
import { t } from '@/js/i18n'
import {
  callGetRepairsDeliveryNoteReport,
  callGetRepairsReport,
  callSendDeliveryNoteEmail,
  callSignDeliveryNote,
  callSignPart,
} from '@/js/services/repairs/closing'
import { failsWith, reasonOr, refusedWith, subjectOf } from '../repairCalls'
import { combineEmails, readReport } from './reports'

export interface Signature {
  /** A JPEG as data URL. */
  image: string
  /** The ERP has no place for it. */
  nif: string
  typedEmails: string
  chosenEmails: string[]
}

/** A part's report or its delivery note, and the customer's signature on it. */
export function useSignature(workPartId: number, signType: SignTypes, leave: () => void) {
  const erp = useErpCall({ subject: subjectOf(workPartId) })
  const pdf = shallowRef<ArrayBuffer | null>()
  const deliveryNoteEmails = shallowRef<string[]>([])
  let deliveryNoteId = 0

  function readPart() {
    const options = { preloader: t('repairSign.part.loading'), ...reasonOr(t('repairSign.part.loadFailed')) }
    return readReport(erp, () => callGetRepairsReport(workPartId), options)
  }

  async function readDeliveryNote() {
    const isToBeSigned = signType === SignTypes.DELIVERY_NOTE
    const { tellFailure } = failsWith(t('repairSign.deliveryNote.loadFailed'))
    const report = await readReport(erp, () => callGetRepairsDeliveryNoteReport(workPartId, isToBeSigned), {
      preloader: t('repairSign.deliveryNote.loading'),
      tellFailure,
      onRefused() {
        tellFailure()
        if (signType === SignTypes.DELIVERY_NOTE_NO_SIGN) leave()
      },
    })
    if (!report) return
    deliveryNoteId = Number(report.Codigo)
    if (Array.isArray(report.CorreosElectronicos))
      deliveryNoteEmails.value = report.CorreosElectronicos.filter(Boolean)
    return report
  }

  async function loadReport() {
    pdf.value = undefined
    const report = await (signType === SignTypes.PART ? readPart() : readDeliveryNote())
    pdf.value = report?.pdf ?? null
  }

  async function signPart(steps: ErpSteps, firma: string) {
    const options = {
      preloader: t('repairSign.part.signing'),
      ...refusedWith(t('repairSign.part.signFailed')),
    }
    if (!(await steps.writeAction(() => callSignPart(workPartId, firma), options))) return
    BkNotification.Toast(t('repairSign.part.signed'))
    leave()
  }

  async function sendEmails(steps: ErpSteps, { typedEmails, chosenEmails }: Signature) {
    const recipients = combineEmails(typedEmails, chosenEmails)
    if (!recipients.length) return
    const sent = await steps.writeAction(
      (addresses: string[]) =>
        callSendDeliveryNoteEmail(workPartId, deliveryNoteId, addresses, !!typedEmails),
      {
        preloader: t('repairSign.emails.sending'),
        ...refusedWith(t('repairSign.emails.failed')),
        counts: { as: 'correo', what: recipients.join(', '), sent: recipients, onDone() {} },
      },
    )
    if (sent) BkNotification.Toast(t('repairSign.emails.sent'))
  }

  async function signDeliveryNote(steps: ErpSteps, firma: string, signature: Signature) {
    const failed = t('repairSign.deliveryNote.signFailed')
    if (!deliveryNoteId) return BkNotification.Failure(failed)
    const options = { preloader: t('repairSign.deliveryNote.signing'), ...refusedWith(failed) }
    if (!(await steps.writeAction(() => callSignDeliveryNote(deliveryNoteId, firma), options))) return
    BkNotification.Toast(t('repairSign.deliveryNote.signed'))
    await sendEmails(steps, signature)
    leave()
  }

  function onSignatureConfirm(signature: Signature) {
    const firma = signature.image.slice('data:image/jpeg;base64,'.length)
    return erp.operation(steps =>
      signType === SignTypes.PART ? signPart(steps, firma) : signDeliveryNote(steps, firma, signature),
    )
  }

  onMounted(loadReport)

  return { pdf, loadReport, deliveryNoteEmails, onSignatureConfirm }
}
