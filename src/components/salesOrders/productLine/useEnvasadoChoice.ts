/*
 * Keeps what a line puts on its pallet: product, package, pallet type, packaging, brand and
 * packages per pallet. Choosing a product brings the parts of its composition, and choosing a
 * packaging brings all that it names. Articles pass through `admit`, which may give null for what
 * was chosen, so the code goes on with the admitted value and not with the argument. `ownProducto`
 * remembers which product the packaging belongs to and decides whether it survives a change of
 * product.
 */
import { sameRecord } from '@tillora/common/entidad'
import type { ConfeccionHabitualPedidos, LineaPedidoVenta } from '@tillora/common/sales/pedidoVenta'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Confeccion } from '@tillora/common/traceability/envasado'
import { shallowReactive } from 'vue'
import { t } from '@/js/i18n'
import { useBloqueoSheet } from '@/components/common/reading/useBloqueoSheet'

/** What goes on the pallet, and how choosing one thing brings the others. */
export function useEnvasadoChoice(source: LineaPedidoVenta | null) {
  const { sheet, admit } = useBloqueoSheet()

  const envasado = shallowReactive({
    producto: admit(source?.Articulo, t('common.article')),
    envase: admit(source?.InfoEnvase, t('common.package')),
    pale: admit(source?.InfoPale, t('common.pallet')),
    confeccion: source?.Confeccion ?? null,
    marca: source?.Marca ?? null,
    envasesPorPale: (source?.EnvasesPorPalet ?? 0) as number | null,
    /** The product's composition says how many. */
    isCountFixed: false,
  })

  /** Of the packaging. Some name none: they are of the one that they were chosen for, or else of the next. */
  let ownProducto = source?.Confeccion?.Producto ?? envasado.producto

  function setProducto(producto: Articulo | null) {
    envasado.isCountFixed = false
    envasado.producto = admit(producto, t('common.article'))
    if (!envasado.producto) return
    ownProducto ??= envasado.producto
    // With `ownProducto` A, choosing B drops the packaging and choosing A again keeps it. Clearing
    // the product returns earlier and leaves the packaging as it is.
    if (!sameRecord(ownProducto, envasado.producto)) envasado.confeccion = null
  }

  function chooseEnvase(envase: Articulo | null) {
    envasado.envase = admit(envase, t('common.package'))
    envasado.marca = envasado.envase?.Marca ?? envasado.marca
  }

  const choosePale = (pale: Articulo | null) => void (envasado.pale = admit(pale, t('common.pallet')))

  function chooseProducto(chosen: Articulo | null) {
    setProducto(chosen)
    const { producto } = envasado
    if (!producto?.Composicion) return
    // The order of the two types has to match the names on the left: '0' gives the pallet, '1' the
    // package. Of several components of one type the last counts.
    const [pale, envase] = ['0', '1'].map(tipo =>
      producto.Composicion?.Componentes.findLast(({ Componente }) => Componente.TipoArticulo === tipo),
    )
    // A fixed quantity of 48 gives 48 packages and sets `isCountFixed`; with `CantidadVariable`
    // the 48 is only a start. Other products leave the count alone.
    if (envase && producto.PeticionNumeroSerie) {
      envasado.envasesPorPale = envase.Cantidad ?? 0
      envasado.isCountFixed = !envase.CantidadVariable
    }
    if (envase) chooseEnvase(envase.Componente)
    if (pale) choosePale(pale.Componente)
    // Comes after `chooseEnvase`, which sets the package's brand, so that the product's own brand
    // wins.
    envasado.marca = producto.Marca ?? envase?.Componente.Marca ?? envasado.marca
  }

  /** All of it or nothing: one blocked article undoes the whole choice. */
  function applyConfeccion({ Envase, Palet, Producto, Marca, EnvasesPorPalet }: ConfeccionHabitualPedidos) {
    if (Envase) chooseEnvase(Envase)
    if (Palet) choosePale(Palet)
    if (Producto) setProducto(Producto)
    envasado.marca = Marca ?? envasado.marca
    envasado.envasesPorPale = EnvasesPorPalet
    // Compares what the packaging names with what was admitted. Parts that it does not name are no
    // reason to undo anything.
    if ((Envase && !envasado.envase) || (Palet && !envasado.pale) || (Producto && !envasado.producto)) {
      setProducto(null)
      envasado.confeccion = envasado.envase = envasado.pale = envasado.marca = null
      envasado.envasesPorPale = 0
    }
  }

  function chooseConfeccion(confeccion: Confeccion | null) {
    envasado.confeccion = confeccion
    // Has to precede `applyConfeccion`: `setProducto` would otherwise compare with the former
    // product and drop the packaging just chosen.
    ownProducto = confeccion?.Producto ?? envasado.producto
    if (confeccion) applyConfeccion(confeccion)
  }

  return { envasado, sheet, chooseProducto, chooseEnvase, choosePale, chooseConfeccion, applyConfeccion }
}
