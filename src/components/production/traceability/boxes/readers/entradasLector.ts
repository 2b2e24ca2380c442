/*
 * Builds the settings of two reader inputs, one for boxes and one for activity labels. They are
 * functions, so the placeholder is translated at each call; only the box input takes the
 * continuous reading flag.
 */
import type { MultiInputSelectorConf } from '@/components/common/reading/types'
import { t } from '@/js/i18n'

export const entradaCaja = (continuousBarCodeReading: boolean): MultiInputSelectorConf => ({
  id: 'BOX',
  placeholder: t('production.common.boxReading'),
  iconButton: 'package_2',
  altButton: 'Icono lectura de cajas',
  showBarCodeButton: true,
  confReadBarCode: { continuousBarCodeReading },
})

export const entradaActividad = (): MultiInputSelectorConf => ({
  id: 'ACTIVITY',
  placeholder: t('production.assignBoxesPallet.readActivity'),
  iconButton: 'badge',
  altButton: 'Icono registro de actividad',
  showBarCodeButton: true,
})
