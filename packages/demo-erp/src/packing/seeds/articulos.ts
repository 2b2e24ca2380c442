/*
 * Holds the article catalogue of the demo as constants that other seeds can use directly. One
 * factory makes the articles, set up once for each of the three types, so that they share their
 * defaults. The constants refer to each other as objects, so each has to be declared before those
 * that use it. `crearArticulos` gathers them into lists and adds what the articles don't hold,
 * such as tares, capacities and crops, tied to them by `Id`.
 */
import type { Articulo, FamiliaArticulo, Marca } from '@tillora/common/traceability/articulo'

const citricos = { Id: 100, EsFiltroEnAsignacionPartidasOrigenTrazabilidad: false }
/**
 * The one upper family with the flag set, so `navelina`, `laneLate` and `generica` have it through
 * `FamiliaNivelSuperior` and the other fruit does not.
 */
const naranjas = { Id: 101, EsFiltroEnAsignacionPartidasOrigenTrazabilidad: true }
const limones = { Id: 102, EsFiltroEnAsignacionPartidasOrigenTrazabilidad: false }

/**
 * `satisfies` checks the entries but keeps their exact keys, so a mistyped family fails to
 * compile. `materiales` has no upper family, which readers of `FamiliaNivelSuperior` must allow
 * for.
 */
export const FAMILIAS = {
  navelina: { Id: 1, Codigo: 'NAV', Nombre: 'Naranja Navelina', FamiliaNivelSuperior: naranjas },
  laneLate: { Id: 2, Codigo: 'LAN', Nombre: 'Naranja Lane Late', FamiliaNivelSuperior: naranjas },
  clemenvilla: { Id: 3, Codigo: 'CLV', Nombre: 'Mandarina Clemenvilla', FamiliaNivelSuperior: citricos },
  limon: { Id: 4, Codigo: 'LIM', Nombre: 'Limón Verna', FamiliaNivelSuperior: limones },
  pomelo: { Id: 5, Codigo: 'POM', Nombre: 'Pomelo de importación', FamiliaNivelSuperior: citricos },
  generica: { Id: 6, Codigo: 'NAR', Nombre: 'Naranja (genérica)', FamiliaNivelSuperior: naranjas },
  materiales: { Id: 9, Codigo: 'MAT', Nombre: 'Envases y palés' },
} satisfies Record<string, FamiliaArticulo>

/**
 * Takes the type first, so that the helpers below can fix it. `resto` comes last and wins over the
 * defaults: products replace the family, containers the kilos. A `Nombre` in `resto` would not
 * reach `Descripcion`, which copies the argument.
 */
export const articulo =
  (TipoArticulo: 'Producto' | 'Envase' | 'Palet') =>
  (
    Id: number,
    Codigo: string,
    Nombre: string,
    DescripcionCorta: string,
    resto?: Partial<Articulo>,
  ): Articulo => ({
    Id,
    Codigo,
    Nombre,
    Descripcion: Nombre,
    DescripcionCorta,
    TipoArticulo,
    Familia: FAMILIAS.materiales,
    CantidadKilosPorEnvase: '',
    ...resto,
  })
export const producto = (
  Id: number,
  Codigo: string,
  Nombre: string,
  corto: string,
  Familia: FamiliaArticulo,
) => articulo('Producto')(Id, Codigo, Nombre, corto, { Familia })
export const envase = (Id: number, Codigo: string, Nombre: string, corto: string, kilos: number) =>
  articulo('Envase')(Id, Codigo, Nombre, corto, { CantidadKilosPorEnvase: kilos })
/**
 * Pallet types keep the defaults; their own weight is in `fichasEnvase`.
 */
const palet = articulo('Palet')

/**
 * These are families, although `PRODUCTOS` has some of the same keys: in `crearArticulos`,
 * `limon.Id` is 4, while `PRODUCTOS.limon.Id` is 105.
 */
const { navelina, laneLate, clemenvilla, limon, pomelo, generica } = FAMILIAS

/**
 * Products, containers and pallet types end up in one list, so an `Id` must be unique across the
 * three. 108 is taken by `MALLA_COMPUESTA`.
 */
export const PRODUCTOS = {
  laneLate: producto(101, 'LAN45', 'Naranja Lane Late cat. I cal. 4/5', 'Lane Late 4/5', laneLate),
  laneLateSegunda: producto(102, 'LAN78', 'Naranja Lane Late cat. II cal. 7/8', 'Lane Late 7/8', laneLate),
  navelina: producto(103, 'NAV67', 'Naranja Navelina cat. I cal. 6/7', 'Navelina 6/7', navelina),
  clemenvilla: producto(104, 'CLV1X', 'Mandarina Clemenvilla cat. I cal. 1X', 'Clemenvilla 1X', clemenvilla),
  limon: producto(105, 'LIM34', 'Limón Verna cat. I cal. 3/4', 'Limón Verna 3/4', limon),
  pomelo: producto(106, 'POM40', 'Pomelo Star Ruby cat. I cal. 40', 'Star Ruby 40', pomelo),
  zumo: producto(107, 'NARZU', 'Naranja de zumo', 'Naranja zumo', generica),
  laneLateCampo: producto(111, 'LANC', 'Naranja Lane Late de campo', 'Lane Late campo', laneLate),
  navelinaCampo: producto(112, 'NAVC', 'Naranja Navelina de campo', 'Navelina campo', navelina),
  clemenvillaCampo: producto(113, 'CLVC', 'Mandarina Clemenvilla de campo', 'Clemenvilla campo', clemenvilla),
  limonCampo: producto(114, 'LIMC', 'Limón Verna de campo', 'Limón campo', limon),
  pomeloGranel: producto(115, 'POMG', 'Pomelo Star Ruby a granel', 'Pomelo granel', pomelo),
}

