/** Scrolls a list of cards no further than its selected one needs. */
export const mostrarSeleccionada = (lista: HTMLElement | null) =>
  lista?.querySelector('[aria-current="true"]')?.scrollIntoView({ block: 'nearest', inline: 'nearest' })
