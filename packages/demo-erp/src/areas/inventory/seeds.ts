/*
 * Adds packing consumables to the data: articles, a shelf, two lots, loose stock, a loaded pallet
 * and a count still to be settled. A second function adds an aisle with many stock lines for
 * volume. Both append to the lists of the data they are given, and stock is placed through poner.
 */
import type { Articulo } from '@tillora/common/traceability/articulo'
import type { Datos } from '../../data'
import { poner } from '../../packing/almacen'
import { ahora } from '../../packing/fechas'
import { crearPale } from '../../packing/pales'
import { ubicacion } from '../../packing/seeds/ubicaciones'

const Familia = { Id: 53_001, Codigo: 'AUX', Nombre: 'Material auxiliar' }

/** Neither fruit, container nor pallet. */
const OTRO_TIPO = 3

const material = (Id: number, Codigo: string, Nombre: string, resto?: Partial<Articulo>): Articulo => ({
  Id,
  Codigo,
  Nombre,
  Familia,
  TipoArticulo: OTRO_TIPO,
  ...resto,
})

/**
 * Ids repeat across kinds of record: 53001 is at once the family, the wax, the shelf and the first
 * lot.
 */
const MATERIALES = {
  cera: material(53_001, 'CERA', 'Cera de abrillantado (litros)', {
    PrecisionCantidades: 3,
    PeticionLote: true,
  }),
  fleje: material(53_002, 'FLEJE', 'Fleje de 12 mm (bobinas)', { PrecisionCantidades: 0 }),
  cantonera: material(53_003, 'CANT', 'Cantonera de 2 m'),
  grapas: material(53_004, 'GRAPA', 'Grapas de cierre (paquetes)'),
  lector: material(53_005, 'LECTOR', 'Lector de mano', { PeticionNumeroSerie: true }),
  guantes: material(53_006, 'GUANTE', 'Guantes de nitrilo (paquetes)'),
  film: material(53_007, 'FILM', 'Film estirable (rollos)'),
}

export function sembrarMateriales(datos: Datos) {
  // The film is not taken out here because it gets no stock, though Object.values below still adds
  // it as an article.
  const { cera, fleje, cantonera, grapas, lector, guantes } = MATERIALES
  const estanteria = ubicacion(53_001, 'EST-1', 'Estantería de consumibles')
  const lotes = ['CE-2401', 'CE-2407'].map((Codigo, n) => ({ Id: 53_001 + n, Codigo }))
  datos.familias.push(Familia)
  datos.articulos.push(...Object.values(MATERIALES))
  datos.ubicaciones.push(estanteria)
  datos.lotes.push(...lotes.map(lote => ({ ...lote, idFamilia: Familia.Id })))

  // Since resto is spread last, a call can add a lot or a serial number to the stock line.
  const suelta = (Articulo: Articulo, Cantidad: number, resto = {}) =>
    poner(datos, { Articulo, Partida: null, Cantidad, ...resto }, estanteria)
  const { Id } = suelta(fleje, 48)
  suelta(cera, 412.5, { Lote: lotes[0] })
  suelta(cera, 1000, { Lote: lotes[1] })
  suelta(cantonera, 260)
  suelta(grapas, -5)
  suelta(lector, 1, { NumeroSerie: 'LM-0071' })
  // The count below records these 36 as existencias against 34 contado, so a difference of 2 is
  // waiting to be settled.
  suelta(guantes, 36)
  poner(
    datos,
    { Articulo: cantonera, Partida: null, Cantidad: 1200 },
    crearPale(datos, { Ubicacion: estanteria }),
  )

  // Counts are numbered apart from stock lines: this one has the id of another article's line.
  datos.recuentos.push({
    Id,
    dia: ahora().slice(0, 10),
    mercancia: { Articulo: guantes, Partida: null },
    idUbicacion: estanteria.Id,
    idPale: 0,
    existencias: 36,
    contado: 34,
    regularizado: false,
  })
}

/** A location with 500 stock lines. */
export function sembrarPasillo(datos: Datos) {
  const pasillo = ubicacion(530_000, 'PAS-9', 'Pasillo de etiquetas')
  datos.ubicaciones.push(pasillo)
  for (let n = 1; n <= 500; n++) {
    // The name is padded but the code is not: n = 7 gives ET7 and "Etiqueta modelo 007".
    // Quantities run from 101 to 600.
    const Articulo = material(530_000 + n, `ET${n}`, `Etiqueta modelo ${`${n}`.padStart(3, '0')}`)
    datos.articulos.push(Articulo)
    poner(datos, { Articulo, Partida: null, Cantidad: 100 + n }, pasillo)
  }
}
