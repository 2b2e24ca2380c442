import type { ConfeccionHabitualPedidos as Habitual } from '@tillora/common/sales/pedidoVenta'
import { t } from '@/js/i18n'

/** The package in the product's composition knows better than the record. */
export const withPackagesPerPallet = (habitual: Habitual): Habitual => ({
  ...habitual,
  EnvasesPorPalet:
    habitual.Producto?.Composicion?.Componentes.find(({ Componente }) => Componente.TipoArticulo === '1')
      ?.Cantidad ?? habitual.EnvasesPorPalet,
})

/** The packagings whose product has the text in its name, by whether they go to this address. */
export function groupHabituales(habituales: Habitual[], idDireccion: number | undefined, text: string) {
  const found = habituales.filter(
    ({ Producto }) => !text || Producto?.Nombre?.toUpperCase().includes(text.toUpperCase()),
  )
  return [
    {
      Estado: t('commercialization.common.thisAddress'),
      items: found.filter(({ Direccion }) => Direccion?.Id === idDireccion),
    },
    {
      Estado: t('commercialization.common.otherAddresses'),
      items: found.filter(({ Direccion }) => Direccion?.Id !== idDireccion),
    },
  ].filter(({ items }) => items.length)
}
