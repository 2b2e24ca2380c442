import { t } from '@/js/i18n'
import type { PropertyPath, QrSearchParams, SearchProps, SearchReply } from './searchTypes'

/**
 * A list on the device; one request, which gives everything for the empty text; or two requests.
 * `byCode` finds whole codes alone. What it does not find, and any text without either, is looked for in the list.
 */
export type KindSource<T> =
  | readonly T[]
  | ((text: string, isScanned: boolean) => Promise<SearchReply<T>>)
  | {
      list: () => Promise<SearchReply<T>>
      byText?: (text: string) => Promise<SearchReply<T>>
      byCode?: (code: string) => Promise<SearchReply<T>>
    }

/** What is searched. A field takes each of these as a prop too, which then holds. */
export interface SearchKind<T> {
  title?: string
  placeholder?: string
  /** The preloader's text, the toast when that is cancelled, and the list's text when its filter finds nothing. */
  searching?: string
  cancelled?: string
  notFound?: string
  source?: KindSource<T>
  /** The field's text: code and name, unless given. */
  shown?: readonly PropertyPath<T>[]
  /** What follows each part of a text, in place of a blank. */
  separators?: readonly string[]
  /** A row's title, of one part or several, then its subtitles: as `shown`, unless given. */
  row?: readonly (PropertyPath<T> | readonly PropertyPath<T>[])[]
  /** One for each subtitle. */
  labels?: readonly string[]
  /** The fewest characters that the button searches with. */
  minLength?: number
  /** Any other setting of `UCSearchEntityERP`. */
  options?: Partial<SearchProps<NoInfer<T>>>
}

export interface SearchFieldProps<T> extends SearchKind<T> {
  kind?: SearchKind<T>
  required?: boolean
  disabled?: boolean
  /** Disabled, but in full colour. */
  readonly?: boolean
  /** Shows the scanner's button. An object says what differs from the usual scanner. */
  scan?: boolean | QrSearchParams
}

/** The filter as most of the ERP's procedures want it. */
export const filtroOf = (text: string, isScanned = false) => (isScanned ? 'barcode:' : 'q:') + text

const CODE_AND_NAME = ['Codigo', 'Nombre']

const USUAL_SCANNER = {
  showInputButton: true,
  fabButtonShow: false,
  allowManualCodeEntry: true,
  autofocusOnInput: true,
}

/** For `scan`, where nobody types: no keyboard comes up over the picture. */
export const CAMERA_ONLY = { allowManualCodeEntry: false, autofocusOnInput: false, autoOpenCamera: true }

function sourceProps<T>(source: KindSource<T>): SearchProps<T> {
  if (typeof source === 'function')
    return { endPointForList: () => source('', false), endPointForCodeSearch: source }
  if (!('list' in source)) return { defaultEtitiesList: source }
  const { list, byCode, byText = byCode } = source
  return {
    endPointForList: list,
    endPointForCodeSearch: byText && (text => byText(text)),
    findsCodesOnly: !!byCode,
  }
}

/** A plain field's props, as `UCSearchEntityERP` takes them. */
export function searchPropsOf<T>(props: SearchFieldProps<T>): SearchProps<T> {
  const given = <Key extends keyof SearchKind<T>>(key: Key) => props[key] ?? props.kind?.[key]
  const shown = given('shown') ?? (CODE_AND_NAME as PropertyPath<T>[])
  const [rowTitle, ...others] = given('row') ?? shown
  const subtitles = others.flat() as PropertyPath<T>[]
  return {
    title: given('title'),
    placeholder: given('placeholder') ?? t('searchEntity.common.searchByCodeOrName'),
    searchText: given('searching'),
    searchCancellationText: given('cancelled'),
    searchNotFoundText: given('notFound'),
    ...sourceProps<T>(given('source') ?? []),
    propertyEntityShownInput: shown,
    separationCharacter: given('separators'),
    propertyEntityShownListTitle: rowTitle,
    propertyEntityShownListSubtitle: subtitles,
    prePropertyEntityShownListSubtitle: given('labels'),
    searchIn: ['.item-title', ...subtitles.map((_, index) => `.subtitle${index}` as const)],
    minTextSearch: given('minLength'),
    required: props.required,
    disabled: props.disabled,
    noOpacityDisabled: props.readonly,
    qrSearchShow: !!props.scan,
    qrSearchParams: { ...USUAL_SCANNER, ...(typeof props.scan === 'object' && props.scan) },
    autofocusOnDeselection: true,
    autoFocusOnEmptySearchResult: true,
    ...props.kind?.options,
    ...props.options,
  }
}
