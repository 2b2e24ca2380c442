/*
 * Asks the ERP for the state of one pallet and reports through `tell` when there is none, so that
 * a caller only has to test the result. Whether that becomes a dialog or a brief outcome is up to
 * the caller.
 */
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import { connectionText, type ErpCall } from '@/composables/useErpCall'
import { callInfoStatusXSerialNumberForExpedition } from '@/js/services/expeditions/loading'
import type { Text } from '../expeditionKind'

/** Which loading order and sales order hold the pallet. Undefined when `tell` has been told why not. */
export async function askEstado(
  erp: Pick<ErpCall, 'read'>,
  { Id, NumeroSerie: pallet }: UnidadContenedora,
  { text, tell, isQuiet }: { text: Text; tell: (reason: string) => unknown; isQuiet?: boolean },
) {
  const estado = await erp.read(() => callInfoStatusXSerialNumberForExpedition(Id), {
    preloader: !isQuiet && text('commercialization.info.validatingLoadingPallet', { pallet }),
    tellFailure: error =>
      tell(
        `${text('commercialization.info.anErrorHasOccurredQueryingPalletInformation', { pallet })}\n${connectionText(error)}`,
      ),
  })
  if (estado) return estado
  // Undefined stands for a failed read, which `tellFailure` has reported; only an empty reply
  // still needs its message.
  if (estado !== undefined)
    tell(text('commercialization.info.notPossibleToGetPalletInformationToLoad', { pallet }))
}
