/*
 * Keeps the papers of a load: its signatures, its complementary data, its print counts and the
 * transport document of its delivery notes. The routes save or print, and the procedures look up
 * notes and related loads. Notes are stored with internal fields that the lists strip before
 * answering. Complementary data goes into the same rows that the entity data routes read, under
 * the type OrdenCarga.
 */
import { EstadoOrdenCarga, type DocumentacionExpedicion } from '@tillora/common/sales/expedicion'
import type { Imagen } from '@tillora/common/sales/firma'
import type { DatoComplementario } from '@tillora/common/traceability/datosEntidad'
import { idsDe, porId, siguienteId } from '../../packing/buscar'
import type { Procedimientos } from '../../procedure'
import { aceptada, get, lowerCase, post, rechazar, valida } from '../../route'
import { cargaAbierta, cargaDe } from './cargas'
import { comoOrdenCarga } from './respuestas'
import type { Albaran } from './tipos'

/**
 * Drops the links to load and pallets, the transport document and the print count from the answer.
 */
const comoAlbaran = ({ idOrdenCarga, idsPales, cmr, impresiones, ...albaran }: Albaran) => albaran

/**
 * Signature images are stored as they are received; the data URI prefix is added when they are
 * read.
 */
export const rutasDocumentos = [
  lowerCase(
    post('/ObtenerFirmasExpedicion', ({ datos, numero }) =>
      valida(
        cargaDe(datos, numero('idOrdenCarga')).firmas.map(firma => ({
          ...firma,
          Archivo: `data:image/jpeg;base64,${firma.Archivo}`,
        })),
      ),
    ),
  ),
  lowerCase(
    post<Imagen[]>('/GuardarFirmasExpedicion', ({ datos, body, numero }) => {
      const carga = cargaAbierta(datos, numero('idOrdenCarga'))
      // Merged by Nombre: if A and B are stored and a new B arrives, A stays and B is replaced. A
      // signature whose Id is 0 or missing gets a new one.
      carga.firmas = [
        ...carga.firmas.filter(({ Nombre }) => !body.some(firma => firma.Nombre === Nombre)),
        ...body.map(firma => ({ ...firma, Id: firma.Id || siguienteId(datos) })),
      ]
      return valida()
    }),
  ),

  post<DatoComplementario[]>('/GuardarDatosComplementariosExpedicion', ({ datos, body, numero }) => {
    // cargaDe is enough here, so this data can still be saved once the load is finished, unlike
    // the signatures.
    const { Id } = cargaDe(datos, numero('idOrdenCarga'))
    // If a code comes twice, the later value wins.
    const porCodigo = Object.fromEntries(body.map(({ Codigo, Valor }) => [Codigo, Valor]))
    const fila = datos.valoresComplementarios.find(
      ({ tipoEntidad, idEntidad }) => tipoEntidad === 'OrdenCarga' && idEntidad === Id,
    )
    // Codes not sent keep their stored values; a code sent with null overwrites its value.
    if (fila) Object.assign(fila.porCodigo, porCodigo)
    else datos.valoresComplementarios.push({ tipoEntidad: 'OrdenCarga', idEntidad: Id, porCodigo })
    return aceptada()
  }),

  get('/ImprimirOrdenDeCarga', ({ datos, numero }) => {
    cargaDe(datos, numero('idOrdenCarga')).impresiones++
    return aceptada()
  }),
  post<DocumentacionExpedicion>('/ImprimirDocumentoExpedicionCMR', ({ datos, body, numero }) => {
    const albaran = porId(datos.albaranesVenta, numero('idAlbaranVenta')) ?? rechazar('El albarán no existe.')
    // The document sent replaces the stored one whole, so the caller must send every field it
    // wants kept.
    albaran.cmr = body.DocumentacionExpedicionCMR
    albaran.impresiones++
    return aceptada()
  }),
]

export const procedimientosDocumentos: Procedimientos = {
  APPTILLORA_OrdenCargaPendienteEnOtroCentro({ datos, parametro }) {
    // An unknown load gives no lines, and so an empty answer rather than a refusal.
    const { idCentro, lineas = [] } = porId(datos.ordenesCarga, Number(parametro('idOrden'))) ?? {}
    // Finds unfinished loads of other centres that contain a line named by idRelacionada in this
    // load. The centre test also leaves out the load itself.
    return datos.ordenesCarga
      .filter(otra => otra.idCentro !== idCentro && otra.EstadoOrdenCarga !== EstadoOrdenCarga.Finalizada)
      .filter(otra => lineas.some(({ idRelacionada = 0 }) => porId(otra.lineas, idRelacionada)))
      .map(otra => comoOrdenCarga(datos, otra))
  },

  // One shared pallet is enough for a note to be listed.
  APPTILLORA_AlbaranesVentaXNumerosSerie: ({ datos, parametro }) =>
    datos.albaranesVenta
      .filter(({ idsPales }) => idsDe(parametro('idsNumerosSerie')).some(id => idsPales.includes(id)))
      .map(comoAlbaran),

  APPTILLORA_AlbaranesVentaXOrdenCarga: ({ datos, parametro }) =>
    datos.albaranesVenta
      .filter(({ idOrdenCarga }) => idOrdenCarga === Number(parametro('Id_OrdenCarga')))
      .map(comoAlbaran),

  // The answer is a list with one entry at most per matching Id, and is empty for an unknown note.
  APPTILLORA_DocumentoExpedicionCMRXAlbaran: ({ datos, parametro }) =>
    datos.albaranesVenta
      .filter(({ Id }) => Id === Number(parametro('Id_AlbaranVenta')))
      .map(({ Id, cmr }) => ({ Id_AlbaranVenta: Id, DocumentacionExpedicionCMR: cmr })),
}
