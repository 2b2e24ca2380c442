/*
 * Finds a pallet by barcode or serial number and hands it over if it has stock. Both readers end
 * in `ifInStock`, and a result of undefined means that there is no pallet to use. For a transfer,
 * a barcode that gives no pallet is tried once more as the code of a box.
 */
import { cargaDe } from '@tillora/common/respuesta'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import { alertRefusedKind } from '@/components/common/reading/refuseReading'
import { alertRefusal, type ErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callObtenePalePorCodigoDeBarras,
  callObtenePalePorNumeroDeSerie,
} from '@/js/services/traceability/paletizado/pales'
import { callArticuloNumeroSerieXArticuloElaborado } from '@/js/services/traceability/procedimientos/cajas'

/** What a pallet is read for. */
export type PaleUse = 'transfer' | 'reprocessing' | 'reservation'

/**
 * `codigoCaja` is set when the pallet was found through a box, which happens for barcodes read for
 * a transfer.
 */
export interface PaleRead {
  pale: UnidadContenedora
  /** The code of the box through which it was found. */
  codigoCaja?: string
}

const LONGEST_BARCODE = 20

/**
 * A pallet with missing or empty `Existencias` is told to the user and not returned.
 */
function ifInStock(read: PaleRead) {
  if (read.pale.Existencias?.length) return read
  BkNotification.Alert(t('codeScanner.info.serialNumberNotInStock'), t('common.error'))
}

async function readPaleOfCaja(erp: ErpCall, codigoCaja: string, tellUnknown: () => unknown) {
  const pales = await erp.read(() => callArticuloNumeroSerieXArticuloElaborado(codigoCaja), {
    preloader: false,
    tellFailure: tellUnknown,
  })
  // When several pallets come back, the first is taken.
  if (pales?.[0]) return ifInStock({ pale: pales[0], codigoCaja })
  // An empty list is an answer and is told here. A failed read gives no list and has been told
  // through `tellFailure`, so it is not told twice.
  if (pales) tellUnknown()
}

/** For a transfer the code may be that of a box, and may have a prefix. */
export async function readPaleByBarcode(erp: ErpCall, read: string, use: PaleUse) {
  // Keeps the end of the code: of 23 characters the first 3 are dropped, while a code of 13 stays
  // whole.
  const codigo = use === 'transfer' ? read.slice(-LONGEST_BARCODE) : read
  const found = await erp.read(
    async () => {
      // The reply is kept beside the pallet, so that a refusal can still be told after the search
      // for a box.
      const reply = await callObtenePalePorCodigoDeBarras(codigo, true, false, true)
      return { reply, pale: reply.Valor ? cargaDe(reply) : null }
    },
    { preloader: t('codeScanner.info.validatingBarcode') },
  )
  if (!found) return
  if (found.pale) return ifInStock({ pale: found.pale })
  // To be reserved, a pallet is only scanned.
  const tell = use === 'reservation' ? alertRefusal : alertRefusedKind(t('common.serialNumber'))
  // If no box matches either, the user is told the refusal of the pallet search.
  if (use === 'transfer') return readPaleOfCaja(erp, codigo, () => tell(found.reply))
  tell(found.reply)
}

export async function readPaleBySerial(erp: ErpCall, numeroSerie: string, use: PaleUse) {
  const withCajas = use === 'transfer'
  const pale = await erp.readAction(
    () => callObtenePalePorNumeroDeSerie(numeroSerie, true, !withCajas, withCajas),
    {
      preloader: t('codeScanner.info.validatingSerialNumber'),
      backText: t('codeScanner.info.validationCanceled'),
      onRefused: alertRefusedKind(t('common.barcode')),
    },
  )
  if (pale) return ifInStock({ pale })
  // Null is an answer without a pallet and gets its message here; undefined ends without a further
  // one.
  if (pale === null) alertRefusal({ Mensaje: null })
}
