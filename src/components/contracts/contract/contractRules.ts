import { PriceType } from '@tillora/common/contracts/entities'
import { t } from '@/js/i18n'
import type { Contract, ContractLine } from '@/js/repositories/contracts/rows'
import { roundTo } from '@/js/utils/number'

export const PRICE_DECIMALS = 5

/** The calendar date in UTC. */
export const today = () => new Date().toISOString().slice(0, 10)

export const totalOf = (lines: ContractLine[]) =>
  roundTo(
    lines.reduce((sum, { amount }) => sum + amount, 0),
    PRICE_DECIMALS,
  )

/** `entered` is the whole sum or the price of a kilogram, as the price type says. */
export const calculateFinalAmount = (priceType: number, quantity: number, entered: number) =>
  priceType === PriceType.LumpSum
    ? {
        price: quantity ? roundTo(entered / quantity, PRICE_DECIMALS) : 0,
        amount: roundTo(entered, PRICE_DECIMALS),
      }
    : { price: entered, amount: roundTo(entered * quantity, PRICE_DECIMALS) }

/** Lines made on the device count down from -1. */
const nextLineId = (lines: ContractLine[]) => Math.min(0, ...lines.map(({ id }) => id || 0)) - 1

/** With a line of id 0 added, or another put in its place. */
export const withLine = (lines: ContractLine[], line: ContractLine) =>
  line.id
    ? lines.map(each => (each.id === line.id ? line : each))
    : [...lines, { ...line, id: nextLineId(lines) }]

/** Lines are edited and deleted by their id, which those of a download may lack. */
export const withDistinctIds = (lines: ContractLine[]) =>
  lines.reduce<ContractLine[]>((done, line) => {
    const isUsable = line.id && !done.some(({ id }) => id === line.id)
    return [...done, isUsable ? line : { ...line, id: nextLineId([...lines, ...done]) }]
  }, [])

/** The text and the title of what keeps a contract from being saved. */
export function validateContract({
  startDate,
  endDate,
  lines,
}: Pick<Contract, 'startDate' | 'endDate' | 'lines'>) {
  const missing = t('contracts.contract.missingInformation')
  if (!startDate || !endDate) return [t('contracts.contract.needsDates'), missing] as const
  if (startDate > endDate)
    return [t('contracts.contract.endsBeforeStart'), t('contracts.contract.wrongInformation')] as const
  if (!lines.length) return [t('contracts.contract.needsLine'), missing] as const
}
