import { alertRefusedKind } from '@/components/common/reading/refuseReading'
import { t } from '@/js/i18n'
import {
  callObtenePalePorCodigoDeBarras,
  callObtenePalePorNumeroDeSerie,
} from '@/js/services/traceability/paletizado/pales'
import type { ExpeditionKind } from '../expeditionKind'

export interface PaleReading {
  codigo: string
  /** Else a serial number. */
  isBarcode: boolean
  /** The pallet is not to be loaded. */
  onlyReserves?: boolean
}

export const callLookUp = ({ codigo, isBarcode }: PaleReading, { conPedido }: ExpeditionKind) =>
  isBarcode
    ? callObtenePalePorCodigoDeBarras(codigo, true, false, conPedido || undefined)
    : callObtenePalePorNumeroDeSerie(codigo, true, true, false)

/** What the typed number may be instead. */
export const otherKindOf = ({ isBarcode }: PaleReading) =>
  t(isBarcode ? 'common.serialNumber' : 'common.barcode')

/** Going back only takes the preloader away: the pallet is still dealt with when it arrives. */
export const whileLookingUp = (reading: PaleReading, { text }: ExpeditionKind) => ({
  onRefused: alertRefusedKind(otherKindOf(reading)),
  ...(reading.isBarcode
    ? { preloader: text('codeScanner.info.validatingBarcode') }
    : {
        preloader: text('codeScanner.info.validatingSerialNumber'),
        backText: text('codeScanner.info.validationCanceled'),
      }),
})
