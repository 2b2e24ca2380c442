/*
 * Enlarges a `Casa` to the volume of a whole season, with names, codes and ids worked out from a
 * row number. Master records come first, because the campaign picks its customers and locations
 * from the enlarged lists. For each of 5000 rows the campaign adds a batch, its dump and a
 * finished pallet; boxes and orders follow, and the first 200 order lines are planned at point 11.
 */
import type { Casa } from './'
import { cargar } from '../existencias'
import { haceMinutos } from '../fechas'
import { crearPale } from '../pales'
import { planificar } from '../planificacion'
import { envase, ENVASES, FAMILIAS, producto, PRODUCTOS } from './articulos'
import { cajasDe } from './cajas'
import { cliente } from './clientes'
import { confeccion, ENVASADOS } from './confecciones'
import { partida, volcar } from './partidas'
import { lineaPedido, pedido } from './pedidos'
import { trabajador } from './personal'
import { ubicacion } from './ubicaciones'

const FILAS = 5000
const APELLIDOS = ['Ferrer', 'Sanchis', 'Peris', 'Navarro', 'Climent', 'Soler', 'Blasco', 'Gimeno', 'Llopis']
const NEGOCIOS = ['Frutas', 'Mercados', 'Hortalizas', 'Distribuciones', 'Supermercados']
const VARIEDADES = [FAMILIAS.navelina, FAMILIAS.laneLate, FAMILIAS.clemenvilla, FAMILIAS.limon]

/**
 * Rows are numbered from 1, so a base of 10_000 gives ids from 10_001 on.
 */
const filas = <Row>(cuantas: number, fila: (n: number) => Row) =>
  Array.from({ length: cuantas }, (_, n) => fila(n + 1))
/**
 * Goes round the list by remainder: with four varieties, row 1 takes the second and row 4 the
 * first. The list must not be empty, or the result is undefined in spite of the `!`.
 */
const turno = <Item>(items: Item[], n: number) => items[n % items.length]!

function ampliarMaestros(casa: Casa) {
  const productos = filas(FILAS, n => {
    const familia = turno(VARIEDADES, n)
    return producto(
      10_000 + n,
      `${familia.Codigo}-${n}`,
      `${familia.Nombre} cal. ${(n % 9) + 1} ref. ${n}`,
      `${familia.Codigo} ${n}`,
      familia,
    )
  })
  // Container weights run from 2 to 19 kg: row 17 gives 19 and row 18 starts again at 2.
  casa.articulos.push(
    ...productos,
    ...filas(300, n =>
      envase(20_000 + n, `ENV-${n}`, `Caja ${(n % 18) + 2} kg modelo ${n}`, `Caja ${n}`, (n % 18) + 2),
    ),
  )
  casa.capacidades.push(
    ...productos.map(({ Id }) => ({
      idProducto: Id,
      idEnvase: ENVASES.carton10.Id,
      idLineaPedido: 0,
      kilos: 10.2,
    })),
  )
  // Ids start at 101, clear of the fixed locations 1 to 10. Fifty rows share a shelf: row 50 is
  // shelf 1, slot 1, and row 51 is shelf 2, slot 2.
  casa.ubicaciones.push(
    ...filas(FILAS, n =>
      ubicacion(100 + n, `E-${n}`, `Estantería ${Math.ceil(n / 50)}, hueco ${(n % 50) + 1}`),
    ),
  )
  casa.clientes.push(
    ...filas(FILAS, n =>
      cliente(100 + n, `${turno(NEGOCIOS, n)} ${turno(APELLIDOS, n)} ${n}, S.L.`, turno(APELLIDOS, n), [
        ['Almacén', `Camí Reial ${n}, Alzira`],
      ]),
    ),
  )
  // Here `n` is the index from `map` and starts at 0. Rows 0, 25, 50 and so on get no customer,
  // which makes 200 of the 5000 generic.
  casa.confecciones.push(
    ...productos.map((Articulo, n) =>
      confeccion(
        { ...ENVASADOS.laneLate, Id: 500_000 + n, Articulo },
        n % 25 ? turno(casa.clientes, n) : null,
      ),
    ),
  )
  casa.trabajadores.push(
    ...filas(500, n =>
      trabajador(100 + n, turno(['Carmen', 'Josep', 'Fátima', 'Andrei'], n), turno(APELLIDOS, n)),
    ),
  )
}

function ampliarCampana(casa: Casa) {
  // Counts down so that the oldest row comes first and `casa.pales` stays in order of making. Row
  // 5000 lies 226,440 minutes back and row 1 lies 1,485. A dump takes 40 minutes of each 45-minute
  // step, so 5 minutes are left before the next.
  for (let n = FILAS; n > 0; n--) {
    const minutos = 24 * 60 + n * 45
    const Partida = partida(10_000 + n, PRODUCTOS.laneLateCampo)
    casa.partidas.push(Partida)
    volcar(casa, [turno([11, 61], n), Partida.Numero, `${100_000 + n}`, 5000, minutos + 40, minutos])

    const envasado = ENVASADOS.laneLate
    const pale = crearPale(casa, {
      NumeroSerie: `${200_000 + n}`,
      FechaFabricacion: haceMinutos(minutos),
      Ubicacion: turno(casa.ubicaciones, n),
      idPunto: turno([11, 61], n),
      envasado,
    })
    cargar(casa, pale, envasado.Pale, [
      { Producto: envasado.Articulo, Envase: envasado.Envase, Partida, envases: 56, kilos: 840 },
    ])
  }
  casa.cajas.push(...cajasDe(ENVASADOS.laneLate, FILAS))

  const lineas = filas(FILAS, n =>
    lineaPedido(
      10_000 + n,
      pedido(10_000 + n, turno(casa.clientes, n), `${n}`),
      1,
      ENVASADOS.laneLate,
      (n % 12) + 1,
    ),
  )
  // The orders are taken from the lines themselves, so both lists share the same records.
  casa.pedidos.push(...lineas.map(({ PedidoVenta }) => PedidoVenta))
  casa.lineasPedido.push(...lineas)
  for (const { Id, pales } of lineas.slice(0, 200)) planificar(casa, 11, Id, pales)
}

/** A whole season of a big customer, before today's work. */
export function ampliar(casa: Casa) {
  ampliarMaestros(casa)
  ampliarCampana(casa)
}
