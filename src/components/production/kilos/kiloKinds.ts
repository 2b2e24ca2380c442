/*
 * Describes two searches for a picker, one over entry batches and one over raw material articles.
 * Text typed for a batch goes to the code search first; only when that finds nothing is it looked
 * up as a label, whose batch then goes through the same code search. So both paths end in the same
 * kind of records.
 */
import { sameRecord } from '@tillora/common/entidad'
import type { PartidaEntrada } from '@tillora/common/production/materiaPrima'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { RespuestaElementoProduccion } from '@tillora/common/traceability/volcado'
import type { SearchKind } from '@/components/common/search/searchKind'
import { articuloKind } from '@/components/common/search/sharedKinds'
import { refusalOrThrow } from '@/js/common/erp/failures'
import { t } from '@/js/i18n'
import { asListOrNone } from '@/js/services/asListOrNone'
import {
  callArticlesRawMaterialList,
  callPartidaCodeSearch,
  callPartidasInList,
} from '@/js/services/production/rawMaterial'
import { callObteneElementoDeProduccionPorCodigoDeBarras } from '@/js/services/traceability/volcado/lectura'
import { numberOf } from './kiloRecords'

const searchPartidas = (text: string) => asListOrNone(callPartidaCodeSearch(text))

/** A batch's label holds a code of its own, which only dumping knows. */
async function findByLabel(codigo: string) {
  // Whatever `refusalOrThrow` returns is read like a reply, so one without a true `Valor` ends as
  // no hit.
  const { Valor, TipoBusquedaEntidad, Partida } = await callObteneElementoDeProduccionPorCodigoDeBarras(
    codigo,
  ).catch(refusalOrThrow<RespuestaElementoProduccion>)
  if (!Valor || TipoBusquedaEntidad !== 1 || !Partida?.Id) return []
  // The number alone may also find batches of other series, so only the entries of the labelled
  // batch are kept.
  const found = await searchPartidas(`${Partida.Numero}`)
  return found.filter(entrada => sameRecord(entrada.Partida, Partida))
}

/** The ERP also finds a whole number within longer ones: 4210 in 14210. */
async function findPartidas(text: string) {
  const found = await searchPartidas(text)
  if (!found.length) return findByLabel(text)
  const isWhole = ({ Partida }: PartidaEntrada) =>
    [numberOf(Partida), `${Partida.Numero}`].includes(text.toUpperCase())
  // With 4210 and 14210 found, typing 4210 leaves the first; typing 421 matches neither whole, so
  // both stay.
  return found.some(isWhole) ? found.filter(isWhole) : found
}

export const partidaEntradaKind = (): SearchKind<PartidaEntrada> => ({
  title: t('common.batch'),
  placeholder: t('searchEntity.batch.placeholder.codeBatch'),
  searching: t('searchEntity.batch.searchText'),
  cancelled: t('searchEntity.batch.searchCancellationText'),
  notFound: t('searchEntity.batch.searchNotFoundText'),
  source: { list: callPartidasInList, byText: findPartidas },
  shown: ['Partida.Serie', 'Partida.Numero'],
  separators: ['/'],
  row: [['Partida.Serie', 'Partida.Numero'], 'Partida.Articulo.Nombre'],
  options: { numberPath: 'Partida.Numero' },
})

export const materiaPrimaKind = (): SearchKind<Articulo> => ({
  ...articuloKind(),
  placeholder: t('searchEntity.article.placeholder.codeArticle'),
  // Must follow the spread, or the general article source would win.
  source: text => callArticlesRawMaterialList(text),
})
