import { f7ready } from 'framework7-vue'

interface Overlay {
  el: HTMLElement
  close: (animate?: boolean) => unknown
}

/** An open overlay would outlive its page, and the user could tap nothing any more. */
export const closeOverlaysWithTheirPage = () =>
  f7ready(f7 => {
    for (const kind of ['popup', 'sheet', 'popover', 'actions', 'panel'] as const)
      f7.on(`${kind}BeforeDestroy`, (overlay: Overlay) => {
        overlay.close(false)
        overlay.el.remove()
      })
    for (const kind of ['smartSelect', 'photoBrowser'] as const)
      f7.on(`${kind}BeforeDestroy`, (control: Overlay) => control.close())
  })
