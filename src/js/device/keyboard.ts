import { onDevice } from './onDevice'
import { note, onPretendEvent, pretend } from './pretend'

export interface KeyboardListener {
  /** About to show, and again when it has shown. */
  onShow(): void
  /** About to change; 0 when it goes. */
  onHeight(pixels: number): void
  onHidden(): void
}

/** The keyboard on the screen. */
export interface Keyboard {
  /** Where the shell does not shrink the view itself, the listener is given the height to make room for. */
  takeOver(listener: KeyboardListener): void
  showAccessoryBar(show: boolean): void
}

/** A browser makes room for its keyboard by itself. */
const inBrowser: Keyboard = { takeOver() {}, showAccessoryBar() {} }

const pretended: Keyboard = {
  takeOver: ({ onShow, onHeight, onHidden }) =>
    void onPretendEvent('pretend-keyboard', (pixels: number) => {
      onHeight(pixels)
      if (pixels) onShow()
      else onHidden()
    }),
  showAccessoryBar: show => note('keyboard', show ? 'bar shown' : 'bar hidden'),
}

export const keyboard = pretend ? pretended : (onDevice('keyboard') ?? inBrowser)