export const ENVASES = {
  carton15: envase(201, 'C15', 'Caja cartón 15 kg 60×40 abierta', 'Cartón 15 kg', 15),
  carton10: envase(202, 'C10', 'Caja cartón 10 kg 40×30', 'Cartón 10 kg', 10),
  plegable: envase(203, 'PL12', 'Caja plegable con 6 mallas de 2 kg', 'Plegable 6×2 kg', 12),
  madera: envase(204, 'M11', 'Caja de madera 50×30', 'Madera 50×30', 11.3),
  cajon: envase(205, 'CAJ20', 'Cajón de campo 20 kg', 'Cajón 20 kg', 20),
  palot: envase(206, 'PALOT', 'Palot de campo 300 kg', 'Palot', 300),
}

export const PALETS = {
  europeo: palet(301, 'EU-01', 'Europalé 120×80', 'Europalé'),
  ingles: palet(302, 'IN-02', 'Palé inglés 120×100', 'Palé inglés'),
  expositor: palet(303, 'EX-03', 'Palé expositor 60×40', 'Expositor'),
  campo: palet(304, 'CA-04', 'Palé de campo', 'Palé de campo'),
}

/**
 * Uses the entries of `ENVASES` and `PRODUCTOS` themselves, so it has to come after both. As it is
 * not in `PRODUCTOS`, `crearArticulos` adds it by name.
 */
export const MALLA_COMPUESTA: Articulo = {
  ...producto(108, 'NAVM2', 'Naranja Navelina en malla de 2 kg', 'Navelina malla', navelina),
  Composicion: {
    Componentes: [
      { Componente: ENVASES.plegable },
      { Componente: PRODUCTOS.navelina, Orden: 2, Nombre: 'Naranja Navelina en malla de 2 kg' },
    ],
  },
}

export const MARCAS = {
  laVega: { Id: 1, Codigo: 'VEGA', Nombre: 'La Vega' },
  huertaLlana: { Id: 2, Codigo: 'HLL', Nombre: 'Huerta Llana' },
  solDeRibera: { Id: 3, Codigo: 'SOL', Nombre: 'Sol de Ribera' },
} satisfies Record<string, Marca>

/**
 * Each call makes new lists and new rows for capacities, tares and crops, but the articles,
 * families and brands are the shared constants. A change to one of those would show in every
 * result of this function.
 */
export const crearArticulos = () => ({
  familias: Object.values<FamiliaArticulo>(FAMILIAS),
  articulos: [
    ...Object.values(PRODUCTOS),
    MALLA_COMPUESTA,
    ...Object.values(ENVASES),
    ...Object.values(PALETS),
  ],
  marcas: Object.values<Marca>(MARCAS),
  /** Kilos per container where they differ from the container's own; `idLineaPedido` 0 holds for any order. */
  capacidades: [
    { idProducto: PRODUCTOS.clemenvilla.Id, idEnvase: ENVASES.carton10.Id, idLineaPedido: 0, kilos: 10.4 },
    { idProducto: PRODUCTOS.laneLate.Id, idEnvase: ENVASES.madera.Id, idLineaPedido: 0, kilos: 12.5 },
    { idProducto: PRODUCTOS.laneLate.Id, idEnvase: ENVASES.madera.Id, idLineaPedido: 611, kilos: 12.3 },
    { idProducto: PRODUCTOS.limonCampo.Id, idEnvase: ENVASES.cajon.Id, idLineaPedido: 0, kilos: 18.5 },
  ],
  /** What only the ERP knows of a container or pallet type; `etiquetas` are the worker labels per box. */
  fichasEnvase: [
    { idArticulo: ENVASES.carton15.Id, tara: 0.92, unidades: 60, etiquetas: 1, recoleccion: false },
    { idArticulo: ENVASES.carton10.Id, tara: 0.55, unidades: 72, etiquetas: 1, recoleccion: false },
    { idArticulo: ENVASES.plegable.Id, tara: 1.3, unidades: 6, etiquetas: 1, recoleccion: false },
    { idArticulo: ENVASES.madera.Id, tara: 1.1, unidades: 48, etiquetas: 2, recoleccion: false },
    { idArticulo: ENVASES.cajon.Id, tara: 1.8, unidades: 1, etiquetas: 1, recoleccion: true },
    { idArticulo: ENVASES.palot.Id, tara: 34, unidades: 1, etiquetas: 1, recoleccion: true },
    { idArticulo: PALETS.europeo.Id, tara: 25, unidades: 1, etiquetas: 0, recoleccion: false },
    { idArticulo: PALETS.ingles.Id, tara: 28, unidades: 1, etiquetas: 0, recoleccion: false },
    { idArticulo: PALETS.expositor.Id, tara: 5, unidades: 1, etiquetas: 0, recoleccion: false },
    { idArticulo: PALETS.campo.Id, tara: 22, unidades: 1, etiquetas: 0, recoleccion: true },
  ],
  cultivos: [
    { idFinca: 7, idFamilia: limon.Id },
    { idFinca: 7, idFamilia: navelina.Id },
  ],
  idsFamiliasImportacion: [pomelo.Id],
  /** Families whose products are sold under one name and packed from whichever variety has been dumped. */
  idsFamiliasGenericas: [generica.Id],
})
