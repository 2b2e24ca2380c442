/*
 * Checks how toPaleAPesar groups a pallet's lines by batch, pairs products with containers and
 * adds up the totals. Stock lines are built from short texts such as "P1@7", and the groups are
 * turned back into names joined by "+", so that each case can be compared as plain text.
 */
import type { Existencia } from '@tillora/common/traceability/pale'
import { expect, it } from 'vitest'
import { toPaleAPesar } from './paleAPesar'

const TYPES = { P: 'Producto', E: 'Envase', T: 'Palet' } as const

/** "P1@7" is product 1 of batch 7; E a container, T the pallet type. */
function linea(text: string, Cantidad = 1, PesoBruto = 0) {
  const [Nombre = '', partida] = text.split('@')
  const Articulo = { Nombre, TipoArticulo: TYPES[Nombre[0] as keyof typeof TYPES] }
  return { Articulo, Partida: partida ? { Id: Number(partida) } : null, Cantidad, PesoBruto } as Existencia
}
const pale = (Existencias: Existencia[]) =>
  toPaleAPesar({ Id: 1, NumeroSerie: '1', CodigoBarrasPale: '', Existencias })

// In the first case T1@3 is dropped before the batches are collected, so batch 9 of P1 comes ahead
// of batch 3.
it.each([
  ['batches keep the order of their first line', 'T1@3 P1@9 P2@3 E2@3 E1@9', [['P1+E1'], ['P2+E2']]],
  ['lines pair up by position', 'P1@7 P2@7 E2@7 E1@7', [['P1+E2', 'P2+E1']]],
  ['a line without partner stands alone', 'P1@7 P2@7 E1@7 E2@8', [['P1+E1', 'P2+'], ['+E2']]],
  ['lines without batch form one group', 'P1 P2@7 E1', [['P1+E1'], ['P2+']]],
])('%s', (_, lineas, groups) => {
  const { Existencias } = pale(lineas.split(' ').map(text => linea(text)))
  const name = (linea?: Existencia) => linea?.Articulo.Nombre ?? ''
  expect(
    Existencias.map(group => group.map(({ producto, envase }) => `${name(producto)}+${name(envase)}`)),
  ).toEqual(groups)
})

it('totals gross weights, net ones where there is none, and never the pallet type', () => {
  // P2 has no gross weight, so its 300.2 net is added to the 420.1 of P1. Container weights, such
  // as the 9 of E1, stay out of the sum.
  expect(
    pale([
      linea('P1', 400, 420.1),
      linea('P2', 300.2),
      linea('E1', 30, 9),
      linea('E2', 20),
      linea('T1', 1, 25),
    ]),
  ).toMatchObject({ pesoBrutoTotal: 720.3, numeroEnvasesTotal: 50 })
})
