/*
 * Supplies what differs between the three scan modes: where the stock of a found record comes
 * from, which lines belong to it, and how the search selector is set up. `stockSources` turns a
 * found record into a `StockSource`, which `useStockList` keeps and calls again whenever it needs
 * current figures. `confUCMultiSelector` gives the selector all three kinds at once, with readings
 * switched on for the current mode alone. The mode joins the two: it is the key of the source and
 * the `id` of the selector entry.
 */
import type { Entidad } from '@tillora/common/entidad'
import { parametrosSP } from '@tillora/common/respuesta'
import type { AcumuladoExistencias } from '@tillora/common/warehouse/acumulado'
import type { MultiSearchEntitySelectorConf } from '@/components/common/search/UCMultiSearchEntitySelector.vue'
import { t } from '@/js/i18n'
import { GetANSExistences, GetBatchExistences, GetItemsExistences } from '@/js/services/warehouse/stock'
import { useAppConfigStore } from '@/js/stores/appConfig'

/**
 * A new mode needs an entry in `stockSources`, which the Record type demands, and one in
 * `confUCMultiSelector`, which the compiler does not ask for.
 */
export type ScanMode = 'UL' | 'ARTICLE' | 'PARTIDA'

/** A logistic unit, an article or a batch: each mode reads only the fields of its own. */
export type Found = Entidad & { NumeroSerie: string; Serie: string; Numero: number }

/** Something whose stock is listed. */
export interface StockSource {
  /**
   * Called when the source is added, at each reload and again just before a move, so it closes
   * over the Id and not over rows once loaded.
   */
  load: () => Promise<AcumuladoExistencias[]>
  /**
   * Judges a line by its own fields, since the rows of all sources lie in one list. After a drop,
   * a source stays in the listing as long as it still holds a listed line.
   */
  holds: (linea: AcumuladoExistencias) => boolean
  noStockText: string
  /**
   * Doubles as the key of a source: `useStockList` replaces an earlier source that has the same
   * text, so the text has to name the record.
   */
  listedText: string
  /** With this text, stock in logistic units is left out. */
  inUnitsText?: string
}

export const stockSources: Record<ScanMode, (found: Found) => StockSource> = {
  // Goes without `inUnitsText`, because that would filter out the very lines that lie in the unit.
  UL: ({ Id, NumeroSerie: serial }) => ({
    load: () => GetANSExistences(Id),
    holds: ({ UnidadContenedora }) => UnidadContenedora?.Id === Id,
    noStockText: t('stockMovements.unit.noStock', { serial }),
    listedText: t('stockMovements.unit.listed', { serial }),
  }),
  // Having `inUnitsText`, it lists loose stock only: of 3 rows with 1 on a pallet, 2 are listed
  // and the text is shown.
  ARTICLE: ({ Id, Nombre: name }) => ({
    load: () => GetItemsExistences(Id),
    holds: ({ Articulo }) => Articulo.Id === Id,
    noStockText: t('stockMovements.article.noStock', { name }),
    listedText: t('stockMovements.article.listed', { name }),
    inUnitsText: t('stockMovements.article.inUnits'),
  }),
  PARTIDA: ({ Id, Serie: series, Numero: number }) => ({
    load: () => GetBatchExistences(Id),
    // A line without a batch gives undefined here, which equals no Id, so it is never taken for
    // one of this batch.
    holds: ({ Partida }) => Partida?.Id === Id,
    noStockText: t('stockMovements.batch.noStock', { series, number }),
    listedText: t('stockMovements.batch.listed', { series, number }),
    inUnitsText: t('stockMovements.batch.inUnits'),
  }),
}

/**
 * Shared by the three entries, so a change here reaches them all. The unit's entry spreads it into
 * an object of its own to add settings.
 */
const SCANNER = {
  showInputButton: true,
  fabButtonShow: false,
  allowManualCodeEntry: true,
  autofocusOnInput: true,
}

/** Only the kind in use takes readings: the selector shows the next one while the user is still asked about it. */
export function confUCMultiSelector(
  mode: ScanMode,
): (MultiSearchEntitySelectorConf<Found> & { id: ScanMode })[] {
  // Asked for inside the function because a Pinia store needs its active instance, which may not
  // exist yet on import. Without an environment the article search falls back to company 0.
  const entorno = useAppConfigStore().userEnviroment?.EntornoDeTrabajo
  return [
    {
      id: 'UL',
      altButton: t('common.logisticsUnit'),
      placeholder: t('common.logisticsUnit'),
      searchText: t('searchEntity.logisticUnit.searchText'),
      searchCancellationText: t('searchEntity.logisticUnit.searchCancellationText'),
      searchNotFoundText: t('searchEntity.logisticUnit.searchNotFoundText'),
      minTextSearch: 3,
      procedureForSearch: {
        NombreSP: 'APPTRAZABILIDAD_ArticulosNumerosSerie',
        Parametros: parametrosSP({
          filtro: 'numeroserie:',
          idGrupoEmpresarial: entorno?.GrupoEmpresarial?.Id,
        }),
        EntidadMapear: 'Almacen.UnidadContenedoraJSON',
      },
      propertyEntityShownInput: ['NumeroSerie'],
      propertyEntityShownListTitle: 'NumeroSerie',
      qrSearchParams: { ...SCANNER, barcodeSearchPrefix: 'barcode:', takesSerialNumber: true },
      takesReadings: mode === 'UL' && 'replacing',
    },
    {
      id: 'ARTICLE',
      altButton: t('common.article'),
      placeholder: t('common.article'),
      searchText: t('searchEntity.article.searchText'),
      searchCancellationText: t('searchEntity.article.searchCancellationText'),
      searchNotFoundText: t('searchEntity.article.searchNotFoundText'),
      minTextSearch: 3,
      procedureForSearch: {
        NombreSP: 'APPTILLORA_ArticulosXTipoArticulo',
        Parametros: parametrosSP({
          filtro: 'q:',
          tipoArticulo: '-1',
          idEmpresa: entorno?.Empresa?.Id ?? 0,
          fecha: new Date(),
          materiPrimaCheck: 0,
        }),
        EntidadMapear: 'Comun.ArticuloJSON',
      },
      propertyEntityShownInput: ['Nombre', 'Codigo'],
      propertyEntityShownListTitle: 'Nombre',
      propertyEntityShownListSubtitle: ['Codigo'],
      qrSearchParams: SCANNER,
      takesReadings: mode === 'ARTICLE' && 'replacing',
    },
    {
      id: 'PARTIDA',
      altButton: t('common.batch'),
      placeholder: t('searchEntity.batch.placeholder.serialOrNumber'),
      searchText: t('searchEntity.batch.searchText'),
      searchCancellationText: t('searchEntity.batch.searchCancellationText'),
      searchNotFoundText: t('searchEntity.batch.searchNotFoundText'),
      minTextSearch: 2,
      procedureForSearch: {
        NombreSP: 'APPTILLORA_PartidasXFiltro',
        Parametros: parametrosSP({ filtro: 'q:' }),
        EntidadMapear: 'PartidaJSON',
      },
      propertyEntityShownInput: ['Serie', 'Numero'],
      propertyEntityShownListTitle: ['Serie', 'Numero'],
      numberPath: 'Numero',
      qrSearchParams: SCANNER,
      takesReadings: mode === 'PARTIDA' && 'replacing',
    },
  ]
}
