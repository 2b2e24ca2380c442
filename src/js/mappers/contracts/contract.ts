/*
 * Turns a stored contract, joined with its field and farmer, into the body for the ERP, and an ERP
 * contract into a row marked as synced. The way back needs the fields on the device first, since
 * it swaps the field's code for a local key.
 */
import {
  ContractState,
  type ContractBody,
  type ErpContract,
  type ErpContractLine,
} from '@tillora/common/contracts/entities'
import { SyncStatus, type Contract, type ContractWithField, type New } from '@/js/repositories/contracts/rows'
import { mapDcsToERP, mapERPDcsToLocal, type WithDcs } from './complementaryData'
import type { KeysByCode } from './field'

/**
 * Only PNG and JPEG data URLs match: "data:image/png;base64,AAAA" gives "AAAA", and anything else
 * gives an empty string.
 */
const base64Of = (dataUrl: string) => dataUrl.split(/data:image\/(?:png|jpeg);base64,/)[1] ?? ''

/** A date without its time of day. */
export const dayOf = (date?: string | null) => date?.split('T')[0] || date || ''

/**
 * Throws unless both the field and its farmer are joined. A contract without an external id goes
 * up with Id 0.
 */
export const mapContractToERP = ({ field, ...contract }: ContractWithField): ContractBody => ({
  Id: contract.id_external ?? 0,
  Date: contract.startDate,
  StartDate: contract.startDate,
  EndDate: contract.endDate,
  Provider: field!.farmer!.code,
  State: contract.state ?? ContractState.Proposal,
  Lines: contract.lines.map(line => ({
    Id: 0,
    Article: line.variety,
    Price: line.price,
    Quantity: line.quantity,
    Amount: line.amount,
    PriceType: line.priceType,
    DataComplementary: mapDcsToERP(line.dcs),
    Field: field!.code,
  })),
  Images: [
    ...(contract.images ?? []).map(photo => ({ name: 'ImagenContrato', image: base64Of(photo) })),
    ...(contract.signature ? [{ name: '#Firma', image: base64Of(contract.signature) }] : []),
  ],
  SendEmail: contract.sendEmail ?? false,
})

/** Null when its field is not on the device. */
export function mapERPContractToLocal(
  contract: ErpContract & { lines: WithDcs<ErpContractLine>[] },
  fieldsByCode: KeysByCode,
): New<Contract> | null {
  const field = fieldsByCode.get(contract.field)?.[0]
  if (!field) return null
  // Lines with ids 7, 7 and 8 keep only the 8; both others take their id_external, as does a line
  // without an id.
  const isRepeated = (id: number) => contract.lines.filter(line => line.id === id).length > 1
  return {
    ...contract,
    startDate: dayOf(contract.startDate),
    endDate: dayOf(contract.endDate),
    field,
    lines: contract.lines.map(line => ({
      ...line,
      id: line.id && !isRepeated(line.id) ? line.id : line.id_external,
      dcs: mapERPDcsToLocal(line.dcs),
    })),
    sync_status: SyncStatus.Synced,
  }
}
