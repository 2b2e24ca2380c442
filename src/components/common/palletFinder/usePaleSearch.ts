/*
 * Finds a pallet by barcode or serial number and tells the user when there is none to use.
 * `findPale` takes the call and the texts of its mode from `SEARCHES`, reads, and then judges the
 * stock, so that only a pallet with entries in `Existencias` is handed on. The two flags are set
 * once for each use of `usePaleSearch` and go along with every call.
 */
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import { alertRefusedKind } from '@/components/common/reading/refuseReading'
import { connectionText, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callObtenePalePorCodigoDeBarras,
  callObtenePalePorNumeroDeSerie,
} from '@/js/services/traceability/paletizado/pales'

/**
 * The values are also the keys of `SEARCHES`, so the two have to change together.
 */
export const modosLectura = { CODIGO: 'Codigo', NUMEROSERIE: 'ns' } as const
export type ReadingMode = (typeof modosLectura)[keyof typeof modosLectura]

/** Offline, only what was entered. */
export type PaleEstablecido = UnidadContenedora | { CodigoBarrasPale: string } | { NumeroSerie: string }

declare module '@/js/event-bus' {
  interface EventBusEvents {
    PCBuscadorPaleConfeccionado_paleEstablecido: PaleEstablecido
  }
}

/** The label of a logistic unit (SSCC), which no serial number looks like. */
export const isUnitLabel = (codigo: string) => /^00\d{18}$/.test(codigo)

const alertError = (text: string) => BkNotification.Alert(text, t('common.error'))

/** Finds one pallet that is in stock, or tells why not. */
export function usePaleSearch(withExistencias: boolean, conPedido: boolean) {
  const { readAction } = useErpCall()

  // `otherKind` is the opposite of the mode: the alert for a refused barcode is given the name of
  // the serial number, and the reverse.
  const SEARCHES = {
    Codigo: {
      read: (codigo: string) => callObtenePalePorCodigoDeBarras(codigo, withExistencias, conPedido, false),
      validating: 'production.palletMaking.code.validation.preloader.title',
      otherKind: 'common.serialNumber',
      notInStock: 'production.palletMaking.code.validation.alert.notFound.text',
      failure: 'production.palletMaking.code.validation.alert.error.text',
    },
    ns: {
      read: (codigo: string) => callObtenePalePorNumeroDeSerie(codigo, withExistencias, conPedido),
      validating: 'codeScanner.info.validatingSerialNumber',
      otherKind: 'common.barcode',
      notInStock: 'production.palletMaking.serialNumber.validation.alert.notFound.text',
      failure: 'production.palletMaking.serialNumber.validation.alert.error.text',
    },
  }

  async function findPale(modo: ReadingMode, codigo: string, latestOnly = false) {
    const { read, validating, otherKind, notInStock, failure } = SEARCHES[modo]
    // The entered code fills `serialNumber` in both modes, barcodes included. `trim` removes the
    // space that is left when there is no reason.
    const tellFailure = (reason = '') =>
      alertError(`${t(failure, { serialNumber: codigo })} ${reason}`.trim())
    const pale = await readAction(() => read(codigo), {
      preloader: t(validating),
      tellFailure: error => tellFailure(connectionText(error)),
      onRefused: alertRefusedKind(t(otherKind)),
      latest: latestOnly ? 'pale' : undefined,
    })
    // Undefined means there is no reply to judge, so nothing more is said here. A null is a reply
    // and goes on to the next check.
    if (pale === undefined) return
    // A null or a record without a list of stock counts as a failure; an empty list means that the
    // pallet exists but has no stock.
    if (!Array.isArray(pale?.Existencias)) return tellFailure()
    // Names the pallet's own serial number, even if it was searched by barcode.
    if (!pale.Existencias.length) return alertError(t(notInStock, { serialNumber: pale.NumeroSerie }))
    return pale
  }

  return { findPale }
}
