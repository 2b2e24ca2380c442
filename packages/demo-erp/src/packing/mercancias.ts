/*
 * Moves fruit on and off pallets while keeping product lines, container lines and gross weight in
 * step. `mercanciasDe` pairs each product line with its containers; `tomarEnvases` uses those
 * pairs to take goods off, and `volcarPale` turns what was taken into dump entries.
 * `anadirMercancias` goes the other way. Checks come before changes, so a refused request leaves
 * the pallet as it was.
 */
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { TipoEnvasadoElementoProduccion } from '@tillora/common/traceability/envasado'
import type { Partida } from '@tillora/common/traceability/partida'
import { FECHA_VACIA } from '@tillora/common/entidad'
import { rechazar } from '../route'
import { comprobarEnAlmacen, comprobarSinPunto, poner, tomar } from './almacen'
import { kilosPorEnvase, porId, redondear, siguienteId, sumar } from './buscar'
import { cargar, existenciasDe, pesar, pesoBrutoDe, taraDe, type Mercancia } from './existencias'
import { ahora } from './fechas'
import { crearPale } from './pales'
import { liberar } from './reservas'
import type { Casa } from './seeds'
import { ENVASES, PALETS } from './seeds/articulos'
import type { Pale, Volcado } from './tipos'
import { puntoVolcadoDe } from './volcados'

// Fruit by containers: a product line and its container line change together.

/** A full pallet in stock. */
export function crearPaleDe(
  casa: Casa,
  envasado: TipoEnvasadoElementoProduccion,
  Partida: Partida,
  resto?: Partial<Pale>,
) {
  const { Articulo: Producto, Envase, EnvasesPorPale: envases } = envasado
  const pale = crearPale(casa, { envasado, ...resto })
  // With 40 containers of 12.5 kilos the pallet gets 500. The order line is read from the finished
  // pallet, because `resto` may have set it and capacity can depend on it.
  const kilos = envases * kilosPorEnvase(casa, Producto.Id, Envase.Id, pale.idLineaPedido)
  cargar(casa, pale, envasado.Pale, [{ Producto, Envase, Partida, envases, kilos }])
  return pale
}

/** One for each product line, under its id. */
export const mercanciasDe = (pale: Pale) =>
  existenciasDe(pale, 'Producto').map(linea => {
    const { Id, Articulo: Producto, Partida, Cantidad: kilos, CantidadEnvases: envases = 0 } = linea
    // Containers belong to a product line when they share its batch.
    const suyas = existenciasDe(pale, 'Envase').filter(envase => envase.Partida?.Id === Partida?.Id)
    const siguiente = pale.Existencias[pale.Existencias.indexOf(linea) + 1]
    // A batch may have several container lines, so the one directly after the product line is
    // preferred; otherwise the first of the batch serves. Reordering `Existencias` can therefore
    // change the pairs.
    const lineaEnvase = suyas.find(envase => envase === siguiente) ?? suyas[0]
    const Envase = lineaEnvase?.Articulo ?? pale.envasado?.Envase ?? ENVASES.cajon
    return { Id, idLineaEnvase: lineaEnvase?.Id ?? 0, Producto, Envase, Partida, envases, kilos }
  })

/**
 * Net kilos plus the containers' tare, without the pallet: 40 containers of 1.5 kilos holding 500
 * weigh 560.
 */
const pesoDe = (casa: Casa, mercancias: Mercancia[]) =>
  sumar(mercancias, ({ Envase, envases, kilos }) => kilos + envases * taraDe(casa, Envase))

export interface Toma {
  /** Default: all that there are. */
  envases?: number
  /** Default: of any batch, in the order of the pallet's lines. */
  idPartida?: number
}

