/*
 * Answers the sales and transport lookups: clients, addresses, currencies, countries, orders,
 * carriers and vehicles. Nearly all pass through `filtrar`, and where a record has no suitable
 * code and name, a small function supplies the texts to search in. Addresses are kept inside the
 * clients, so both address procedures choose clients first and then share `direcciones`.
 */
import { filtrar, type Llamada, type Procedimientos } from '../../procedure'
import { below, get } from '../../route'
import type { Cliente, Direccion } from '../tipos'

/**
 * `Id:Norte` is turned into the text search `q:Norte`, while `Id:12` stays a search by id, since
 * the pattern needs a non-digit after the colon.
 */
const direcciones = (clientes: Cliente[], { parametro }: Llamada) =>
  filtrar<Direccion>(
    clientes.flatMap(({ Sujeto }) => Sujeto.Direcciones),
    parametro('filtro').replace(/^Id:(?=\D)/, 'q:'), // The transport document searches texts behind "Id:".
    ({ Nombre, Direccion }) => ({ Nombre: `${Nombre} ${Direccion}` }),
  )

/**
 * A vehicle is searched by its number plate as the code and its description as the name.
 */
export const rutasTransporte = below('/api/Comercializacion/Expediciones', [
  get('/Transportistas', ({ datos, query: { filtro = '' } }) =>
    filtrar(datos.transportistas, filtro, ({ Codigo, Sujeto }) => ({ Codigo, Nombre: Sujeto.NombreSujeto })),
  ),
  get('/Vehiculos', ({ datos, query: { filtro = '' } }) =>
    filtrar(datos.vehiculos, filtro, ({ Matricula, Descripcion }) => ({
      Codigo: Matricula,
      Nombre: Descripcion,
    })),
  ),
])

export const procedimientosVentas: Procedimientos = {
  APPTILLORA_ClientesXIdGrupoEmpresarial: ({ datos, parametro }) =>
    filtrar(datos.clientes, parametro('filtro')),
  APPTILLORA_TiposCliente: ({ datos, parametro }) => filtrar(datos.tiposCliente, parametro('filtro')),
  // The currencies ignore `filtro` and come complete.
  APPTILLORA_Divisas: ({ datos }) => datos.divisas,

  APPTILLORA_Paises: ({ datos, parametro }) =>
    filtrar(datos.paises, parametro('filtro'), ({ Codigo, NombreComun }) => ({
      Codigo,
      Nombre: NombreComun,
    })),

  APPTILLORA_DireccionesXidSujeto(llamada) {
    // This id belongs to the client's `Sujeto`, not to the client. Unlike `Id_Cliente` below, 0
    // does not mean everyone.
    const id = Number(llamada.parametro('idSujeto'))
    return direcciones(
      llamada.datos.clientes.filter(({ Sujeto }) => Sujeto.Id === id),
      llamada,
    )
  },

  APPTILLORA_Direcciones(llamada) {
    // An empty text becomes 0 and a text that is no number becomes NaN; both count as no client
    // chosen and give the addresses of all.
    const id = Number(llamada.parametro('Id_Cliente'))
    return direcciones(
      llamada.datos.clientes.filter(({ Id }) => !id || Id === id),
      llamada,
    )
  },

  // Series A and number 12 are found as `A/12`, and the name covers client and reference.
  APPTILLORA_PedidosVenta: ({ datos, parametro }) =>
    filtrar(datos.pedidos, parametro('filtro'), ({ Serie, Numero, Cliente, Referencia }) => ({
      Codigo: `${Serie}/${Numero}`,
      Nombre: `${Cliente.Nombre} ${Referencia}`,
    })),
}
