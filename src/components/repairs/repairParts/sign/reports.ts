import type { ErpCall } from '@/composables/useErpCall'
import type { RepairReport } from '@/js/services/repairs/closing'
import { convertBase64ToArrayBuffer } from '@/js/utils/file'

interface ReportOptions {
  preloader: string
  background?: boolean
  tellFailure: () => unknown
  onRefused: (refusal: RepairReport) => unknown
}

/** The reply with its PDF decoded. What is no base64 counts as a failed call. */
export async function readReport(erp: ErpCall, call: () => Promise<RepairReport>, options: ReportOptions) {
  const report = await erp.readReply(async () => {
    const reply = await call()
    return { ...reply, pdf: reply.Valor ? convertBase64ToArrayBuffer(reply.Mensaje ?? '') : undefined }
  }, options)
  if (!report || report.Valor) return report
  options.onRefused(report)
}

const addressesIn = (typed: string) =>
  typed
    .split(',')
    .map(address => address.trim())
    .filter(Boolean)

/** The typed addresses, then the chosen ones. */
export const combineEmails = (typed: string, chosen: string[]) => [...addressesIn(typed), ...chosen]

export const wrongAddressIn = (typed: string) =>
  addressesIn(typed).find(address => !/^[^\s@]+@[^\s@]+$/.test(address))
