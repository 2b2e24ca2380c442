/*
 * Holds the customers of the demo with their countries, types and addresses, and the currencies,
 * vehicles and carriers that go with sales. The customers are built once, when the module loads,
 * from a helper whose defaults each entry can replace. After that one of them gets an extra
 * address that the helper cannot make, since it marks its addresses as meant for shipping.
 * `crearClientes` then puts everything into lists.
 */
import { TipoBloqueo } from '@tillora/common/enums'
import type { Transportista } from '@tillora/common/sales/expedicion'
import type { Pais, TipoCliente } from '@tillora/common/sujetos'
import type { Cliente, Direccion } from '../tipos'

/**
 * `satisfies` checks each country and still keeps the keys, so `PAISES.espana` is known to exist;
 * a plain `Record` annotation would lose that.
 */
export const PAISES = {
  espana: { Id: 1, Codigo: 'ES', NombreComun: 'España' },
  alemania: { Id: 2, Codigo: 'DE', NombreComun: 'Alemania' },
  francia: { Id: 3, Codigo: 'FR', NombreComun: 'Francia' },
  paisesBajos: { Id: 4, Codigo: 'NL', NombreComun: 'Países Bajos' },
  reinoUnido: { Id: 5, Codigo: 'GB', NombreComun: 'Reino Unido' },
} satisfies Record<string, Pais>

export const TIPOS_CLIENTE = {
  mayorista: { Id: 1, Codigo: 'MAY', Nombre: 'Mayorista' },
  cadena: { Id: 2, Codigo: 'CAD', Nombre: 'Cadena de tiendas' },
  industria: { Id: 3, Codigo: 'IND', Nombre: 'Industria' },
} satisfies Record<string, TipoCliente>

/** The first address is the default one for shipping. An address's id is the customer's followed by its place. */
export const cliente = (
  Id: number,
  Nombre: string,
  Alias: string | null,
  direcciones: [nombre: string, direccion: string][],
  resto?: Partial<Cliente>,
): Cliente => ({
  Id,
  Codigo: `${43000 + Id}`,
  Nombre,
  Alias,
  Direccion: direcciones[0]?.[1] ?? '',
  Sujeto: {
    Id: 1_000_000 + Id,
    NombreSujeto: Nombre,
    Direcciones: direcciones.map(([Nombre, Direccion], n): Direccion => ({
      Id: Id * 10 + n + 1,
      Nombre,
      Direccion,
      UsoDireccion: 'Envio',
      UsoDefecto: n === 0,
    })),
  },
  Pais: PAISES.espana,
  TipoCliente: TIPOS_CLIENTE.mayorista,
  Id_Divisa: 1,
  Bloqueos: [],
  ...resto,
})

const { alemania, francia, paisesBajos, reinoUnido } = PAISES
const { cadena, industria } = TIPOS_CLIENTE

/**
 * Address ids follow from the customer: the three of customer 4 are 41, 42 and 43, and an eleventh
 * would be 51, which belongs to customer 5. An entry without a last argument is a Spanish
 * wholesaler with currency 1 and no blocks. Customers 6, 7 and 8 each have a different kind of
 * block.
 */
export const CLIENTES = {
  llano: cliente(1, 'Frutas del Llano e Hijos, S.L.', null, [
    ['Puesto', 'Mercado central, nave 4, Zaragoza'],
  ]),
  grunhof: cliente(2, 'Grünhof Handels GmbH', 'GH Köln', [['Lager Köln', 'Am Großmarkt 12, Köln']], {
    Pais: alemania,
  }),
  midi: cliente(3, 'Halles du Midi SARL', null, [['Entrepôt', '18 avenue des Vergers, Perpignan']], {
    Pais: francia,
  }),
  duart: cliente(
    4,
    'Mercados Duart e Hijos, S.A.',
    null,
    [
      ['Plataforma de Alzira', 'Polígono El Pla, parcela 9, Alzira'],
      ['Plataforma de Elche', 'Parque empresarial, nave 21, Elche'],
      ['Tienda de Xàtiva', 'Avinguda de la Murta 40, Xàtiva'],
    ],
    { TipoCliente: cadena },
  ),
  zumos: cliente(5, 'Zumos La Safor, S.A.', null, [], { TipoCliente: industria, Id_Divisa: 0 }),
  northgate: cliente(6, 'Northgate Produce Ltd', null, [['Depot', '7 Orchard Way, Spalding']], {
    Pais: reinoUnido,
    Id_Divisa: 2,
    Bloqueos: [{ TipoBloqueo: TipoBloqueo.Aviso, Motivo: 'Necesita certificado fitosanitario.' }],
  }),
  polder: cliente(7, 'Polder Vers B.V.', null, [['Magazijn', 'Veilingweg 3, Barendrecht']], {
    Pais: paisesBajos,
    Bloqueos: [{ TipoBloqueo: TipoBloqueo.Bloqueo, Motivo: 'Ha superado su límite de riesgo.' }],
  }),
  roca: cliente(8, 'Fruterías Roca, C.B.', null, [['Tienda', 'Carrer Major 15, Sueca']], {
    Bloqueos: [{ TipoBloqueo: TipoBloqueo.FueraDeUso, Motivo: 'Cese de actividad.' }],
  }),
}

// Not for shipping, so that nothing proposes it.
CLIENTES.zumos.Sujeto.Direcciones.push({
  Id: 51,
  Nombre: 'Oficina',
  Direccion: 'Passeig de les Germanies 8, Gandia',
  UsoDireccion: 'Fiscal',
  UsoDefecto: false,
})

/**
 * `Sujeto` ids start from 2,000,000 for carriers and 1,000,000 for customers, so carrier 12 gets
 * 2000012 and the two ranges stay apart while ids are below a million.
 */
const transportista = (Id: number, NombreSujeto: string): Transportista & { Codigo: string } => ({
  Id,
  Codigo: `${Id}`,
  Sujeto: { Id: 2_000_000 + Id, NombreSujeto },
})

/**
 * The lists are new on each call, but the customers in them are the same objects. That is why the
 * extra address is added outside: in here, each call would push it again. Customer 5 has
 * `Id_Divisa` 0, which matches no row of `divisas`, so a lookup there must allow for finding
 * nothing.
 */
export const crearClientes = () => ({
  clientes: Object.values(CLIENTES),
  paises: Object.values<Pais>(PAISES),
  tiposCliente: Object.values<TipoCliente>(TIPOS_CLIENTE),
  divisas: [
    { Id: 1, Codigo: 'EUR', Nombre: 'Euro', Simbolo: '€' },
    { Id: 2, Codigo: 'GBP', Nombre: 'Libra esterlina', Simbolo: '£' },
  ],
  vehiculos: [
    { Id: 1, Matricula: '4821KLM', Descripcion: 'Tractora' },
    { Id: 2, Matricula: 'R7305BCD', Descripcion: 'Semirremolque frigorífico, 33 palés' },
    { Id: 3, Matricula: '9157JTR', Descripcion: 'Rígido frigorífico, 18 palés' },
  ],
  transportistas: [
    transportista(12, 'Frigoríficos del Xúquer, S.L.'),
    transportista(27, 'Transportes Bellver, S.A.'),
    transportista(112, 'Rutas de Levante, S. Coop.'),
  ],
})
