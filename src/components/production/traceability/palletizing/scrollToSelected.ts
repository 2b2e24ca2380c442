/** Scrolls a list of cards no further than its selected one needs. */
export const scrollToSelected = (list: HTMLElement | null) =>
  list?.querySelector('[aria-current="true"]')?.scrollIntoView({ block: 'nearest', inline: 'nearest' })
