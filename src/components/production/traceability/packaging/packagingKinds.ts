/*
 * Ties each field of the packaging form to the search kind that fills it, built anew at each call
 * so that the label texts are translated then.
 */
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { SearchKind } from '@/components/common/search/searchKind'
import {
  envaseKind,
  familiaKind,
  marcaKind,
  productoKind,
  tipoPaleKind,
} from '@/components/common/search/sharedKinds'
import { t } from '@/js/i18n'
import type { PackagingSources } from './packagingSources'

export type PackagingField = keyof PackagingSources

/**
 * Spreads the kind into a copy with its own columns; the two labels go with Nombre and
 * Descripcion.
 */
const described = (kind: SearchKind<Articulo>): SearchKind<Articulo> => ({
  ...kind,
  row: ['Codigo', 'Nombre', 'Descripcion'],
  labels: [`${t('common.name')}: `, `${t('common.description')}: `],
})

/** Families and brands have the fields that an article requires. */
export const packagingKinds = (): Record<PackagingField, SearchKind<Articulo>> => ({
  Familia: familiaKind(),
  Articulo: described(productoKind()),
  Pale: described(tipoPaleKind()),
  Envase: described(envaseKind()),
  Marca: marcaKind(),
})
