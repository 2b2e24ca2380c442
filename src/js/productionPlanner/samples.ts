import type { LineaProduccionPlanificador, Planification } from '@tillora/common/production/planificador'

// For unit tests.

/** Five pallets of the order line with the same id, for the customer, product and reference of that id too. */
export const order = (Id: number, rest?: Partial<Planification>): Planification => ({
  Id,
  IdPartesProduccionPrevistoSalidaPuntoPaletizado: 500 + Id,
  LineaPedidoVenta: {
    Id,
    Orden: 1,
    PedidoVenta: {
      Id,
      Serie: 'A',
      Numero: Id,
      Referencia: `R${Id}`,
      Cliente: { Id, Codigo: '', Nombre: 'Ebro' },
    },
  },
  Producto: { Id, Codigo: '', Nombre: '' },
  CantidadPalet: 5,
  CantidadEnvasesPorPalet: 40,
  NumeroEnvases: 190,
  UnidadesPorEnvase: 2,
  Cantidad: 380,
  PesoBruto: 1100,
  PesoNeto: 1000,
  ...rest,
})

/** A point's id is that of its line followed by one digit. */
export function at(pointId: number, partId = 0): Partial<Planification> {
  const line = { Id: Math.floor(pointId / 10), Codigo: '', Nombre: '' }
  return {
    PuntoPaletizado: { Id: pointId, LineaProduccion: line },
    ParteProduccionPrevistoSalida: { Id: partId, LugarProduccion: line },
  }
}

/** With two points, the first of which holds the planifications. */
export const line = (Id: number, Planificaciones?: Planification[], warehouseId = 1) =>
  ({
    Id,
    Almacen: { Id: warehouseId },
    PuntosDePaletizado: [{ Id: Id * 10 + 1, Planificaciones }, { Id: Id * 10 + 2 }],
  }) as LineaProduccionPlanificador