/** Takes containers off a pallet, with their share of the kilos. With the last of them the pallet leaves the stock. */
export function tomarEnvases(casa: Casa, pale: Pale, { envases, idPartida }: Toma = {}) {
  comprobarEnAlmacen(casa, pale)
  const candidatas = mercanciasDe(pale).filter(({ Partida }) => !idPartida || Partida?.Id === idPartida)
  const disponibles = sumar(candidatas, fila => fila.envases)
  // `??` keeps an explicit 0, which the next check refuses instead of taking everything.
  let faltan = envases ?? disponibles
  // Written as a negation so that NaN is refused as well. A pallet with no containers for the
  // chosen batch also ends here.
  if (!(faltan > 0)) rechazar('La cantidad de envases debe ser mayor que cero.')
  if (faltan > disponibles) rechazar(`El palé ${pale.NumeroSerie} solo tiene ${disponibles} envases.`)

  // Must be read before any line changes, since the new weight is the old one less what was taken.
  const pesoBruto = pesoBrutoDe(pale)
  const tomadas: Mercancia[] = []
  // Taking 50 from lines of 30 and 40 empties the first and takes 20 from the second, with half of
  // its kilos.
  for (const { Id, idLineaEnvase, ...fila } of candidatas) {
    const cuantos = Math.min(faltan, fila.envases)
    if (!cuantos) continue
    // Rounded so that a floating-point remainder does not count as containers still to be taken.
    faltan = redondear(faltan - cuantos)
    // The kilos recorded are those that `tomar` reports, not the computed share. A line without
    // kilos is not touched and gives 0.
    const kilos = fila.kilos && tomar(casa, Id, (fila.kilos * cuantos) / fila.envases).Cantidad
    // Looked up afresh, because two product lines can share one container line and an earlier
    // round may have reduced it. The `Math.min` below keeps the request within what is left.
    const lineaEnvase = porId(pale.Existencias, idLineaEnvase)
    if (lineaEnvase) tomar(casa, idLineaEnvase, Math.min(cuantos, lineaEnvase.Cantidad))
    tomadas.push({ ...fila, envases: cuantos, kilos })
  }

  if (existenciasDe(pale, 'Producto').length) pesar(pale, pesoBruto - pesoDe(casa, tomadas))
  else {
    // With no product left, the remaining lines go too, and the reservation is released so that no
    // order counts on an empty pallet.
    pale.Existencias = []
    liberar(casa, pale)
  }
  return tomadas
}

/** An empty pallet comes back into stock, on `tipoPale`. */
export function anadirMercancias(
  casa: Casa,
  pale: Pale,
  mercancias: Mercancia[],
  tipoPale: Articulo = pale.envasado?.Pale ?? PALETS.campo,
) {
  comprobarSinPunto(casa, pale)
  if (pale.expedido) rechazar(`El palé ${pale.NumeroSerie} ya se ha expedido.`)
  // `tipoPale` matters only here; a pallet with stock keeps the one it stands on.
  if (!pale.Existencias.length) return cargar(casa, pale, tipoPale, mercancias)

  const pesoBruto = pesoBrutoDe(pale)
  // Product and containers are added under the same batch, which is what `mercanciasDe` later
  // pairs them by.
  for (const { Producto, Envase, Partida, envases, kilos } of mercancias) {
    poner(casa, { Articulo: Producto, Partida, Cantidad: kilos, CantidadEnvases: envases }, pale)
    poner(casa, { Articulo: Envase, Partida, Cantidad: envases }, pale)
  }
  pesar(pale, pesoBruto + pesoDe(casa, mercancias))
}

/** Gives the new dump entries, one for each stock line that was touched. The line packs from them at once. */
export function volcarPale(casa: Casa, idPuntoVolcado: number, pale: Pale, toma?: Toma) {
  if (!puntoVolcadoDe(casa, idPuntoVolcado)) rechazar('El punto de volcado no existe.')
  // Looks at all the goods, even if `toma` names one batch. It must come before the taking, and it
  // is what allows `Partida!` below.
  if (mercanciasDe(pale).some(({ Partida }) => !Partida)) rechazar('El palé tiene mercancía sin partida.')
  const volcados = tomarEnvases(casa, pale, toma).map(({ Partida, Envase, envases, kilos }): Volcado => ({
    Id: siguienteId(casa),
    idPuntoVolcado,
    idPartida: Partida!.Id,
    idPale: pale.Id,
    idEnvase: Envase.Id,
    envases,
    kilos,
    FechaInicio: ahora(),
    FechaFin: FECHA_VACIA,
    Lote: null,
    fueraUso: false,
    pedidos: [],
  }))
  // The entries are added with `FECHA_VACIA` as their end.
  casa.volcados.push(...volcados)
  return volcados
}
