/*
 * Builds the attachment rows of orders and articles from a fixed table. An attachment holds either
 * a linked path or its own content in base64, and the other field is null. The same sheet may hang
 * from several entities, with a separate Id in each row.
 */
import type { DatoAdjunto } from '@tillora/common/traceability/datosEntidad'
import { pdf } from '../../../files/pdf'

type Archivo = Omit<DatoAdjunto, 'Id'>

/**
 * The files route knows a drawing by the last part of its path, so nombre has to be a key of
 * ARCHIVOS.
 */
const vinculado = (nombre: string, Texto: string | null): Archivo => ({
  Texto,
  Archivo: null,
  RutaImagenVinculada: `C:\\ERP\\wwwroot\\files\\adjuntos\\${nombre}`,
})

const montaje = vinculado('montaje del palé.png', 'Montaje del palé')
const ficha = vinculado('ficha.pdf', 'Ficha de confección')
/**
 * Its content travels inline, so the PDF is made once, when the module loads.
 */
const certificado: Archivo = {
  Texto: null,
  Archivo: pdf('Certificado de producción ecológica', ['Cítricos La Vega, S. Coop. V.']).toString('base64'),
  RutaImagenVinculada: null,
}

const ADJUNTOS: [tipoEntidad: string, idEntidad: number, archivo: Archivo][] = [
  ['PedidoVenta', 184, ficha],
  ['PedidoVenta', 184, vinculado('naranjas.png', 'Colocación en la caja')],
  ['PedidoVenta', 184, montaje],
  ['PedidoVenta', 190, vinculado('mandarinas.png', null)],
  ['PedidoVenta', 190, certificado],
  ['PedidoVenta', 201, montaje],
  ['Articulo', 101, vinculado('naranjas.png', 'Lane Late 4/5')],
  ['Articulo', 101, ficha],
  ['Articulo', 104, vinculado('mandarinas.png', 'Clemenvilla 1X')],
  ['Articulo', 105, vinculado('limones.png', 'Limón Verna 3/4')],
  ['Articulo', 52002, vinculado('naranjas.png', 'Sanguinelli 5/6')],
  ['Articulo', 52002, ficha],
]

/**
 * Id is the place in the table plus one: a row inserted in the middle renumbers those after it.
 */
export const createAdjuntos = () =>
  ADJUNTOS.map(([tipoEntidad, idEntidad, archivo], i) => ({ Id: i + 1, tipoEntidad, idEntidad, ...archivo }))
