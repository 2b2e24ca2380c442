/*
 * Gives each packaging field the kind of search that it uses, with the columns and labels of its
 * rows. The kinds are built on each call, so their texts are looked up then and not when the
 * module loads.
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
import { t, withColon } from '@/js/i18n'
import type { EnvasadoSources } from './envasadoSources'

/**
 * Taken from the sources: a field added there needs a kind here before this compiles.
 */
export type EnvasadoField = keyof EnvasadoSources

/**
 * `kind` is spread first, so that the row and labels given here replace its own.
 */
const described = (kind: SearchKind<Articulo>): SearchKind<Articulo> => ({
  ...kind,
  row: ['Codigo', 'Nombre', 'Descripcion'],
  labels: [`${withColon(t('common.name'))} `, `${withColon(t('common.description'))} `],
})

/** Families and brands have the fields that an article requires. */
export const envasadoKinds = (): Record<EnvasadoField, SearchKind<Articulo>> => ({
  Familia: familiaKind(),
  Articulo: described(productoKind()),
  Pale: described(tipoPaleKind()),
  Envase: described(envaseKind()),
  Marca: marcaKind(),
})
