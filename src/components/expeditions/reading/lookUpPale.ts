import {
  callObtenePalePorCodigoDeBarras,
  callObtenePalePorNumeroDeSerie,
} from '@/js/services/traceability/paletizado/pales'
import type { ExpeditionKind } from '../expeditionKind'

export interface PaleReading {
  codigo: string
  /** Else a serial number. */
  isBarcode: boolean
}

export const callLookUp = ({ codigo, isBarcode }: PaleReading, { conPedido }: ExpeditionKind) =>
  isBarcode
    ? callObtenePalePorCodigoDeBarras(codigo, true, false, conPedido || undefined)
    : callObtenePalePorNumeroDeSerie(codigo, true, true, false)

/** Going back only takes the preloader away: the pallet is still dealt with when it arrives. */
export const whileLookingUp = ({ isBarcode }: PaleReading, { text }: ExpeditionKind) =>
  isBarcode
    ? { preloader: text('codeScanner.info.validatingBarcode') }
    : {
        preloader: text('codeScanner.info.validatingSerialNumber'),
        backText: text('codeScanner.info.validationCanceled'),
      }
