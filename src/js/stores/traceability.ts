/*
 * Keeps the production lists and the current selections in one persisted state, so that screens
 * can pass them on and find them again after a restart. The large lists named under `persist` are
 * stored apart from the store's own record, so that changing a selection does not write them
 * again. Both getters derive from `usuarioLineasProduccion` and follow it when it is replaced. The
 * workers' switch is a plain ref outside the store, so neither its reset nor its storage touches
 * it.
 */
import type { BusquedaAlertaNotificacion } from '@tillora/common/alertas'
import type { ConId } from '@tillora/common/entidad'
import type { Articulo, CantidadPorEnvase, FamiliaArticulo } from '@tillora/common/traceability/articulo'
import type { CajasSinGuardar } from '@tillora/common/traceability/caja'
import type { TipoEnvasadoElementoProduccion } from '@tillora/common/traceability/envasado'
import type {
  LineaProduccion,
  PuntoPaletizado,
  PuntoVolcado,
  UsuarioLineaProduccion,
} from '@tillora/common/traceability/linea'
import type {
  EnvasadoEnPunto,
  PaleEnRetrabajo,
  PedidoEnPunto,
  UbicacionEnPunto,
} from '@tillora/common/traceability/multipunto'
import type { UnidadSeleccionada, VolcadosPorArticuloNumeroSerie } from '@tillora/common/traceability/pale'
import type { MercanciaIncluidaEnPale, PaleConfeccionado } from '@tillora/common/traceability/paletizado'
import type { Partida, PartidaEnPuntoDevolcado } from '@tillora/common/traceability/partida'
import type { PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import type { ColaVolcado, ResumenFamiliaVolcada } from '@tillora/common/traceability/volcado'
import { defineStore } from 'pinia'
import { ref } from 'vue'
import { withMasterListsApart, type MasterList } from './masterLists'

/**
 * The cast gives each field its later type. From a bare null, TypeScript would infer a field that
 * accepts nothing else.
 */
const none = <Value>() => null as Value | null

/** The master data of production, and the selections that one screen hands to the next. */
export const useTraceabilityStore = defineStore('traceability', {
  // Null means that nothing has been set, which differs from a list that was loaded and is empty.
  // Each field starts out null or false, and the logout test relies on this by looking for truthy
  // values. A `MasterList` is not reactive inside: replace it whole, since a change to one of its
  // rows is neither noticed nor saved.
  state: () => ({
    lineaSeleccionadaEnVolcado: none<LineaProduccion>(),
    cantidadesNormalizadasPorEnvaseYProducto: none<MasterList<CantidadPorEnvase>>(),
    articulosDeTipoEnvase: none<MasterList<Articulo>>(),
    ubicacionesAlmacen: none<MasterList<Ubicacion>>(),
    lineasDeProduccion: none<MasterList<LineaProduccion>>(),
    /** One line: the user's default. */
    lineasDeProduccionDelUsuarioDefinidaEnERP: none<LineaProduccion>(),
    criteriosDeBusquedaParaAlertasNotificacionDelUsuario: none<BusquedaAlertaNotificacion[]>(),
    paleEnRetrabajoPuntoPaletizadoSeleccionado: none<PaleEnRetrabajo>(),
    lineaDeProduccionSeleccionada: none<LineaProduccion>(),
    puntoDeVolcadoSeleccionado: none<PuntoVolcado>(),
    puntoDePaletizadoSeleccionado: none<PuntoPaletizado>(),
    unidadLogisticaSeleccionada: none<UnidadSeleccionada>(),
    volcadoSeleccionado: none<ColaVolcado>(),
    familiaArticuloSeleccionada: none<FamiliaArticulo | ResumenFamiliaVolcada>(),
    pedidoPlanificadoSeleccionado: none<PedidoPlanificadoParaPaletizado>(),
    edicionPaleSinPedido: false,
    tipoEnvasadoElementoProduccionSeleccionado: none<TipoEnvasadoElementoProduccion>(),
    coleccionMercanciaIncluidaEnPale: none<MercanciaIncluidaEnPale[]>(),
    coleccionTiposDeEnvasadosEstablecidosEnLosPuntosDePaletizado: none<EnvasadoEnPunto[]>(),
    coleccionPedidosAsignadosEnPuntosDePaletizado: none<PedidoEnPunto[]>(),
    coleccionUbicacionesEnPuntosDePaletizado: none<UbicacionEnPunto[]>(),
    cajasSinGuardar: none<CajasSinGuardar[]>(),
    /** The reopened pallets whose packaging was edited here. */
    idsRetrabajosEditados: none<number[]>(),
    /** Multipoint palletizing keeps the batch with its dump. */
    partidaSeleccionada: none<Partida | PartidaEnPuntoDevolcado | ConId>(),
    partidasVisualizadas: none<MasterList<PartidaEnPuntoDevolcado>>(),
    ultimosPalesVolcados: none<VolcadosPorArticuloNumeroSerie[]>(),
    paleEnCurso: none<PaleConfeccionado>(),
    datosOrigenPale: none<VolcadosPorArticuloNumeroSerie[]>(),
    usuarioLineasProduccion: none<MasterList<UsuarioLineaProduccion>>(),
  }),
  getters: {
    // Only a real `true` counts, so a row with 1 is passed over. The first of several defaults is
    // taken, and the result is null without a list or a match.
    getUsuarioLineaProduccionDefecto: ({ usuarioLineasProduccion }) =>
      usuarioLineasProduccion?.find(({ LineaPorDefecto }) => LineaPorDefecto === true) ?? null,
    // A row without a line gives an empty array, which `flatMap` drops: lines null, 20 and 30
    // become 20 and 30. The rows' order is kept, and a list not yet set reads as empty.
    getLineasProduccion: ({ usuarioLineasProduccion }) =>
      usuarioLineasProduccion?.flatMap(({ LineaProduccion }) => LineaProduccion ?? []) ?? [],
  },
  persist: withMasterListsApart([
    'cantidadesNormalizadasPorEnvaseYProducto',
    'articulosDeTipoEnvase',
    'lineasDeProduccion',
    'usuarioLineasProduccion',
    'ubicacionesAlmacen',
  ]),
})

/** The workers' switch of palletizing with box readings. It outlives a logout, but not a restart. */
export const mostrarTrabajadores = ref(false)
