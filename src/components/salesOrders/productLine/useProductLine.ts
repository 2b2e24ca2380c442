/*
 * Holds the amounts, price, unit, warehouse, lot and supplementary data of a product line, and
 * joins them with the `envasado` of useEnvasadoChoice into the content to store. Changes of
 * product, package or pallet flow in through watchers, which adapt the price's decimals and read
 * the units again. A new line also gets a proposed warehouse and has to wait for its supplementary
 * data. `filledLine` comes last: it checks everything and gives the line, or undefined.
 */
import type { Entidad } from '@tillora/common/entidad'
import { TipoLinea, type LineaPedidoVenta } from '@tillora/common/sales/pedidoVenta'
import { computed, ref, shallowReactive, shallowRef, watch } from 'vue'
import type { WrappedDato } from '@/components/common/supplementaryData/useSupplementaryData'
import { useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callFetchWarehousesForEnterpriseGroupsAndLocations } from '@/js/services/masterData/lookups'
import { callGetUnitsMeasuredByItem } from '@/js/services/salesOrders/salesOrders'
import { entorno } from '@/js/stores/entorno'
import { roundTo } from '@/js/utils/number'
import { checkFilled } from '../checkFilled'
import type { LineContent } from '../lines/useLineEditor'
import { decimalsOf, usualUnidad } from './precio'
import type { useEnvasadoChoice } from './useEnvasadoChoice'

type Envasado = ReturnType<typeof useEnvasadoChoice>['envasado']

