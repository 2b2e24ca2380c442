/*
 * Reads finished and current pallets, and deletes or corrects their contents, through the
 * palletizing resource. A pallet is first found by barcode or serial number; the later calls for
 * its stock, its deletion or a correction take the numeric `idArticuloNumeroSerie` instead of the
 * scanned text. Deletions and corrections go out as GETs just like the reads, so they must not be
 * repeated or fired early as if they were harmless queries.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type { UnidadContenedora } from '@tillora/common/traceability/pale'
import type { UltimosPales } from '@tillora/common/traceability/paletizado'
import { paletizado } from '../resources'

/**
 * The flags ask for stock, sales order data and, optionally, the elaborated articles. Omitting the
 * last one passes `undefined`, not `false`.
 */
export const callObtenePalePorCodigoDeBarras = (
  codigoBarrasPale: string,
  cargarExistencias: boolean,
  cargarDatosPedidoVentaDelPale: boolean,
  cargarArticulosElaborados?: boolean,
) =>
  paletizado.get<Respuesta<UnidadContenedora>>('/ObtenePalePorCodigoDeBarras', {
    codigoBarrasPale,
    cargarExistencias,
    cargarDatosPedidoVentaDelPale,
    cargarArticulosElaborados,
  })

/**
 * Twin of the barcode lookup with the same flags and reply type. The key is `numeroDeserie`, with
 * a small s, and has to stay so.
 */
export const callObtenePalePorNumeroDeSerie = (
  numeroDeserie: string,
  cargarExistencias: boolean,
  cargarDatosPedidoVentaDelPale: boolean,
  cargarArticulosElaborados?: boolean,
) =>
  paletizado.get<Respuesta<UnidadContenedora>>('/PalePorNumeroDeSerie', {
    numeroDeserie,
    cargarExistencias,
    cargarDatosPedidoVentaDelPale,
    cargarArticulosElaborados,
  })

/**
 * The limit here is a number of records.
 */
export const callObtenerUltimosPalesConfeccionadosYEnConfeccion = (
  idPuntoPaletizado: number,
  numeroRegistrosMostrar: number,
) =>
  paletizado.get<Respuesta<UltimosPales>>('/UltimosPalesConfeccionadosYEnConfeccion', {
    idPuntoPaletizado,
    numeroRegistrosMostrar,
  })

/**
 * The limit here is a number of days, and no line or point id is sent with it.
 */
export const callObtenerUltimosPalesGeneradosEnLineaOPuntoDePaletizado = (numeroDiasMostrar: number) =>
  paletizado.get<Respuesta>('/UltimosPalesGeneradosEnLineaOPuntoDePaletizado', { numeroDiasMostrar })

export const callEliminarPaleConfeccionado = (idArticuloNumeroSerie: number) =>
  paletizado.get<Respuesta>('/EliminarPaleConfeccionado', { idArticuloNumeroSerie })

export const callObtenerExistenciasDeUnPale = (idArticuloNumeroSerie: number) =>
  paletizado.get<Respuesta>('/ExistenciasDeUnPale', { idArticuloNumeroSerie })

/**
 * Unlike the plain stock query, this one types its payload as a whole `UnidadContenedora`.
 */
export const callObtenerExistenciasDeUnPaleParaRetrabajo = (idArticuloNumeroSerie: number) =>
  paletizado.get<Respuesta<UnidadContenedora>>('/ExistenciasDeUnPaleParaRetrabajo', { idArticuloNumeroSerie })

/**
 * Needs both ids: the pallet alone does not say which batch to take out.
 */
export const callEliminarExistenciaDeUnPale = (idArticuloNumeroSerie: number, idPartida: number) =>
  paletizado.get<Respuesta>('/EliminarExistenciaDeUnPale', { idArticuloNumeroSerie, idPartida })

/**
 * Packages and kilos travel together, so a caller that changes one must still supply the other.
 * The misspelt path matches the server's.
 */
export const callMofificarEnvasesYKilosPartidaDePale = (
  idLineaProduccion: number,
  idPuntoPaletizado: number,
  idArticuloNumeroSerie: number,
  idPartidaEntrada: number,
  idPartidaSalida: number,
  cantidadEnvases: number,
  cantidadKilos: number,
) =>
  paletizado.get<Respuesta>('/MofificarEnvasesYKilosPartidaDePale', {
    idLineaProduccion,
    idPuntoPaletizado,
    idArticuloNumeroSerie,
    idPartidaEntrada,
    idPartidaSalida,
    cantidadEnvases,
    cantidadKilos,
  })
