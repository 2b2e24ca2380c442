import { pdf } from '../../files/pdf'
import { png, type Color } from '../../files/png'

const FONDO: Color = [255, 255, 255]
const CARTON: Color = [196, 152, 100]
const MADERA: Color = [140, 98, 56]

/** A box seen from above, in rows of round fruit. */
const caja = (piel: Color, diametro: number) =>
  png(520, 400, (x, y) => {
    if (x < 20 || x >= 500 || y < 20 || y >= 380) return CARTON
    const desdeCentro = (v: number) => (((v - 20) % diametro) / diametro) * 2 - 1
    const [dx, dy] = [desdeCentro(x), desdeCentro(y)]
    if (Math.hypot(dx, dy) > 0.96) return [70, 48, 28]
    if (Math.hypot(dx + 0.2, dy + 0.25) < 0.08) return [46, 110, 50]
    const luz = 1 - 0.22 * Math.hypot(dx + 0.3, dy + 0.3) ** 2
    return piel.map(canal => Math.round(canal * luz)) as Color
  })

/** A pallet seen from the side, with its straps. */
const pale = () =>
  png(400, 400, (x, y) => {
    if (x < 80 || x >= 320 || y < 30 || y >= 380) return FONDO
    if (y >= 350) return y < 360 || y >= 374 || (x - 80) % 105 < 30 ? MADERA : FONDO
    if ((y - 30) % 80 >= 56 && (y - 30) % 80 < 61) return [28, 67, 227]
    return (y - 30) % 40 < 2 || (x - 80) % 119 < 2 ? MADERA : CARTON
  })

/** By their names below /files/adjuntos/. Each is drawn when it is asked for. */
export const ARCHIVOS = new Map([
  ['naranjas.png', () => caja([255, 143, 31], 120)],
  ['mandarinas.png', () => caja([250, 110, 20], 60)],
  ['limones.png', () => caja([250, 220, 50], 60)],
  ['montaje del palé.png', pale],
  [
    'ficha.pdf',
    () =>
      pdf('Ficha de confección', [
        'Fruta de categoría I, sin hojas.',
        'Cantoneras y cuatro flejes.',
        'Etiqueta en las dos caras cortas.',
        'Transporte a 6 °C.',
      ]),
  ],
])
