/*
 * Prepares a farmer's data for the editing wizard and tells what is still missing on each step.
 * `draftOf` fills every gap with a default, so the form and `errorsOfStep` can read nested values
 * without checking for null. Nested objects are copied, so edits to their properties do not reach
 * the stored farmer.
 */
import { t } from '@/js/i18n'
import type { Farmer } from '@/js/repositories/contracts/rows'

export type Address = NonNullable<Farmer['address']>
export type Terms = NonNullable<Farmer['CompanyProvider']>

/**
 * Replaces a missing or empty country, separately for the farmer and for the address.
 */
const HOME_COUNTRY = 'ES'

/** Without the code: a synchronisation may bring it while the wizard is open. */
export const draftOf = (farmer?: Farmer | null) => ({
  name: farmer?.name ?? '',
  identifier: farmer?.identifier ?? '',
  phone: farmer?.phone ?? '',
  email: farmer?.email ?? '',
  country: farmer?.country || HOME_COUNTRY,
  address: { ...farmer?.address, country: farmer?.address?.country || HOME_COUNTRY } as Address,
  CompanyProvider: {
    business: '',
    VATRate: '',
    retention: '',
    wayToPay: '',
    ...farmer?.CompanyProvider,
  } as Terms,
  dcs: { ...farmer?.dcs },
})

export type FarmerDraft = ReturnType<typeof draftOf>

/** What keeps the user on a step of the wizard. */
export function errorsOfStep(step: number, { name, identifier, address, CompanyProvider }: FarmerDraft) {
  // Any falsy value counts as missing.
  const checks: Record<number, [value: unknown, key: string][]> = {
    1: [
      [name, 'contracts.farmer.needsName'],
      [identifier, 'contracts.farmer.needsIdentifier'],
    ],
    2: [
      [address.name, 'contracts.farmer.needsAddress'],
      [address.type, 'contracts.farmer.needsStreetType'],
      [address.name2, 'contracts.farmer.needsAddress'],
      [address.country, 'contracts.farmer.needsCountry'],
    ],
    3: [[CompanyProvider.business, 'contracts.farmer.needsCompany']],
  }
  // A step that is not listed gives an empty list and holds nobody back.
  return (checks[step] ?? []).filter(([value]) => !value).map(([, key]) => t(key))
}
