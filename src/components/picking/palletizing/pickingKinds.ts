/*
 * Builds the search fields for preparing a new pallet and for choosing a packaging. Most start
 * from a shared kind and replace its texts, its source or the fields it shows, so in each object
 * the spread comes first and what follows it wins. They are functions and not constants, so the
 * texts are translated at each call.
 */
import { TipoArticulo } from '@tillora/common/enums'
import type { FamiliaArticulo, Marca } from '@tillora/common/traceability/articulo'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import type { InfoArticulo } from '@tillora/common/traceability/pedido'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import type { SearchKind } from '@/components/common/search/searchKind'
import {
  envaseKind,
  lineaKind,
  marcaKind,
  productoKind,
  tipoPaleKind,
  ubicacionKind,
} from '@/components/common/search/sharedKinds'
import { t } from '@/js/i18n'
import {
  callObtenerArticulos,
  callObtenerArticulosDeTipoEnvase,
  callObtenerArticulosDeTipoEnvasePorCodigo,
  callObtenerArticulosDeTipoProductoPorCodigo,
  callObtenerArticulosMateriaPrimaDeUnaFamilia,
  callObtenerFamiliaDeArticulosPorCodigo,
  callObtenerFamiliasDeArticulos,
  callObtenerMarcaPorCodigo,
  callObtenerMarcas,
} from '@/js/services/traceability/articulos'
import {
  callObtenerLineaDeProduccionPorCodigo,
  callObtenerLineasDeProduccion,
} from '@/js/services/traceability/lineas'
import { callObtenerUbicaciones } from '@/js/services/traceability/ubicaciones'

/**
 * `as const` keeps the literal field names, where a plain array would widen to `string[]`.
 */
const NAME = ['Nombre'] as const
const NAME_AND_CODE = ['Nombre', 'Codigo'] as const

/**
 * Searches articles of the pallet type by code; without an argument the code is empty.
 */
const tiposPale = (codigoArticulo = '') =>
  callObtenerArticulos({ tipoArticulo: TipoArticulo.Palet, codigoArticulo })

/**
 * Here the source is the function itself, so what is searched for arrives as the article code.
 */
const tipoPale = (): SearchKind<InfoArticulo> => ({
  ...tipoPaleKind(),
  placeholder: t('searchEntity.pallet.placeholder.selectAPallet'),
  source: tiposPale,
  shown: NAME_AND_CODE,
})

/**
 * Replaces only the texts and keeps the source of the shared location kind.
 */
const destino = (): SearchKind<Ubicacion> => ({
  ...ubicacionKind(),
  title: t('searchEntity.location.title.targetLocation'),
  placeholder: t('searchEntity.location.placeholder.selectATargetLocation'),
})

/**
 * Both fields offer a list only, with no search by code. The list of pallet types is wrapped in a
 * function without parameters, so that no argument of the caller can end up as an article code.
 * `satisfies` checks each kind against its type but keeps the narrower type of the object.
 */
export const nuevoPaleKinds = () => ({
  TipoPale: {
    ...tipoPale(),
    source: { list: () => tiposPale() },
    shown: NAME,
  } satisfies SearchKind<InfoArticulo>,
  Ubicacion: {
    ...destino(),
    title: t('searchEntity.location.title.producedPallesLocation'),
    source: { list: callObtenerUbicaciones },
    shown: NAME,
  } satisfies SearchKind<Ubicacion>,
})

/** Without a family the ERP lists all products. */
export const confeccionKinds = (idFamilia?: number) => ({
  Familia: {
    title: t('searchEntity.productFamily.title.productFamily'),
    placeholder: t('searchEntity.productFamily.placeholder.selectAProductFamily'),
    searching: t('searchEntity.productFamily.searchText'),
    cancelled: t('searchEntity.productFamily.searchCancellationText'),
    notFound: t('searchEntity.productFamily.searchNotFoundText'),
    source: { list: () => callObtenerFamiliasDeArticulos(), byCode: callObtenerFamiliaDeArticulosPorCodigo },
    shown: NAME_AND_CODE,
  } satisfies SearchKind<FamiliaArticulo>,
  Producto: {
    ...productoKind(),
    source: {
      // The family id is fixed when the kinds are built, so another family needs a new call of
      // `confeccionKinds`. It narrows the list alone: a search by code does not pass it on.
      list: () => callObtenerArticulosMateriaPrimaDeUnaFamilia(idFamilia),
      byCode: callObtenerArticulosDeTipoProductoPorCodigo,
    },
    shown: NAME_AND_CODE,
  } satisfies SearchKind<InfoArticulo>,
  Envase: {
    ...envaseKind(),
    source: { list: callObtenerArticulosDeTipoEnvase, byCode: callObtenerArticulosDeTipoEnvasePorCodigo },
    row: NAME_AND_CODE,
  } satisfies SearchKind<InfoArticulo>,
  Pale: tipoPale(),
  Marca: {
    ...marcaKind(),
    source: { list: () => callObtenerMarcas(), byCode: callObtenerMarcaPorCodigo },
    shown: NAME,
  } satisfies SearchKind<Marca>,
  LineaProduccion: {
    ...lineaKind(),
    placeholder: t('searchEntity.line.placeholder.selectProductionLine'),
    source: { list: callObtenerLineasDeProduccion, byCode: callObtenerLineaDeProduccionPorCodigo },
    shown: NAME_AND_CODE,
  } satisfies SearchKind<LineaProduccion>,
  UbicacionDestino: { ...destino(), row: NAME_AND_CODE } satisfies SearchKind<Ubicacion>,
})
