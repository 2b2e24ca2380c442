import type { Respuesta, SPApp } from '@tillora/common/respuesta'
import type { HTMLAttributes } from 'vue'
import type { CodeScannerOptions } from '@/components/common/reading/types'

/** A field of the record, or a dotted path that starts at one: "Sujeto.NombreSujeto". */
export type PropertyPath<T> = NoInfer<(keyof T & string) | `${keyof T & string}.${string}`>

/** Null or undefined: the source has given up, and the field says nothing. */
export type SearchReply<T> = Respuesta<T | T[]> | T[] | NoInfer<T> | null | undefined

/** Given as a whole: a missing key takes the scanner's own default. */
export interface QrSearchParams extends CodeScannerOptions {
  showInputButton?: boolean
  /** Goes before a scanned code, so that the ERP can tell it from a typed text. */
  barcodeSearchPrefix?: string
  /** A serial number can be typed into the scanner too: it is searched as a typed text. */
  takesSerialNumber?: boolean
}

/** The first of the three sources that is given is used. */
export interface SearchSource<T> {
  defaultEtitiesList?: readonly T[] | null
  procedureForSearch?: SPApp<T> | null
  endPointForList?: () => Promise<SearchReply<T>>
  /** Without it a text is looked for in the whole list. */
  endPointForCodeSearch?: (text: string, isScanned: boolean) => Promise<SearchReply<T>>
  /** What it does not find may be a name in the list. */
  findsCodesOnly?: boolean
  /** The field's text; a list on the device is searched by the first two. */
  propertyEntityShownInput?: readonly PropertyPath<T>[]
}

export interface SearchListProps<T> {
  title?: string
  /** Also names the list of a field without a title. */
  placeholder?: string
  propertyEntityShownListTitle?: PropertyPath<T> | readonly PropertyPath<T>[]
  propertyEntityShownListSubtitle?: PropertyPath<T> | readonly PropertyPath<T>[]
  /** One label for each subtitle. */
  prePropertyEntityShownListSubtitle?: readonly string[]
  /** What follows each part of a text, in place of a blank. */
  separationCharacter?: readonly string[]
  /** The parts of a row that the list's filter reads. */
  searchIn?: readonly ('.item-title' | `.subtitle${number}`)[]
  searchNotFoundText?: string
  /** Run once before the list's filter says that it finds nothing. */
  loadAgain?: () => unknown
  elementsPerPage?: number
  showTotalElements?: boolean
  showPaginationBar?: boolean
  multiSelection?: boolean
}

export interface SearchProps<T> extends SearchSource<T>, SearchListProps<T> {
  required?: boolean
  /** False leaves only the list, for the screen to open with `GetEntity`. */
  showBar?: boolean
  disabled?: boolean
  /** Disabled, but in full colour. */
  noOpacityDisabled?: boolean
  /** False makes it a plain text field. */
  showBtnSearch?: boolean
  /** What is typed counts without being chosen. Otherwise a form refuses it. */
  takesText?: boolean
  nextAndPreviousButtonsShown?: boolean
  inputmode?: HTMLAttributes['inputmode']
  minTextSearch?: number
  focusOnInput?: boolean
  autoFocusOnEmptySearchResult?: boolean
  autofocusOnDeselection?: boolean
  /** A procedure that finds nothing leaves the text. */
  keepFieldValue?: boolean
  /** Leaving the input searches its text. */
  controlBlur?: boolean
  /** The preloader's text, and the toast when it is cancelled. */
  searchText?: string
  searchCancellationText?: string
  /** Shown as chosen, now and whenever it changes. */
  defaultValue?: T | null
  emitEvetChangeDefaultValue?: boolean
  /** How many records the screen has already chosen. */
  multiSelectionSelectedNum?: number
  qrSearchShow?: boolean
  qrSearchParams?: QrSearchParams
  /** The number that the records' labels carry. One that merely contains what was read opens the list, as several do. */
  numberPath?: PropertyPath<T>
  /** A scanned code goes to the screen as `qrValue` and is not searched. */
  dontQrSelect?: boolean
  disabledQr?: boolean
  /**
   * The field gets what a hardware scanner reads elsewhere on its page, unless a reading field is in front. What is
   * chosen has to be cleared first, or is replaced. 'inPlace': the screen keeps it until the next one is found. 'next':
   * it does not come back when nothing is found, since what follows is for the next one.
   */
  takesReadings?: boolean | 'replacing' | 'inPlace' | 'next'
}

export interface SearchEvents<T> {
  /** Null when the field is cleared, and once when it is mounted. */
  selection: [entity: T | null]
  'selected-elements': [entities: T[]]
  'field-value': [text: string]
  qrValue: [code: string]
  /** False when the scanner closes without a reading. */
  'qr-open-search': [opened: boolean]
  'open-popup-search-entities': []
  'close-popup-search-entities': []
}

/** The parts of a row of the list. */
export interface SearchSlots<T> {
  title?: () => unknown
  'after-title'?: (row: { item: T }) => unknown
  subtitle?: () => unknown
  /** `item` is the value at that subtitle's path. */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- A path does not tell its type.
  [subtitle: `subtitle-${number}`]: ((row: { item: any }) => unknown) | undefined
  footer?: (row: { item: T }) => unknown
}
