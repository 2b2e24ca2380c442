/*
 * Builds the fixed packing definitions of the demo data: which article goes in which container, on
 * which pallet, under which brand, and how many containers make a pallet. `envasado` makes the
 * plain record, `ENVASADOS` holds the shared ones that order lines and pallets refer to, and
 * `confeccion` recasts such a record as a confection for one customer or for none in particular.
 * `crearConfecciones` returns new arrays on each call, but the packing records inside its
 * templates are the shared ones.
 */
import type { Articulo, Marca } from '@tillora/common/traceability/articulo'
import type { Confeccion, TipoEnvasadoElementoProduccion } from '@tillora/common/traceability/envasado'
import type { Cliente } from '../tipos'
import { ENVASES, MALLA_COMPUESTA, MARCAS, PALETS, PRODUCTOS } from './articulos'
import { CLIENTES } from './clientes'

const { carton15, carton10, plegable, madera, cajon } = ENVASES
const { europeo, ingles, expositor, campo } = PALETS
const { laVega, huertaLlana, solDeRibera } = MARCAS

/**
 * `satisfies` checks the shape yet keeps the inferred return type, in which brand and pallet are
 * present; `confeccion` takes that type through `ReturnType`.
 */
export const envasado = (
  Id: number,
  Articulo: Articulo,
  Envase: Articulo,
  Pale: Articulo,
  Marca: Marca,
  EnvasesPorPale: number,
) => ({ Id, Articulo, Envase, Pale, Marca, EnvasesPorPale }) satisfies TipoEnvasadoElementoProduccion

/** The id is also the code of the confection, with which its box codes begin. */
export const ENVASADOS = {
  laneLate: envasado(4101, PRODUCTOS.laneLate, carton15, europeo, huertaLlana, 56),
  laneLateSegunda: envasado(4102, PRODUCTOS.laneLateSegunda, carton10, europeo, huertaLlana, 80),
  clemenvilla: envasado(4103, PRODUCTOS.clemenvilla, carton10, ingles, laVega, 96),
  navelina: envasado(4104, PRODUCTOS.navelina, plegable, europeo, solDeRibera, 60),
  limon: envasado(4105, PRODUCTOS.limon, carton10, europeo, laVega, 80),
  zumo: envasado(4106, PRODUCTOS.zumo, carton15, ingles, laVega, 70),
  malla: envasado(4107, MALLA_COMPUESTA, plegable, europeo, solDeRibera, 60),
  madera: envasado(4108, PRODUCTOS.laneLate, madera, europeo, laVega, 64),
  cajones: envasado(4109, PRODUCTOS.limonCampo, cajon, campo, laVega, 36),
  expositor: envasado(4201, PRODUCTOS.laneLate, madera, expositor, laVega, 6),
  pomelo: envasado(4202, PRODUCTOS.pomelo, carton15, expositor, solDeRibera, 6),
}

/**
 * Without a customer the confection is generic: `confeccion(ENVASADOS.limon)` gives Id 4105,
 * Codigo '4105', Cliente null and Generica true.
 */
export const confeccion = (
  { Id, Articulo, Envase, Pale, Marca, EnvasesPorPale }: ReturnType<typeof envasado>,
  Cliente: Cliente | null = null,
): Confeccion => ({
  Id,
  Codigo: `${Id}`,
  Nombre: `${Articulo.DescripcionCorta} · ${Envase.DescripcionCorta}`,
  Producto: Articulo,
  Envase,
  Palet: Pale,
  Marca,
  EnvasesPorPalet: EnvasesPorPale,
  Generica: !Cliente,
  Cliente,
})

/**
 * Point 62 has two templates, so `idPunto` does not identify a template; its `Id` does.
 */
export const crearConfecciones = () => ({
  confecciones: [
    confeccion(ENVASADOS.laneLate, CLIENTES.llano),
    confeccion(ENVASADOS.madera, CLIENTES.llano),
    confeccion(ENVASADOS.clemenvilla, CLIENTES.grunhof),
    confeccion(ENVASADOS.navelina, CLIENTES.midi),
    confeccion(ENVASADOS.laneLateSegunda, CLIENTES.duart),
    confeccion(ENVASADOS.limon),
    confeccion(ENVASADOS.zumo),
    confeccion(ENVASADOS.expositor),
  ],
  plantillas: [
    { Id: 1, idPunto: 61, TipoEnvasado: ENVASADOS.madera },
    { Id: 2, idPunto: 62, TipoEnvasado: ENVASADOS.laneLateSegunda },
    { Id: 3, idPunto: 63, TipoEnvasado: ENVASADOS.laneLate },
    { Id: 4, idPunto: 62, TipoEnvasado: ENVASADOS.clemenvilla },
  ],
})
