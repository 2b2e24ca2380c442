/*
 * Holds the pallet being weighed, reads it again when asked and prints its label. A lookup joins a
 * call with its preloader text; read runs it and replaces the pallet only on a reply with
 * contents, both for new readings and for UpdateData. UpdateData also serves useErpCall as its
 * reload, and marks the pallet as outdated until a reading with contents clears the mark.
 */
import { ref, shallowRef } from 'vue'
import { alertRefusedKind } from '@/components/common/reading/refuseReading'
import { useErpCall } from '@/composables/useErpCall'
import { EliminarFocoElementoActivo } from '@/js/common/BKCommonSupport'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { shieldTaps } from '@/js/common/feedback/dialogs'
import { t } from '@/js/i18n'
import {
  callObtenePalePorCodigoDeBarras,
  callObtenePalePorNumeroDeSerie,
} from '@/js/services/traceability/paletizado/pales'
import { callPrintPalletLabel } from '@/js/services/traceability/pesaje'
import { joinNames } from '@/js/utils/joinNames'
import { toPaleAPesar, type PaleAPesar } from './paleAPesar'

const byBarcode = (codigo: string) => ({
  call: () => callObtenePalePorCodigoDeBarras(codigo, true, true, true),
  preloader: t('codeScanner.info.validatingBarcode'),
})

const byNumeroSerie = (numeroSerie: string) => ({
  call: () => callObtenePalePorNumeroDeSerie(numeroSerie, true, false, false),
  preloader: t('codeScanner.info.validatingSerialNumber'),
})

type Lookup = ReturnType<typeof byBarcode>

/** The pallet on the scales. A read that fails leaves the one before. */
export function useWeighing() {
  const paleAPesar = shallowRef<PaleAPesar>()
  /** Until it has been read again, as after a new weight. */
  const isOutdated = ref(false)
  // The subject is a function, so it follows the pallet held when it is asked for: "pale:12" for
  // Id 12, undefined with none.
  const { readAction, print, operation } = useErpCall({
    subject: () => paleAPesar.value && `pale:${paleAPesar.value.Id}`,
    reload: (): unknown => UpdateData(),
  })

  async function read({ call, preloader }: Lookup, options: Parameters<typeof readAction>[1]) {
    // The options are spread last, so the false that UpdateData passes replaces the lookup's
    // preloader text.
    const pale = await readAction(call, {
      preloader,
      backText: t('codeScanner.info.validationCanceled'),
      ...options,
    })
    if (pale === undefined) return
    if (pale?.Existencias?.length) {
      isOutdated.value = false
      return (paleAPesar.value = toPaleAPesar(pale))
    }
    // The earlier pallet stays. If this was a repeated reading, isOutdated stays true too, since
    // nothing newer was put in its place.
    BkNotification.Alert(t('production.weighingSystem.readSerialNumber.notInStock'), t('common.error'))
  }

  // The other kind is what the code may have been instead: a barcode reading passes the serial
  // number's name, and the reverse.
  async function readNew(lookup: Lookup, otherKind: string) {
    const pale = await read(lookup, { latest: 'pale', onRefused: alertRefusedKind(otherKind) })
    if (pale) EliminarFocoElementoActivo() // The on-screen keyboard would cover its weight.
    return pale
  }

  /** Reads the weighed pallet again, without getting in the way of the next one's reading. */
  async function UpdateData() {
    if (!paleAPesar.value) return
    const { Id, CodigoBarrasPale, NumeroSerie } = paleAPesar.value
    isOutdated.value = true
    await read(CodigoBarrasPale ? byBarcode(CodigoBarrasPale) : byNumeroSerie(NumeroSerie), {
      preloader: false,
      // Compared with the Id taken before the call: if pallet 8 has replaced pallet 7 meanwhile,
      // the answer about 7 is no longer wanted.
      stillWanted: () => paleAPesar.value?.Id === Id,
    })
  }

  async function PrintPalletLabel() {
    // Held in a constant so that the call and both texts speak of the same pallet.
    const pale = paleAPesar.value
    if (!pale) return
    shieldTaps()
    await print(() => callPrintPalletLabel(pale.Id), {
      what: t('production.weighingSystem.printLabel.of', { pallet: pale.NumeroSerie }),
      preloader: joinNames(t('production.weighingSystem.printLabel.preloaderText'), pale.NumeroSerie),
    })
  }

  return {
    paleAPesar,
    isOutdated,
    operation,
    BarCodeReadingEvent: (codigo: string) => codigo && readNew(byBarcode(codigo), t('common.serialNumber')),
    EventNumeroSerieReading: (numeroSerie: string) =>
      numeroSerie && readNew(byNumeroSerie(numeroSerie), t('common.barcode')),
    UpdateData,
    PrintPalletLabel,
  }
}
