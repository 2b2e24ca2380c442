import { groupBy } from '@tillora/common/objects'
import type { LineaExpedicion } from '@tillora/common/sales/expedicion'

/** By the customer's name and then by the address's text, each in the order of its first line. */
export const lineGroupsOf = (lineas: LineaExpedicion[]) =>
  [...groupBy(lineas, ({ Cliente }) => Cliente?.Nombre)].map(([name, own]) => ({
    name,
    direcciones: [...groupBy(own, ({ Direccion }) => Direccion?.Direccion)].map(([name, items]) => ({
      name,
      items,
    })),
  }))
