/*
 * Builds the search kinds for a worker, a raw material and a container by spreading a shared kind
 * and overriding its texts and its source of rows. Each is a function, so the texts are translated
 * when a kind is built and not when the module loads.
 */
import type { Trabajador } from '@tillora/common/sujetos'
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { SearchKind } from '@/components/common/search/searchKind'
import { envaseKind, productoKind, trabajadorKind } from '@/components/common/search/sharedKinds'
import { t } from '@/js/i18n'
import { callTrabajadorXTarjeta, callWorkerList, callWorkerSearchText } from '@/js/services/presence/workers'
import { callArticuloMateriaPrimaLeerXFiltro } from '@/js/services/production/rawMaterial'
import { callObtenerEnvasesParaRecoleccion } from '@/js/services/traceability/articulos'
import { idGrupo } from '@/js/stores/entorno'

/** A number is a card's, and never a worker's own: only who has left the card at home is looked for by name. */
export const recolectorKind = (): SearchKind<Trabajador> => ({
  ...trabajadorKind(),
  title: t('common.worker'),
  placeholder: t('production.countBoxes.register.cardOrName'),
  source: {
    list: callWorkerList,
    // One digit anywhere is enough: `12a` goes to the card lookup, `Ana` to the search by name.
    byText: text => (/\d/.test(text) ? callTrabajadorXTarjeta(text) : callWorkerSearchText(text)),
  },
})

export const materiaPrimaKind = (): SearchKind<Articulo> => ({
  ...productoKind(),
  placeholder: t('searchEntity.product.placeholder.searchProduct'),
  // `idGrupo()` is read at each search, so a kind built earlier still uses the current value.
  source: text => callArticuloMateriaPrimaLeerXFiltro(idGrupo(), text),
  row: ['Nombre', 'Codigo'],
})

export const envaseRecoleccionKind = (): SearchKind<Articulo> => ({
  ...envaseKind(),
  placeholder: t('searchEntity.container.placeholder.searchContainer'),
  source: text => callObtenerEnvasesParaRecoleccion(0, text),
  row: ['Nombre', 'Codigo'],
})
