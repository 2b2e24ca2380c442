/*
 * Turns what the pages know into the arguments that the ERP lookups take, and describes the search
 * fields for accounts, articles, warehouses and carriers. `askedBy` gives its values in the order
 * in which the record lookups take them, so callers spread it. The enterprise group and the user
 * come from the session's stores and are read when a search runs, not when its kind is created.
 */
import type { Almacen } from '@tillora/common/entorno'
import type { Transportista } from '@tillora/common/sales/expedicion'
import type { CuentaInventarioRetornable } from '@tillora/common/sales/retornables'
import type { Articulo } from '@tillora/common/traceability/articulo'
import { filtroOf, type SearchKind } from '@/components/common/search/searchKind'
import { transportistaKind } from '@/components/common/search/sharedKinds'
import { t } from '@/js/i18n'
import { callFetchWarehousesForEnterpriseGroupsAndLocations } from '@/js/services/masterData/lookups'
import { callArticulosRetornables, callCuentasRetornables } from '@/js/services/returnables/lookups'
import { callFetchAccessibleWarehouses } from '@/js/services/shell/workEnvironment'
import { entorno, idGrupo } from '@/js/stores/entorno'
import { formatDate } from '@/js/utils/date'
import type { Recharge } from './retornable'

/** How the ERP is asked for the records of a day. */
export const askedBy = ({ date, accountCode, accountType }: Recharge) =>
  [
    formatDate(date, 'DD/MM/YYYY'),
    accountCode?.CodigoCuenta ?? '',
    accountType,
    entorno()?.Centro.Id ?? 0,
  ] as const

/**
 * "43" is sent as "count:43", while empty text goes out without the prefix.
 */
export const getAccounts = (text: string, tipoCuenta: number) =>
  callCuentasRetornables(text && `count:${text}`, tipoCuenta, idGrupo())

/**
 * Gives undefined when the session has no warehouse or the lookup finds none, so callers need a
 * fallback.
 */
export async function getDefaultWarehouse() {
  const id = entorno()?.Almacen?.Id
  if (!id) return
  return (
    await callFetchWarehousesForEnterpriseGroupsAndLocations({
      filter: `id:${id}`,
      enterpriseGroupIds: [idGrupo()],
    })
  )[0]
}

/**
 * The account type is fixed when the kind is created, so a field whose type changes needs a new
 * kind.
 */
export const cuentaKind = (tipoCuenta: number): SearchKind<CuentaInventarioRetornable> => ({
  title: t('returnables.account.title'),
  placeholder: t('returnables.account.title'),
  searching: t('returnables.account.searching'),
  cancelled: t('returnables.account.cancelled'),
  notFound: t('returnables.account.notFound'),
  source: text => getAccounts(text, tipoCuenta),
  shown: ['CodigoCuenta', 'NombreCuenta'],
  separators: ['-'],
  row: [['CodigoCuenta', 'NombreCuenta']],
})

export const articuloRetornableKind = (): SearchKind<Articulo> => ({
  title: t('common.article'),
  placeholder: t('returnables.article.placeholder'),
  searching: t('returnables.article.searching'),
  cancelled: t('returnables.article.cancelled'),
  notFound: t('returnables.article.notFound'),
  // Empty text skips `filtroOf` and is sent as it is.
  source: text => callArticulosRetornables(text && filtroOf(text), idGrupo()),
  shown: ['Nombre', 'Codigo'],
})

export const almacenAccesibleKind = (): SearchKind<Almacen> => ({
  title: t('returnables.warehouse.title'),
  placeholder: t('returnables.warehouse.placeholder'),
  searching: t('returnables.warehouse.searching'),
  cancelled: t('returnables.warehouse.cancelled'),
  notFound: t('returnables.warehouse.notFound'),
  // Asks by user as well as by group; without a session environment the user's Id goes out as 0.
  source: text =>
    callFetchAccessibleWarehouses({
      enterpriseGroupId: idGrupo(),
      userId: entorno()?.Usuario.Id ?? 0,
      filter: text && filtroOf(text),
    }),
  row: ['Nombre', 'Codigo'],
})

/**
 * Searches exactly as the shared carrier kind does, and differs in its texts and in the fields it
 * shows. `Codigo` is optional here, added to the type so that `shown` can name it.
 */
export const acreedorKind = (): SearchKind<Transportista & { Codigo?: string }> => ({
  title: t('returnables.carrier.title'),
  placeholder: t('returnables.carrier.title'),
  searching: t('returnables.carrier.searching'),
  cancelled: t('returnables.carrier.cancelled'),
  notFound: t('returnables.carrier.notFound'),
  source: transportistaKind().source,
  shown: ['Sujeto.NombreSujeto', 'Codigo'],
})
