import { onMounted, shallowRef } from 'vue'
import { useErpCall, type ErpCall, type ErpSteps } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { SignTypes } from '@/js/enums/externalRepairParts'
import { t, withColon } from '@/js/i18n'
import {
  callGetRepairsDeliveryNoteReport,
  callGetRepairsReport,
  callSendDeliveryNoteEmail,
  callSignDeliveryNote,
  callSignPart,
} from '@/js/services/repairs/closing'
import { workText } from '../partTexts'
import { failsWith, reasonOr, refusedWith, subjectOf } from '../repairCalls'
import { numberOf } from '../useRepairParts'
import { combineEmails, readReport } from './reports'

export interface Signature {
  /** A JPEG as data URL. */
  image: string
  /** The ERP has no place for it. */
  nif: string
  typedEmails: string
  chosenEmails: string[]
}

const QUIETLY = { background: true, tellFailure() {}, onRefused() {} }

/** A part's report or its delivery note, and the customer's signature on it. */
export function useSignature(workPartId: number, signType: SignTypes, leave: () => void) {
  const erp: ErpCall = useErpCall({ subject: subjectOf(workPartId), reload: reloadReport })
  const pdf = shallowRef<ArrayBuffer | null>()
  const deliveryNoteEmails = shallowRef<string[]>([])
  const number = numberOf(workPartId)
  let deliveryNoteId = 0

  function readPart(quietly?: typeof QUIETLY) {
    const options = { preloader: t('repairSign.part.loading'), ...reasonOr(t('repairSign.part.loadFailed')) }
    return readReport(erp, () => callGetRepairsReport(workPartId), { ...options, ...quietly })
  }

  async function readDeliveryNote(quietly?: typeof QUIETLY) {
    const isToBeSigned = signType === SignTypes.DELIVERY_NOTE
    const { tellFailure } = failsWith(t('repairSign.deliveryNote.loadFailed'))
    const report = await readReport(erp, () => callGetRepairsDeliveryNoteReport(workPartId, isToBeSigned), {
      preloader: t('repairSign.deliveryNote.loading'),
      tellFailure,
      onRefused() {
        tellFailure()
        if (signType === SignTypes.DELIVERY_NOTE_NO_SIGN) leave()
      },
      ...quietly,
    })
    if (!report) return
    deliveryNoteId = Number(report.Codigo)
    if (Array.isArray(report.CorreosElectronicos))
      deliveryNoteEmails.value = report.CorreosElectronicos.filter(Boolean)
    return report
  }

  const read = signType === SignTypes.PART ? readPart : readDeliveryNote

  async function loadReport() {
    pdf.value = undefined
    pdf.value = (await read())?.pdf ?? null
  }

  /** It may have been signed meanwhile. What shows stays until then. */
  async function reloadReport() {
    pdf.value = (await read(QUIETLY))?.pdf ?? pdf.value
  }

  function signPart(steps: ErpSteps, firma: string) {
    const options = {
      preloader: t('repairSign.part.signing'),
      ...refusedWith(t('repairSign.part.signFailed')),
    }
    return steps.writeAction(() => callSignPart(workPartId, firma), options)
  }

  async function sendEmails(steps: ErpSteps, { typedEmails, chosenEmails }: Signature) {
    const recipients = combineEmails(typedEmails, chosenEmails)
    if (!recipients.length) return
    const what = `${withColon(t('repairSign.emails.mail'))} ${recipients.join(', ')}`
    return steps.writeAction(
      (addresses: string[]) =>
        callSendDeliveryNoteEmail(workPartId, deliveryNoteId, addresses, !!typedEmails),
      {
        preloader: t('repairSign.emails.sending'),
        ...refusedWith(t('repairSign.emails.failed')),
        counts: { as: 'correo', what: workText(number, what), sent: recipients, onDone() {} },
      },
    )
  }

  async function signDeliveryNote(steps: ErpSteps, firma: string, signature: Signature) {
    const options = {
      preloader: t('repairSign.deliveryNote.signing'),
      ...refusedWith(t('repairSign.deliveryNote.signFailed')),
    }
    if (!(await steps.writeAction(() => callSignDeliveryNote(deliveryNoteId, firma), options))) return
    return { isMailed: !!(await sendEmails(steps, signature)) }
  }

  async function signAndLeave(firma: string) {
    const what = workText(number, t('repairSign.part.signTitle'))
    if (!(await erp.operation(steps => signPart(steps, firma), { what }))) return
    BkNotification.Toast(t('repairSign.part.signed'))
    leave()
  }

  async function onSignatureConfirm(signature: Signature) {
    const firma = signature.image.slice('data:image/jpeg;base64,'.length)
    if (signType === SignTypes.PART) return signAndLeave(firma)

    const what = workText(number, t('repairSign.deliveryNote.signTitle'))
    const signed = await erp.operation(steps => signDeliveryNote(steps, firma, signature), { what })
    if (!signed) return
    BkNotification.Toast(t('repairSign.deliveryNote.signed'))
    if (signed.isMailed) BkNotification.Toast(t('repairSign.emails.sent'))
    leave()
  }

  onMounted(loadReport)

  return { pdf, loadReport, deliveryNoteEmails, onSignatureConfirm }
}
