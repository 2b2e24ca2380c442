/** On a device this closes the on-screen keyboard. */
export function EliminarFocoElementoActivo() {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
}

/** The ids as the ERP takes them. That of a single record stays a number. */
export function ObtenerCadenaIds(records: readonly { Id: number }[]) {
  const ids = records.map(({ Id }) => Id)
  return ids.length === 1 ? ids[0]! : ids.join(',')
}
