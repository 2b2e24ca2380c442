/*
 * Reads and stores the signatures and complementary data of a loading order, and asks for its
 * printed documents. The ids go in the second argument and the payload in the third, which is null
 * where there is nothing to send.
 */
import type { Respuesta, RespuestaValidacion } from '@tillora/common/respuesta'
import type { DocumentacionExpedicion } from '@tillora/common/sales/expedicion'
import type { Imagen } from '@tillora/common/sales/firma'
import type { DatoComplementario } from '@tillora/common/traceability/datosEntidad'
import { get, post } from './resource'

export const callObtenerFirmasOrdenCarga = (idOrdenCarga: number) =>
  post<RespuestaValidacion<Imagen[]>>('/ObtenerFirmasExpedicion', { idOrdenCarga }, null)

/**
 * The reply is typed `unknown`, so a caller has to check it before reading an outcome from it.
 */
export const callGuardarFirmasOrdenCarga = (signatures: Imagen[], idOrdenCarga: number) =>
  post<unknown>('/GuardarFirmasExpedicion', { idOrdenCarga }, signatures)

export const callSaveComplementaryDataForExpedition = (data: DatoComplementario[], idOrdenCarga: number) =>
  post<unknown>('/GuardarDatosComplementariosExpedicion', { idOrdenCarga }, data)

/**
 * Needs only the id, whereas the transport document below is sent whole.
 */
export const callImprimirOrdenCarga = (idOrdenCarga: number) =>
  get<Respuesta>('/ImprimirOrdenDeCarga', { idOrdenCarga })

/** Prints the transport document of a delivery note with the data sent. */
export const callPrintDocumentExpeditionCMR = (
  transportDocument: DocumentacionExpedicion,
  idAlbaranVenta: number,
) => post<unknown>('/ImprimirDocumentoExpedicionCMR', { idAlbaranVenta }, transportDocument)
