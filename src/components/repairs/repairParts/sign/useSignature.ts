/*
 * Loads the PDF to show, sends the customer's signature to the ERP and mails a signed delivery
 * note to the chosen addresses. The sign type picks the way: PART reads and signs the part's
 * report, any other type goes by the delivery note. Reading the note also stores its id, without
 * which it can't be signed, and the addresses on offer. A failed signing records whether the
 * signature is still on the device, and only then does the way back ask first.
 */
import { onMounted, shallowRef } from 'vue'
import {
  byToast,
  failureText,
  reasonOf,
  toastConnectionFailed,
  Unsent,
  useErpCall,
  type ErpCall,
  type ErpSteps,
} from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { SignTypes } from '@/js/enums/externalRepairParts'
import { t, withColon } from '@/js/i18n'
import {
  callGetRepairsDeliveryNoteReport,
  callGetRepairsReport,
  callSendDeliveryNoteEmail,
  callSignDeliveryNote,
  callSignPart,
} from '@/js/services/repairs/closing'
import { joinNames } from '@/js/utils/joinNames'
import { workText } from '../partTexts'
import { failsWith, reasonOr, subjectOf } from '../repairCalls'
import { numberOf } from '../useRepairParts'
import { combineEmails, readReport } from './reports'

export interface Signature {
  /** A JPEG as data URL. */
  image: string
  /** The ERP has no place for it. */
  nif: string
  /**
   * One string as typed, which combineEmails splits at the commas.
   */
  typedEmails: string
  chosenEmails: string[]
}

/**
 * Spread last over the options of a read, so it replaces their messages. For a delivery note it
 * also replaces the refusal that may close the page.
 */
const QUIETLY = { background: true, tellFailure() {}, onRefused() {} }

/** A part's report or its delivery note, and the customer's signature on it. */
export function useSignature(workPartId: number, signType: SignTypes, leave: () => void) {
  const erp: ErpCall = useErpCall({ subject: subjectOf(workPartId), reload: reloadReport })
  // Undefined while a report loads for the first time or on request, null when that load brought
  // none.
  const pdf = shallowRef<ArrayBuffer | null>()
  const deliveryNoteEmails = shallowRef<string[]>([])
  const number = numberOf(workPartId)
  // Stays 0 until a delivery note has been read; signDeliveryNote refuses to send anything before
  // that.
  let deliveryNoteId = 0
  /** The customer's signature has not left the device. */
  let isUnsent = false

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
        // With this type there is nothing to sign, so the page closes when the note is refused. A
        // note that is to be signed keeps its page open.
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

  /** The report may have been signed meanwhile. What shows stays until the new one is there. */
  async function reloadReport() {
    pdf.value = (await read(QUIETLY))?.pdf ?? pdf.value
  }

  function tellFailure(error: unknown) {
    // Only an Unsent error means that the signature is still here. After any other error the ERP
    // may have it, so goBack leaves without the question.
    isUnsent = error instanceof Unsent
    if (isUnsent) BkNotification.Alert(t('repairSign.unsent'))
    else toastConnectionFailed(error)
  }

  async function goBack() {
    const question = {
      title: t('repairSign.leave.title'),
      text: t('repairSign.leave.text'),
      ok: t('repairSign.leave.ok'),
      danger: true,
    }
    if (!isUnsent || (await confirm(question))) leave()
  }

  function signPart(steps: ErpSteps, firma: string) {
    const options = {
      preloader: t('repairSign.part.signing'),
      ...byToast(t('repairSign.part.signFailed')),
      tellFailure,
    }
    return steps.writeAction(() => callSignPart(workPartId, firma), options)
  }

  async function signAndLeave(firma: string) {
    const what = workText(number, t('repairSign.part.signTitle'))
    // Without a result the page stays open, and the signature can be confirmed again.
    if (!(await erp.operation(steps => signPart(steps, firma), { what }))) return
    BkNotification.Toast(t('repairSign.part.signed'))
    leave()
  }

  async function signDeliveryNote(firma: string, { typedEmails, chosenEmails }: Signature) {
    if (!deliveryNoteId) return BkNotification.Failure(t('repairSign.deliveryNote.signFailed'))
    const what = workText(number, t('repairSign.deliveryNote.signTitle'))
    const recipients = combineEmails(typedEmails, chosenEmails)
    const addressed = `${withColon(t('repairSign.emails.mail'))} ${recipients.join(', ')}`
    const mail = workText(number, addressed)
    // On the page that opens next, a toast beside "signed" would be missed.
    const tellAboutMail = (title: string, reason: string) =>
      BkNotification.Alert(`${mail}\n\n${reason}`, title)

    /** Undefined when it is signed, and nobody knows whether the mail has gone. */
    async function work(steps: ErpSteps<true>) {
      const isSigned = await steps.writeAction(() => callSignDeliveryNote(deliveryNoteId, firma), {
        what,
        preloader: t('repairSign.deliveryNote.signing'),
        ...byToast(t('repairSign.deliveryNote.signFailed')),
        tellFailure,
      })
      // False stands for "not signed" and ends the work before any mail is sent. It must differ
      // from undefined, which stands for a signed note with a mail of unknown outcome.
      if (!isSigned) return false
      if (!recipients.length) return { isMailed: false }
      const send = () => callSendDeliveryNoteEmail(workPartId, deliveryNoteId, recipients, !!typedEmails)
      const reply = await steps.writeReply(send, {
        what: mail,
        preloader: t('repairSign.emails.sending'),
        // The shared tellFailure would not fit here: it could set isUnsent for a mail, although
        // the signature has already arrived by this step.
        tellFailure: error => tellAboutMail(t('repairSign.emails.unknown'), failureText(error)),
      })
      // A refused mail is told here but doesn't undo the signing: the result is then an object
      // with a falsy isMailed, and the page still reports the note as signed.
      if (reply && !reply.Valor) tellAboutMail(t('repairSign.emails.failed'), reasonOf(reply))
      return reply && { isMailed: reply.Valor }
    }
    const { released, ended } = erp.begin(work, {
      counts: {
        as: 'correo',
        what: joinNames(what, recipients.length > 0 && addressed),
        sent: recipients,
        onDone() {},
      },
    })
    // Whichever promise settles first decides, so the page need not wait for both.
    const outcome = await Promise.race([released, ended])
    if (outcome?.how !== 'done' && outcome?.how !== 'unanswered') return
    BkNotification.Toast(t('repairSign.deliveryNote.signed'))
    // The result can be undefined when the mail's outcome is unknown, so it is tested before
    // isMailed. With no recipients isMailed is false, and this toast is left out as well.
    if (outcome.result && outcome.result.isMailed) BkNotification.Toast(t('repairSign.emails.sent'))
    leave()
  }

  function onSignatureConfirm(signature: Signature) {
    // Reset before each try, or a signature that gets through after a failed one would still count
    // as unsent.
    isUnsent = false
    // The ERP gets the bare base64. The cut goes by the length of the prefix, 23 characters, so
    // the image must begin with exactly that: "data:image/jpeg;base64,AAAA" becomes "AAAA".
    const firma = signature.image.slice('data:image/jpeg;base64,'.length)
    return signType === SignTypes.PART ? signAndLeave(firma) : signDeliveryNote(firma, signature)
  }

  onMounted(loadReport)

  return { pdf, loadReport, deliveryNoteEmails, onSignatureConfirm, goBack }
}
