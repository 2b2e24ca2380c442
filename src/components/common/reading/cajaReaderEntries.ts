/*
 * Builds the two reading modes, for a box and for an activity, that a multi-input selector offers.
 * Both pass their camera settings through the same header helper, which adds the last box read.
 */
import type { MultiInputSelectorConf } from '@/components/common/reading/types'
import type { ReadingOutcome } from '@/components/common/reading/useLastReading'
import { t } from '@/js/i18n'

/** The camera hides the reader, so its header tells what is expected and what was read. */
const cameraHeader = (cabeceraPopup: string, lastCaja = '', isRefused = false) => ({
  cabeceraPopup,
  subTitle:
    lastCaja && t(isRefused ? 'codeScanner.lastReading.refused' : 'production.assignBoxesPallet.lastRead'),
  subTitleValue: lastCaja,
})

/**
 * Before the first reading `last` is null, so the code defaults to an empty string and the header
 * shows no subtitle. Only the state `refused` changes the label: a waiting or unanswered box is
 * still shown as last read.
 */
export const cajaEntry = (
  continuousBarCodeReading: boolean,
  last: ReadingOutcome | null,
): MultiInputSelectorConf => ({
  id: 'BOX',
  placeholder: t('production.common.boxReading'),
  iconButton: 'package_2',
  altButton: 'Icono lectura de cajas',
  showBarCodeButton: true,
  confReadBarCode: {
    continuousBarCodeReading,
    ...cameraHeader(t('production.common.boxReading'), last?.codigo, last?.state === 'refused'),
  },
})

/**
 * The header shows the box, not the activity. No refusal is passed on, so a box given here is
 * always labelled as read.
 */
export const actividadEntry = (continuousBarCodeReading: boolean, caja: string): MultiInputSelectorConf => ({
  id: 'ACTIVITY',
  placeholder: t('production.assignBoxesPallet.readActivity'),
  iconButton: 'badge',
  altButton: 'Icono registro de actividad',
  showBarCodeButton: true,
  confReadBarCode: {
    continuousBarCodeReading,
    ...cameraHeader(t('production.assignBoxesPallet.readActivity'), caja),
  },
})
