import { webStorage } from '@tillora/common/storage/webStorage'
import { formatTypedNumber, roundTo } from '@/js/utils/number'

/** The ERP's unit. Where that is hectares, surfaces are stored in square metres all the same. */
export function surfaceUnit() {
  const unit = webStorage.getItem('unidadSuperficie') || 'm²'
  const decimals = unit === 'Ha' ? 4 : 0
  const shown = (stored: number) => roundTo(stored / 10 ** decimals, 8)
  return { unit, decimals, shown, textOf: (stored: number) => formatTypedNumber(shown(stored), 8) }
}
