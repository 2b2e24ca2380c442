import type { ValueOf } from '@tillora/common/enums'
import { openToast } from './toasts'

export const toastVPos = Object.freeze({ TOP: 'top', CENTER: 'center', BOTTOM: 'bottom' })
export const toastHPos = Object.freeze({ LEFT: 'left', CENTER: 'center', RIGHT: 'right' })
export const toastType = Object.freeze({
  PRIMARY: 'primary',
  SECONDARY: 'secondary',
  SUCCESS: 'success',
  DANGER: 'danger',
  WARNING: 'warning',
  INFO: 'info',
  LIGHT: 'light',
  DARK: 'dark',
})

export const typeIcons: Partial<Record<ValueOf<typeof toastType>, string>> = Object.freeze({
  success: 'check_circle-fill',
  danger: 'warning-fill',
  warning: 'warning-fill',
  info: 'info-fill',
})

export const UPDATE_MS = 5000

export interface ShowToastParameters {
  /** The name of one of the app's icons. */
  icon?: string
  title?: string
  text?: string
  position?: ValueOf<typeof toastVPos>
  horizontalPosition?: ValueOf<typeof toastHPos>
  type?: ValueOf<typeof toastType>
  /** The type's own icon, unless `icon` is given. */
  typeIcon?: boolean
  closeButton?: boolean
  /** Shows its age. */
  elapsedTime?: boolean
  /** A fixed text in the place of the age. */
  aside?: string
  /** 0: it stays until it is closed. */
  closeTimeout?: number
  cssClass?: string
  /** A tap on it does this and closes it. */
  onTap?: () => unknown
}

export type RichToast = ShowToastParameters & { classes: string[]; createdAt: number }

export function timeAgo(ms: number) {
  if (ms < UPDATE_MS) return 'ahora'
  if (ms < 60_000) return `hace ${Math.floor(ms / 1000)} seg.`
  if (ms < 3_600_000) return `hace ${Math.floor(ms / 60_000)} min.`
  return `hace ${Math.floor(ms / 3_600_000)} h.`
}

/** A toast with a colour, and with icon, title, age and close button as asked. */
export function showToast(parameters: ShowToastParameters) {
  const {
    position = 'bottom',
    horizontalPosition = 'left',
    type = 'primary',
    closeTimeout = 2000,
  } = parameters
  const { title, text, icon, typeIcon, cssClass = '' } = parameters
  const horizontal = position === 'center' ? '' : `toast-horizontal-${horizontalPosition}`

  openToast([title, text].join('\n'), closeTimeout, {
    rich: {
      ...parameters,
      icon: icon ?? (typeIcon ? typeIcons[type] : undefined),
      classes: ['toast', `toast-${position}`, horizontal, 'alert-qv', `alert-qv-${type}`, cssClass].filter(
        Boolean,
      ),
      createdAt: Date.now(),
    },
  })
}
