import type { ErpCall } from '@/composables/useErpCall'
import type { RepairReport } from '@/js/services/repairs/closing'
import { convertBase64ToArrayBuffer } from '@/js/utils/file'

interface ReportOptions {
  preloader: string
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

/** The typed addresses, then the chosen ones. */
export const combineEmails = (typed: string, chosen: string[]) => [
  ...typed
    .split(',')
    .map(address => address.trim())
    .filter(Boolean),
  ...chosen,
]
