/*
 * Holds the form for counting goods that are not in the stock list, with its checks and the search
 * for a lot. The family lives in the caller's ref, and choosing an article may replace it by way
 * of a background read. A lot code that the ERP does not know can be created from within the
 * search, after the user agrees.
 */
import type { Articulo, FamiliaArticulo } from '@tillora/common/traceability/articulo'
import type { Lote } from '@tillora/common/traceability/partida'
import { shallowReactive, type Ref } from 'vue'
import { filtroOf, type SearchKind } from '@/components/common/search/searchKind'
import { toastConnectionFailed, toastRefusal, useErpCall } from '@/composables/useErpCall'
import { useFieldErrors } from '@/composables/useFieldErrors'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { t } from '@/js/i18n'
import { callLotesXCodigo, callLotesXFamilia, type UnidadLogistica } from '@/js/services/inventory/procedures'
import { callNewLot } from '@/js/services/warehouse/stockCounts'
import { idGrupo } from '@/js/stores/entorno'
import { findFamiliasOf, isOfFamilia } from './inventoryKinds'
import { isCounted, type CountLine } from './recuento'

/** Goods that the stock does not list. The choices stay from one line to the next. */
export function useNewArticle(familia: Ref<FamiliaArticulo | null>, counted: () => CountLine[]) {
  const erp = useErpCall({ subject: 'lote:new' })
  const form = shallowReactive({
    articulo: null as Articulo | null,
    lote: null as Lote | null,
    unidad: null as UnidadLogistica | null,
    numeroSerie: '',
    quantity: 1 as number | null,
  })

  // Each check gives a text when the field is wrong and a falsy value when it is fine. Lot and
  // serial number are required only if the article asks for them, and the article is also refused
  // when the same goods are among the counted lines.
  const errors = useFieldErrors({
    familia: () => !familia.value && t('warehouse.info.needToSelectArticleFamily'),
    articulo() {
      const { articulo } = form
      if (!articulo) return t('warehouse.info.needToSelectArticle')
      return isCounted({ ...form, articulo }, counted()) && t('warehouse.info.similarCountAlreadyExists')
    },
    lote: () => form.articulo?.PeticionLote && !form.lote && t('warehouse.info.needToSelectLot'),
    numeroSerie: () =>
      form.articulo?.PeticionNumeroSerie &&
      !form.numeroSerie.trim() &&
      t('warehouse.info.needToSelectSerialNumber'),
    // Refuses 0 as well as an emptied field.
    quantity: () => !form.quantity && t('warehouse.info.needToSelectQuantity'),
  })

  async function chooseArticulo(articulo: Articulo | null) {
    // What was chosen for the article before is not booked for this one.
    Object.assign(form, { articulo, lote: null, unidad: null, numeroSerie: '', quantity: 1 })
    if (!articulo || isOfFamilia(articulo, familia.value)) return
    // Has to be emptied before the read, since `stillWanted` holds only while no family is set and
    // the article is still this one.
    familia.value = null
    const stillWanted = () => !familia.value && form.articulo === articulo
    const [first] = (await erp.read(() => findFamiliasOf(articulo), { background: true, stillWanted })) ?? []
    if (first) familia.value = first
  }

  // Clearing the family clears the article too; with null `chooseArticulo` resets the form and
  // returns before it reads anything.
  function chooseFamilia(chosen: FamiliaArticulo | null) {
    familia.value = chosen
    if (!chosen) void chooseArticulo(null)
  }

  async function findOrCreateLote(Codigo: string) {
    // Through `erp`, so that a late "none" asks nothing once the page is left or another code is searched.
    const found = await erp.read(() => callLotesXCodigo(filtroOf(Codigo), idGrupo()), {
      latest: 'lote',
      preloader: false,
      tellFailure: toastConnectionFailed,
    })
    // Lots that were found go back as they are, and a read without a result gives null. An empty
    // list is truthy with length 0, so it alone goes on to the question about a new lot.
    if (!found || found.length) return found ?? null

    const text = t('warehouse.info.lotDoesNotExistCreateNewOne', { value: Codigo })
    if (!(await confirm({ title: t('warehouse.info.lotDoesNotExist'), text }))) {
      BkNotification.Toast(t('warehouse.info.newLotCreationCancelled'))
      return null
    }
    // The new lot comes from the `Tag` of the reply; without one the search ends with null.
    const created = await erp.writeAction(() => callNewLot({ Id: 0, Codigo }), {
      what: `${t('common.lot')} ${Codigo}`,
      onRefused: toastRefusal,
    })
    return created?.Tag ?? null
  }

  const loteKind = (): SearchKind<Lote> => ({
    title: t('common.lot'),
    placeholder: t('searchEntity.lot.placeholder.searchByLots'),
    searching: t('searchEntity.lot.searchText'),
    cancelled: t('searchEntity.lot.searchCancellationText'),
    notFound: t('searchEntity.lot.searchNotFoundText'),
    source: {
      // Without a family the list is empty and no call is made. The family is looked up when the
      // list is opened, not when the kind is built.
      list: async () => (familia.value ? callLotesXFamilia(familia.value.Id, idGrupo()) : []),
      byText: findOrCreateLote,
    },
    shown: ['Codigo', 'Id'],
  })

  return { form, errors, chooseFamilia, chooseArticulo, loteKind }
}
