/*
 * Ties farmers, fields, crops and contracts to the ERP calls that save and remove them, and gives
 * each a function that sweeps its table for one status. `sweep` runs `toBody` before the request,
 * so a `LocalRefusal` from there leaves the row waiting, with that text as its message. After an
 * accepted save `identityIn` picks from the reply what the row must store, and an empty value
 * there counts as a failed save. Records build on each other, so farmers have to go before their
 * fields, and fields before crops and contracts.
 */
import { cargaDe, type Respuesta } from '@tillora/common/respuesta'
import { t } from '@/js/i18n'
import { mapContractToERP } from '@/js/mappers/contracts/contract'
import { mapCropToERP } from '@/js/mappers/contracts/crop'
import { mapFarmerToERP } from '@/js/mappers/contracts/farmer'
import { mapFieldToERP } from '@/js/mappers/contracts/field'
import { withFarmer } from '@/js/repositories/contracts/fieldRepository'
import { withTexts } from '@/js/repositories/contracts/pictures'
import { erpCodeOf, hasErpId, type Farmer, type Field, type Row } from '@/js/repositories/contracts/rows'
import { ApiContractsWs } from '../ApiContractsWs'
import { contractWithField } from '../Contracts'
import { Crops, cropWithField } from '../Crops'
import { LocalRefusal } from '../entityService'
import * as kinds from './kinds'
import { sweep, type Upload, type Waiting } from './sweep'

// The ERP links by code: under a code that it does not have yet, a record would belong to nobody, or to another.

function needFarmer(farmer?: Farmer) {
  if (!farmer) throw new LocalRefusal(t('contracts.sync.farmerIsGone'))
  if (!farmer.code) throw new LocalRefusal(t('contracts.sync.waitsForFarmer', { name: farmer.name }))
}

/**
 * An ERP id alone is not enough, since the link goes by code: the field's code must also equal
 * what `erpCodeOf` gives for it.
 */
function needField(field?: Omit<Field, 'farmer'>) {
  if (!field) throw new LocalRefusal(t('contracts.sync.fieldIsGone'))
  if (!hasErpId(field) || !field.code || field.code !== erpCodeOf(field))
    throw new LocalRefusal(t('contracts.sync.waitsForField', { name: field.name }))
}

/**
 * Infers the three types from the object given, so the compiler checks that what `toBody` returns
 * is what `save` takes.
 */
const uploading =
  <Stored extends Row, Body, Reply extends Respuesta>(upload: Upload<Stored, Body, Reply>) =>
  (status: Waiting, erpWasAsked: boolean) =>
    sweep(upload, status, erpWasAsked)

export const syncPendingFarmers = uploading({
  kind: kinds.farmers,
  toBody: farmer => mapFarmerToERP(farmer),
  save: ApiContractsWs.saveFarmer,
  identityIn: ({ Tag }) => ({ code: Tag?.Codigo }),
  remove: ApiContractsWs.removeFarmer,
  log: { save: 'error adding farmer erp', remove: 'error removing farmer erp' },
})

export const syncPendingFields = uploading({
  kind: kinds.fields,
  async toBody(row) {
    const field = await withFarmer(row)
    needFarmer(field.farmer)
    return mapFieldToERP(field)
  },
  save: ApiContractsWs.saveField,
  // Here `Tag` is JSON text, not an object as for farmers and contracts. `erpCode` is the code
  // that was sent, even if the user has changed the row meanwhile. A blank code is left out,
  // because `sweep` rejects an identity with an empty member.
  identityIn: ({ Tag }, { code }) => ({
    id_external: JSON.parse(Tag!).Id,
    ...(code && { erpCode: code }),
  }),
  remove: ApiContractsWs.removeField,
  log: { save: 'error adding field erp', remove: 'error removing field erp' },
})

export const syncPendingCrops = uploading({
  kind: kinds.crops,
  async toBody(row) {
    const crop = await cropWithField(row)
    needField(crop.field)
    // A new crop could get the code of the deleted one, and the next try of that deletion would take it.
    if (!kinds.crops.isInErp(row) && (await Crops.isAnyDeletionUnanswered()))
      throw new LocalRefusal(t('common.checkYourConnection'))
    return mapCropToERP(crop)
  },
  save: ApiContractsWs.saveCrop,
  identityIn: reply => ({ id_external: cargaDe(reply)?.Code }),
  remove: ApiContractsWs.removeCrop,
  atOnce: true,
  log: { save: 'error adding crop erp', remove: 'error removing crop erp' },
})

/**
 * A removal without an answer leaves the message alone, but a refusal by the ERP still shows.
 */
export const syncPendingContracts = uploading({
  kind: kinds.contracts,
  async toBody(row) {
    const contract = await contractWithField(await withTexts(row))
    needField(contract.field)
    // `needField` has already thrown for a missing field; the `?.` only satisfies the compiler.
    needFarmer(contract.field?.farmer)
    return mapContractToERP(contract)
  },
  save: ApiContractsWs.saveContract,
  identityIn: ({ Tag }) => ({ id_external: Tag?.Id }),
  remove: ApiContractsWs.removeContract,
  atOnce: true,
  removesSilently: true,
  log: { save: 'error sync contrato', remove: 'error sync contrato' },
})
