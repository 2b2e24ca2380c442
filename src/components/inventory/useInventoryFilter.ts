/*
 * Keeps one reactive filter and the choices that change it. Some choices start a background read
 * for what follows from them, a warehouse from a location or a family from an article, and the
 * user can go on choosing meanwhile. Each such read therefore carries a condition that compares
 * the filter with its state when the read began.
 */
import type { Almacen } from '@tillora/common/entorno'
import type { Articulo, FamiliaArticulo } from '@tillora/common/traceability/articulo'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import { onMounted, shallowReactive } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import type { UnidadLogistica } from '@/js/services/inventory/procedures'
import { entorno } from '@/js/stores/entorno'
import { findAlmacenes, findFamiliasOf, isOfFamilia } from './inventoryKinds'
import { emptyFilter } from './recuento'

/** What to count. A choice fills in what follows from it, and clearing one drops what depends on it. */
export function useInventoryFilter() {
  const erp = useErpCall()
  const filter = shallowReactive(emptyFilter())

  // The location is remembered before the read. `stillWanted` turns false once a warehouse is set
  // or the location is another one, so a late answer does not belong to the new choice.
  async function fillWarehouse(by: Parameters<typeof findAlmacenes>[0]) {
    const { location } = filter
    const stillWanted = () => !filter.warehouse && filter.location === location
    const [first] = (await erp.read(() => findAlmacenes(by), { background: true, stillWanted })) ?? []
    if (first) filter.warehouse = first
  }

  function chooseWarehouse(almacen: Almacen | null) {
    filter.warehouse = almacen
    if (!almacen) filter.location = null
  }

  async function chooseLocation(ubicacion: Ubicacion | null) {
    filter.location = ubicacion
    // At any other location than its own a unit would leave nothing to count.
    const ofUnit = filter.logisticUnit?.Ubicacion
    if (ubicacion && ofUnit && ofUnit.Id !== ubicacion.Id) filter.logisticUnit = null
    if (ubicacion && !filter.warehouse) await fillWarehouse({ locationIds: [ubicacion.Id] })
  }

  function chooseFamily(familia: FamiliaArticulo | null) {
    filter.articleFamily = familia
    if (!familia) filter.article = null
  }

  async function chooseArticle(articulo: Articulo | null) {
    filter.article = articulo
    if (!articulo || isOfFamilia(articulo, filter.articleFamily)) return
    // The old family does not fit the article. It is emptied before the read because `stillWanted`
    // requires an empty family.
    filter.articleFamily = null
    const stillWanted = () => !filter.articleFamily && filter.article === articulo
    const [first] = (await erp.read(() => findFamiliasOf(articulo), { background: true, stillWanted })) ?? []
    if (first) filter.articleFamily = first
  }

  // The order matters: the unit is set first, clearing the warehouse also clears the location, and
  // `chooseLocation` then finds no warehouse and looks up the one of the unit's location. Null
  // leaves all of them empty.
  function chooseLogisticUnit(unidad: UnidadLogistica | null) {
    filter.logisticUnit = unidad
    chooseWarehouse(null)
    return chooseLocation(unidad?.Ubicacion ?? null)
  }

  // Without a day both the date and its flag stay as they were.
  function chooseDate(day: Date | null, isDateChosen: boolean) {
    if (day) Object.assign(filter, { date: day.toISOString(), isDateChosen })
  }

  onMounted(() => {
    const almacen = entorno()?.Almacen
    if (almacen) void fillWarehouse({ filter: `id:${almacen.Id}` })
  })

  return {
    filter,
    chooseWarehouse,
    chooseLocation,
    chooseFamily,
    chooseArticle,
    chooseLogisticUnit,
    chooseDate,
  }
}
