/*
 * Keeps the last pallet that was read by barcode or serial number, and prints its label. Both
 * readings go through leer, which replaces the pallet only when the reply has contents. UpdateData
 * repeats the reading with the held pallet's own barcode, or with its serial number when it has no
 * barcode.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import { shallowRef } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/BKNotificationSupport'
import { t } from '@/js/i18n'
import {
  callObtenePalePorCodigoDeBarras,
  callObtenePalePorNumeroDeSerie,
} from '@/js/services/traceability/paletizado/pales'
import { callPrintPalletLabel } from '@/js/services/traceability/pesaje'
import { comoPaleAPesar, type PaleAPesar } from './paleAPesar'

/** The pallet on the scales. A read that fails leaves the one before. */
export function usePesaje() {
  const { readAction, writeAction } = useErpCall()
  const paleAPesar = shallowRef<PaleAPesar>()
  // A count and not a flag, because a second reading may begin before the first is answered.
  let lecturasAbiertas = 0

  async function leer(
    call: () => Promise<Respuesta<UnidadContenedora>>,
    preloader: string,
    sinExistencias: string,
  ) {
    const backText = t('codeScanner.info.validationCanceled')
    lecturasAbiertas++
    const pale = await readAction(call, { preloader, backText, latest: 'pale' })
    lecturasAbiertas--
    // Undefined is no answer, so nothing is said here and the pallet stays. Null, or a pallet
    // without contents, goes on to the alert and leaves the held pallet as well.
    if (pale === undefined) return
    if (pale?.Existencias?.length) paleAPesar.value = comoPaleAPesar(pale)
    else BkNotification.Alert(sinExistencias, t('common.error'))
  }

  async function BarCodeReadingEvent(codigo: string) {
    if (!codigo) return
    await leer(
      () => callObtenePalePorCodigoDeBarras(codigo, true, true, true),
      t('codeScanner.info.validatingBarcode'),
      'El número de serie indicado no está en existencias.',
    )
  }

  async function EventNumeroSerieReading(numeroSerie: string) {
    if (!numeroSerie) return
    await leer(
      () => callObtenePalePorNumeroDeSerie(numeroSerie, true, false, false),
      t('codeScanner.info.validatingSerialNumber'),
      t('production.weighingSystem.readSerialNumber.notInStock'),
    )
  }

  /** Reads the weighed pallet again, unless that would drop the reading of the next one. */
  async function UpdateData() {
    if (lecturasAbiertas) return
    const { CodigoBarrasPale, NumeroSerie = '' } = paleAPesar.value ?? {}
    await (CodigoBarrasPale ? BarCodeReadingEvent(CodigoBarrasPale) : EventNumeroSerieReading(NumeroSerie))
  }

  async function PrintPalletLabel() {
    // Taken once, so that the label is that of the pallet held at the tap, even if another reading
    // replaces it meanwhile.
    const pale = paleAPesar.value
    const preloader = t('production.weighingSystem.printLabel.preloaderText')
    if (pale) await writeAction(() => callPrintPalletLabel(pale.Id), { preloader })
  }

  return { paleAPesar, BarCodeReadingEvent, EventNumeroSerieReading, UpdateData, PrintPalletLabel }
}
