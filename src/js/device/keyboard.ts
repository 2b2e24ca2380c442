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
  /** From now on the shell neither shrinks nor scrolls the view: the listener makes room. */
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

export const keyboard = pretend ? pretended : inBrowser
