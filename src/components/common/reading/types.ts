import type { InfoSheetState } from '@tillora/common/infoSheetState'

/** What the result sheet tells. */
export interface Verdict {
  title?: string
  subtitle1?: string | number | null
  subtitle?: string | number | null
  stateText?: string
  issueReason?: string | null
  imageSrc?: string | null
  /** Shows the state's label. */
  showIncidenceImage?: boolean
  state?: InfoSheetState
}

/** How `UCCodeScanner` behaves; widgets that embed it hand these on. */
export interface CodeScannerOptions {
  cabeceraPopup?: string
  subTitle?: string
  subTitleValue?: string | number | null
  fabButtonShow?: boolean
  fabButtonText?: string
  fabButtonBackgroundColor?: string
  fabButtonMinWidth?: string
  allowManualCodeEntry?: boolean
  autoOpenCamera?: boolean
  autofocusOnInput?: boolean
  continuousBarCodeReading?: boolean
}

/** One kind of code that a reading field can take. */
export interface ReadingKind<Kind> {
  id: Kind
  label: string
}

/** One reading mode of `UCMultiInputSelector`. */
export interface MultiInputSelectorConf {
  id: string
  placeholder: string
  /** The name of an icon. */
  iconButton: string
  altButton?: string
  showBarCodeButton?: boolean
  confReadBarCode?: CodeScannerOptions
}

/** The scanner settings of one reading context, which may have only some of them. */
export interface CodeScannerConfig {
  LecturaContinuaCodigosBarras?: boolean
  LecturaContinuaCodigosBarrasManual?: boolean
  UtilizarFlash?: boolean
  OrientacionCamaraLecturaCodigos?: 'portrait' | 'landscape'
  LecturaEnTraspaso?: boolean
}
