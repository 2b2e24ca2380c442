/*
 * Wires the returnable packaging area into the demo: its seeds, routes, menu entry and the
 * procedures behind its searches. Orders and movements are both filtered through seBusca, which
 * compares day, account and account type as text, while accounts and articles go through the
 * shared filtrar.
 */
import type { CuentaInventarioRetornable } from '@tillora/common/sales/retornables'
import dayjs from 'dayjs'
import type { Area } from '../../area'
import { filtrar, type Llamada } from '../../procedure'
import { rutas } from './routes'
import { CUENTAS, RETORNABLES, sembrar, sembrarMovimiento } from './seeds'

export { records } from './records'

/** A record is listed under the day on which its goods move, not under its `Fecha`. */
const seBusca = ({ parametro }: Llamada, dia: dayjs.ConfigType, cuenta: CuentaInventarioRetornable | null) =>
  dayjs(dia).format('DD/MM/YYYY') === parametro('Fecha') &&
  ['', cuenta?.CodigoCuenta].includes(parametro('cuenta')) &&
  ['', `${cuenta?.TipoCuenta}`].includes(parametro('tipoCuenta'))

export const area: Area = {
  block: 51,
  seed: sembrar,
  seedLarge(datos) {
    // Adds 300 movements, all to the same account, for a long list.
    for (let n = 0; n < 300; n++) sembrarMovimiento(datos, CUENTAS.pool)
  },
  routes: rutas,
  procedures: {
    // An order's goods move the day after its date, so one with Fecha 5 March 2024 is found under
    // 06/03/2024.
    APPTILLORA_PedidosArticulosRetornablesXFechaXCuenta: llamada =>
      llamada.datos.pedidosRetornables.filter(pedido =>
        seBusca(llamada, dayjs(pedido.Fecha).add(1, 'day'), pedido.CuentaInventarioRetornable),
      ),
    // A movement already carries its departure date, so no day is added.
    APPTILLORA_MovimientosArticulosRetornablesXFechaXCuenta: llamada =>
      llamada.datos.movimientosRetornables.filter(movimiento =>
        seBusca(llamada, movimiento.FechaSalida, movimiento.CuentaInvenRetornable),
      ),
    // The text filter looks at code and name, then the type must match exactly. It is turned into
    // text because the parameter is compared as a string.
    APPTILLORA_CuentasInventarioRetornableXTipoCuentaXEmpresa: ({ datos, parametro }) =>
      filtrar(datos.cuentasRetornables, parametro('filtro'), cuenta => ({
        Codigo: cuenta.CodigoCuenta,
        Nombre: cuenta.NombreCuenta,
      })).filter(({ TipoCuenta }) => `${TipoCuenta}` === parametro('TipoCuenta')),
    // Articles come from the constant list, not from `datos`.
    APPTILLORA_ArticulosRetornablesXFiltroXTipoMovimientoXEmpresa: ({ parametro }) =>
      filtrar(RETORNABLES, parametro('filtro')),
  },
  menu: [
    {
      lugar: 330,
      Id: 10900,
      modulo: 7548,
      Formulario: '/commercialisation/returnableManagement/frmReturnableManagement',
      nombres: ['Envases retornables', 'Returnable packaging', 'Emballages consignés'],
    },
  ],
}
