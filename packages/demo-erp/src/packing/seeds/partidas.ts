/*
 * Creates the fruit batches and the stock and dumps that come from them. `crearPartidas` supplies
 * the batch records, `volcar` records a dump together with the pallet it came from, and `recibir`
 * puts a field pallet in stock. `sembrarEntradas` uses both to lay out the day's intake, and needs
 * the batches to be in the casa first. A batch is written by its number in these calls and stored
 * by its id, which is 1000 lower.
 */
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Partida } from '@tillora/common/traceability/partida'
import { FECHA_VACIA } from '@tillora/common/entidad'
import type { Casa } from './'
import { partidaDe, siguienteId } from '../buscar'
import { cargar } from '../existencias'
import { haceMinutos, hoyHaceMinutos } from '../fechas'
import { crearPale } from '../pales'
import type { Volcado } from '../tipos'
import { ENVASES, PALETS, PRODUCTOS } from './articulos'
import { UBICACIONES } from './ubicaciones'

/**
 * The barcode is '20' and the number padded to eight digits: batch 1179 has Id 179 and barcode
 * '2000001179'.
 */
export const partida = (Numero: number, Articulo: Articulo): Partida => ({
  Id: Numero - 1000,
  Serie: 'P',
  Numero,
  IdentificadorUnicoCodigoDeBarras: `20${`${Numero}`.padStart(8, '0')}`,
  Articulo,
  IdEnvaseEntrada: ENVASES.cajon.Id,
})

const { laneLateCampo, navelinaCampo, clemenvillaCampo, limonCampo, pomeloGranel } = PRODUCTOS

/**
 * Ids run from 179 to 197, and the morning's work looks up 192, 193 and 197 by id. Batch 1197
 * holds a packed product instead of a field one, for the pre-graded pallet.
 */
export const crearPartidas = () => ({
  partidas: [
    partida(1179, clemenvillaCampo),
    partida(1180, navelinaCampo),
    partida(1181, laneLateCampo),
    partida(1182, laneLateCampo),
    partida(1183, pomeloGranel),
    partida(1184, pomeloGranel),
    partida(1185, navelinaCampo),
    partida(1186, laneLateCampo),
    partida(1187, laneLateCampo),
    partida(1188, clemenvillaCampo),
    partida(1189, navelinaCampo),
    partida(1190, laneLateCampo),
    partida(1191, limonCampo),
    partida(1192, laneLateCampo),
    partida(1193, clemenvillaCampo),
    partida(1194, laneLateCampo),
    partida(1195, limonCampo),
    partida(1196, navelinaCampo),
    partida(1197, PRODUCTOS.laneLate),
  ],
  tagsPartida: [{ tag: '5002', idPartida: 196 }],
})

/** `desde` and `hasta` are minutes ago; without `hasta` the dump is still active. */
export function volcar(
  casa: Casa,
  [idPuntoVolcado, numero, NumeroSerie, kilos, desde, hasta]: [
    number,
    number,
    string,
    number,
    number,
    number?,
  ],
  resto?: Partial<Volcado>,
) {
  // Dumps in a row with the same serial number share one pallet. Just the last pallet is compared,
  // so another pallet made in between would lead to a second record with that number.
  const anterior = casa.pales.at(-1)
  const pale =
    anterior?.NumeroSerie === NumeroSerie
      ? anterior
      : crearPale(casa, { NumeroSerie, FechaFabricacion: haceMinutos(desde + 900) })
  // Containers are reckoned at 19.5 kg and rounded, so 8415 kg gives 432. A missing `hasta`, or 0,
  // is stored as `FECHA_VACIA`. `resto` comes last and can replace any of these fields.
  casa.volcados.push({
    Id: siguienteId(casa),
    idPuntoVolcado,
    idPartida: numero - 1000,
    idPale: pale.Id,
    idEnvase: ENVASES.cajon.Id,
    envases: Math.round(kilos / 19.5),
    kilos,
    FechaInicio: hoyHaceMinutos(desde),
    FechaFin: hasta ? hoyHaceMinutos(hasta) : FECHA_VACIA,
    Lote: { Id: numero, Codigo: `LV-${numero}` },
    fueraUso: false,
    pedidos: [],
    ...resto,
  })
}

/** A field pallet of the batch, in stock. */
export function recibir(
  casa: Casa,
  NumeroSerie: string,
  numero: number,
  envases: number,
  tag: string | null = null,
) {
  // The batch record itself is needed here for its article, whereas `volcar` gets by with the
  // computed id.
  const Partida = partidaDe(casa, numero - 1000)
  const pale = crearPale(casa, {
    NumeroSerie,
    tag,
    Ubicacion: UBICACIONES.recepcion,
    FechaFabricacion: hoyHaceMinutos(200),
  })
  // Uses the same 19.5 kg per container as `volcar`: 36 containers weigh 702 kg.
  cargar(casa, pale, PALETS.campo, [
    { Producto: Partida.Articulo!, Envase: ENVASES.cajon, Partida, envases, kilos: envases * 19.5 },
  ])
  return pale
}

/**
 * At point 12 each finished dump ends as the next begins, at 215 and 140 minutes ago, and then two
 * batches are active at once.
 */
export function sembrarEntradas(casa: Casa) {
  volcar(casa, [12, 1179, '20001', 8415, 290, 215])
  volcar(casa, [12, 1180, '20002', 5230, 215, 140])
  volcar(casa, [11, 1186, '20003', 11900, 280, 150])
  volcar(casa, [12, 1189, '20004', 4870, 140])
  volcar(casa, [12, 1188, '20005', 7350, 135])
  volcar(casa, [11, 1187, '20006', 6240, 130])

  volcar(casa, [21, 1181, '20011', 780, 260, 120])
  // This call and the next name pallet 20012 and must stay together, so that batches 1183 and 1184
  // come from one pallet.
  volcar(casa, [21, 1183, '20012', 450, 110])
  volcar(casa, [21, 1184, '20012', 390, 105])
  volcar(casa, [21, 1182, '20013', 820, 100])
  volcar(casa, [21, 1185, '20014', 1640, 95])
  volcar(casa, [31, 1185, '20021', 5460, 180])

  // Ties the dump to the two order lines planned at point 51, whose dump point is the one with
  // `AsociarLineaPedido` set.
  volcar(casa, [51, 1190, '20031', 6120, 160], {
    pedidos: [511, 512].map(idLineaPedido => ({ idLineaPedido, fueraUso: false })),
  })
  volcar(casa, [51, 1191, '20032', 2950, 75])

  volcar(casa, [61, 1194, '20041', 3480, 270, 170])
  volcar(casa, [62, 1193, '20042', 4160, 165])
  volcar(casa, [62, 1192, '20043', 2340, 160])
  volcar(casa, [61, 1192, '20044', 3510, 155])

  recibir(casa, '21001', 1195, 36, '5001')
  recibir(casa, '21002', 1195, 28)
  recibir(casa, '21003', 1196, 36)
  recibir(casa, '21004', 1187, 32)
}