/** The rest of a product line: amounts, price, origin and notes. */
export function useProductLine(source: LineaPedidoVenta | null, envasado: Envasado) {
  const erp = useErpCall()
  const form = shallowReactive({
    pales: (source?.CantidadPales ?? 0) as number | null,
    precio: source?.Precio ?? 0,
    unidad: source?.PrecioPor ?? null,
    observaciones: source?.Observaciones?.Texto ?? null,
    lote: source?.Lote ?? null,
    typedLote: '',
    almacen: source?.AlmacenOrigen ?? null,
    datos: source?.DatosComplementarios ?? null,
    hasDatos: true,
  })

  const decimals = computed(() => decimalsOf(envasado.producto, source))
  // A stored 1.234 keeps its three decimals while the line keeps its product. A change to a
  // product with two makes it 1.23, and changing back does not restore the lost digit.
  watch(decimals, () => (form.precio = roundTo(form.precio, decimals.value)), { immediate: true })

  const loadedUnidades = shallowRef<Entidad[]>([])
  /** The chosen unit stays chosen when a new list lacks it, so it has to show. */
  const unidades = computed(() =>
    !form.unidad || loadedUnidades.value.some(({ Id }) => Id === form.unidad?.Id)
      ? loadedUnidades.value
      : [form.unidad, ...loadedUnidades.value],
  )

  /** True once they have been read. */
  async function loadUnidades(background?: true) {
    // Without a product there is nothing to ask for. A missing package or pallet goes out as 0.
    const { producto, envase, pale } = envasado
    if (!producto) return
    const respuesta = await erp.readReply(
      () => callGetUnitsMeasuredByItem(producto.Id, envase?.Id ?? 0, pale?.Id ?? 0),
      { background, latest: 'unidades' },
    )
    if (!respuesta) return
    // Entries without a unit are left out, and a reply without `Tag` gives an empty list.
    loadedUnidades.value = (respuesta.Tag ?? []).flatMap(({ unidadMedida: unidad }) =>
      unidad ? { Id: unidad.id, Codigo: unidad.codigo, Nombre: unidad.nombre } : [],
    )
    // Fills the unit only when none is chosen: the last kilo unit of the list, or else its first.
    // From UD and KG it takes KG.
    form.unidad ??= usualUnidad(loadedUnidades.value)
    return true
  }
  // Runs at once as well, so a stored line has its units to choose from on opening.
  watch(
    () => [envasado.producto, envasado.envase, envasado.pale],
    () => void loadUnidades(true),
    { immediate: true },
  )

  function chooseAlmacen(almacen: Entidad | null) {
    // The same name as in `presetAlmacen`: a proposal still on its way must not replace the
    // warehouse chosen by hand.
    erp.forget('almacen')
    form.almacen = almacen
  }

  async function presetAlmacen() {
    const { Almacen, GrupoEmpresarial } = entorno() ?? {}
    if (!Almacen || !GrupoEmpresarial) return
    // Asks for the warehouse of the current surroundings within their enterprise group, so it is
    // proposed only if the ERP lists it there.
    const almacenes = await erp.read(
      () =>
        callFetchWarehousesForEnterpriseGroupsAndLocations({
          filter: `Id:${Almacen.Id}`,
          enterpriseGroupIds: [GrupoEmpresarial.Id],
        }),
      { background: true, latest: 'almacen' },
    )
    // An empty or failed read leaves the warehouse as it is, and `filledLine` then asks for it if
    // it is missing.
    if (almacenes?.[0]) form.almacen = almacenes[0]
  }
  // A stored line keeps its own warehouse, even if it has none.
  if (!source) void presetAlmacen()

  /** The form of the supplementary data loads only when it is created: a new `key` loads it again. */
  const datosForm = shallowReactive({ key: 0, hasFailed: false })
  const reloadDatos = () => Object.assign(datosForm, { key: datosForm.key + 1, hasFailed: false })

  /** Data that could not be read are reported as none: what the line holds then stands. */
  function changeDatos(datos: WrappedDato[]) {
    if (datosForm.hasFailed) return
    form.hasDatos = datos.length > 0
    // Each value is unwrapped to the form that the line stores. For a new line an empty reply
    // becomes `[]`, which is truthy and so lets `hasDatos` pass; a stored line keeps the data it
    // came with.
    if (datos.length)
      form.datos = datos.map(dato => ({ ...dato, Valor: dato.Valor.Valor, ListaValoresParaSeleccion: [] }))
    else if (!source) form.datos = []
  }

  /** A new line has what the ERP proposes for it, unless that cannot be read: it is optional. */
  function hasDatos() {
    if (source || form.datos || datosForm.hasFailed) return true
    BkNotification.Failure(t('supplementaryData.notLoadedYet'))
    return false
  }

  const marksMissing = ref(false)

  /** Undefined while something is missing, or cannot be read. */
  async function filledLine(): Promise<LineContent | undefined> {
    const { producto, envase, pale, envasesPorPale, marca, confeccion } = envasado
    marksMissing.value = !checkFilled([
      [t('common.product'), producto],
      [t('common.package'), envase],
      [t('commercialization.common.palletType'), pale],
      [t('common.warehouse'), form.almacen],
      [t('common.packagesNumber'), envasesPorPale],
      [t('commercialization.common.palletsNumber'), form.pales],
    ])
    if (marksMissing.value || !hasDatos()) return
    // The background read may have brought no unit. This one runs in the foreground, and if it
    // fails too, no line is given.
    if (!form.unidad && !(await loadUnidades())) return
    // A lot chosen from the list goes before a typed one. Typing L7 gives `{ Id: 0, Codigo: 'L7'
    // }`, and neither gives null.
    return {
      Articulo: producto,
      InfoProducto: producto,
      InfoEnvase: envase,
      InfoPale: pale,
      CantidadPales: form.pales,
      EnvasesPorPalet: envasesPorPale,
      Precio: form.precio,
      PrecioPor: form.unidad,
      Observaciones: { Texto: form.observaciones },
      AlmacenOrigen: form.almacen,
      Lote: form.lote ?? (form.typedLote ? { Id: 0, Codigo: form.typedLote } : null),
      Marca: marca,
      Confeccion: confeccion,
      DatosComplementarios: form.datos,
      TipoLinea: TipoLinea.Producto,
    }
  }

  return {
    form,
    decimals,
    unidades,
    datosForm,
    reloadDatos,
    marksMissing,
    chooseAlmacen,
    changeDatos,
    filledLine,
  }
}
