import { t, withColon } from '@/js/i18n'
import type { FullFarmer, FullField } from '@/js/repositories/contracts/rows'

export interface FarmerGroup {
  Id: number
  name: string
  /** A farmer without fields has one row, without a field. */
  items: { field?: FullField }[]
}

const headerOf = ({ id, name, code, CompanyProvider }: FullFarmer, labels: string[]) =>
  `${id} - ${labels[0]} ${name} - ${labels[1]} ${code} - ${labels[2]} ${CompanyProvider?.business ?? ''}`

/** The farmers that `query` finds, each with only the fields and crops through which it does. */
export function filterFarmersData(farmers: FullFarmer[], query: string): FarmerGroup[] {
  const labels = [t('common.name'), t('common.code'), t('common.company')].map(withColon)
  const matches = (text?: string) => !!text?.toLowerCase().includes(query)

  function matching(field: FullField) {
    if (matches(field.name)) return [field]
    const crops = field.crops.filter(crop => matches(crop.varietyName))
    return crops.length ? [{ ...field, crops }] : []
  }

  return farmers.flatMap(farmer => {
    const name = headerOf(farmer, labels)
    const isWhole = matches(name)
    const fields = isWhole ? farmer.fields : farmer.fields.flatMap(matching)
    if (!isWhole && !fields.length) return []
    return { Id: farmer.id, name, items: fields.length ? fields.map(field => ({ field })) : [{}] }
  })
}

/** Fields of one name are told apart by a mark: "N", "N *1", "N *2". */
export function fieldGroups(fields: FullField[]) {
  const repeats = new Map<string, number>()
  return fields.map(field => {
    const repeat = repeats.get(field.name) ?? 0
    repeats.set(field.name, repeat + 1)
    return { Id: field.id, name: repeat ? `${field.name} *${repeat}` : field.name, field, items: [{ field }] }
  })
}
