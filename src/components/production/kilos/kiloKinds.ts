import type { PartidaEntrada } from '@tillora/common/production/materiaPrima'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { SearchKind } from '@/components/common/search/searchKind'
import { articuloKind } from '@/components/common/search/sharedKinds'
import { t } from '@/js/i18n'
import {
  callArticlesRawMaterialList,
  callPartidaCodeSearch,
  callPartidasInList,
} from '@/js/services/production/rawMaterial'

export const partidaEntradaKind = (): SearchKind<PartidaEntrada> => ({
  title: t('common.batch'),
  placeholder: t('searchEntity.batch.placeholder.codeBatch'),
  searching: t('searchEntity.batch.searchText'),
  cancelled: t('searchEntity.batch.searchCancellationText'),
  notFound: t('searchEntity.batch.searchNotFoundText'),
  source: { list: callPartidasInList, byText: callPartidaCodeSearch },
  shown: ['Partida.Serie', 'Partida.Numero'],
  separators: ['/'],
  row: [['Partida.Serie', 'Partida.Numero'], 'Partida.Articulo.Nombre'],
})

export const materiaPrimaKind = (): SearchKind<Articulo> => ({
  ...articuloKind(),
  placeholder: t('searchEntity.article.placeholder.codeArticle'),
  source: text => callArticlesRawMaterialList(text),
})
