import type { ArticuloReparacion } from '@tillora/common/reparaciones'
import type { Datos } from '../../data'
import { poner } from '../../packing/almacen'
import { siguienteId } from '../../packing/buscar'
import { enDias, haceMinutos } from '../../packing/fechas'
import { CLIENTES } from '../../packing/seeds/clientes'
import { linea } from '../../packing/seeds/lineas'
import { actividad, trabajador } from '../../packing/seeds/personal'
import { almacen, ubicacion } from '../../packing/seeds/ubicaciones'
import type { Consumo, NumeroSerie, ParteReparacion } from './tipos'

/** Neither pallet, container nor product, so that the packing screens do not offer it. */
const OTRO_TIPO = 3

/**
 * Ids are 56000 plus `n`, so each `n` must be unique here: 11 gives 56011. `resto` comes last and
 * can replace a default, and the cast covers the fields that are not filled in.
 */
const articulo = (n: number, Codigo: string, Nombre: string, resto?: Partial<ArticuloReparacion>) =>
  ({
    Id: 56_000 + n,
    Codigo,
    Nombre,
    TipoArticulo: OTRO_TIPO,
    PrecisionCantidades: 0,
    ...resto,
  }) as ArticuloReparacion

/**
 * The three articles with PeticionNumeroSerie are the ones that MAQUINAS uses as products.
 */
const calibrador = articulo(1, 'MQ-CE4', 'Calibrador electrónico de 4 vías', { PeticionNumeroSerie: true })
const enmalladora = articulo(2, 'MQ-EN2', 'Enmalladora automática', { PeticionNumeroSerie: true })
const flejadora = articulo(3, 'MQ-FL1', 'Flejadora vertical', { PeticionNumeroSerie: true })
const rodamiento = articulo(11, 'ROD-6204', 'Rodamiento 6204 estanco', {
  CodigosBarras: [{ Codigo: '8456000000116' }],
})
const correa = articulo(12, 'COR-T10', 'Correa dentada T10', { CodigosBarras: [{ Codigo: '8456000000123' }] })
/**
 * Pieces keep the default of 0 decimals. Oil and grease need some, as their stock below is 18.5
 * and 0.4.
 */
const aceite = articulo(13, 'ACE-H46', 'Aceite hidráulico (litros)', { PrecisionCantidades: 2 })
const grasa = articulo(14, 'GRA-AL', 'Grasa alimentaria (kilos)', { PrecisionCantidades: 1 })
const varios = articulo(15, 'VARIOS', 'Pequeño material', { TipoVarios: true })
/**
 * `consumo` recognises this article by object identity, so a copy with the same id would not count
 * as hours.
 */
export const HORAS = articulo(21, 'MO-HORA', 'Hora de técnico', { PrecisionCantidades: 2 })
export const DESPLAZAMIENTO = articulo(22, 'MO-DESP', 'Hora de desplazamiento', { PrecisionCantidades: 2 })

export const TALLER = almacen(56_001, 'TR', 'Taller de repuestos')
const furgoneta = almacen(56_002, 'F1', 'Furgoneta 1', { AlmacenMovil: true })
const estanteria = ubicacion(56_001, 'REP-1', 'Estantería de repuestos', TALLER)
const baul = ubicacion(56_002, 'FUR-1', 'Baúl de la furgoneta', furgoneta)

export const ACTIVIDADES = [
  actividad(56_001, 'Reparación de averías', 'Averías'),
  actividad(56_002, 'Revisión preventiva', 'Revisión'),
]

const andreu = trabajador(56_001, 'Andreu', 'Solbes')
const marta = trabajador(56_002, 'Marta', 'Boscà')
const quim = trabajador(56_003, 'Quim', 'Ribelles')
const irene = trabajador(56_004, 'Irene', 'Tormo')
const hassan = trabajador(56_005, 'Hassan', 'Idrissi')

const { llano, duart, zumos } = CLIENTES
/**
 * The position in this list fixes the machine id: the first is 56001 and the fifth 56005. The
 * parts below use those numbers directly, so a new machine belongs at the end.
 */
const MAQUINAS = [
  ['CE-20417', calibrador, llano],
  ['EN-7730', enmalladora, duart],
  ['FL-1185', flejadora, zumos],
  ['EN-7731', enmalladora, duart],
  ['FL-1202', flejadora, llano],
] as const

/**
 * A function, so that each call returns new arrays and new machine rows. Routes change them in
 * place, for example when a machine gets its customer, and one data set must not alter another.
 * The articles in InfoProducto are still shared.
 */
export const crearReparaciones = () => ({
  /** The user "operario" is no technician. */
  tecnicos: [{ usuario: 'demo', idTrabajador: andreu.Id }],
  puestosTrabajo: ['Mecánico', 'Electricista', 'Descanso'].map((Descripcion, n) => ({
    Id: 56_001 + n,
    Descripcion,
  })),
  numerosSerie: MAQUINAS.map(([NumeroSerie, InfoProducto, cliente], n): NumeroSerie => ({
    Id: 56_001 + n,
    NumeroSerie,
    InfoProducto,
    idCliente: cliente.Id,
    idAlmacen: TALLER.Id,
  })),
  partesReparacion: [] as ParteReparacion[],
})

/** R/5601 has the id 56001, and so on. */
export const parte = (Numero: number, resto: Partial<ParteReparacion>): ParteReparacion => ({
  Id: 50_400 + Numero,
  Numero,
  estado: resto.direccion ? 'calle' : 'taller',
  Fecha: enDias(0, '12:00'),
  FechaInicio: null,
  FechaFin: null,
  Prioridad: 2,
  idCliente: llano.Id,
  direccion: null,
  coordenadas: null,
  idMaquina: 56_001,
  idsTrabajador: [andreu.Id],
  idsAlmacen: [TALLER.Id, furgoneta.Id],
  idsLinea: resto.direccion ? [] : [56],
  observacionesOrden: '',
  observacionesParte: '',
  previstos: [],
  consumos: [],
  intervenciones: [],
  firma: null,
  requiereFirma: !!resto.direccion,
  albaran: null,
  ...resto,
})

function sembrarMaestros(datos: Datos) {
  // HORAS and DESPLAZAMIENTO are not added to the article list; code that needs them imports the
  // constants.
  datos.articulos.push(calibrador, enmalladora, flejadora, rodamiento, correa, aceite, grasa, varios)
  datos.almacenes.push(TALLER, furgoneta)
  datos.ubicaciones.push(estanteria, baul)
  datos.actividades.push(...ACTIVIDADES)
  datos.trabajadores.push(andreu, marta, quim, irene, hassan)
  // The id 56 is repeated in the defaults of `parte` and in `trabajo`, so all three have to change
  // together.
  datos.lineas.push(linea(56, 'Taller de mantenimiento', 'Taller', { PuntosDeVolcado: [] }))
  // The bearing is stocked in both places, 40 on the workshop shelf and 6 in the van, while oil
  // and grease are only in the van.
  for (const [Articulo, Cantidad, lugar] of [
    [rodamiento, 40, estanteria],
    [correa, 12, estanteria],
    [varios, 500, estanteria],
    [rodamiento, 6, baul],
    [aceite, 18.5, baul],
    [grasa, 0.4, baul],
  ] as const)
    poner(datos, { Articulo, Partida: null, Cantidad }, lugar)
}

export function sembrar(datos: Datos) {
  sembrarMaestros(datos)

  // Times are given in minutes before now. trabajo(marta, 150, 60) started 150 minutes ago and
  // ended 60 minutes ago, so it lasted 90. Without `hasta` the intervention stays open.
  const trabajo = ({ Id }: { Id: number }, desde: number, hasta?: number) => ({
    Id: siguienteId(datos),
    idTrabajador: Id,
    idPuesto: 56_001,
    idLinea: 56,
    tipo: 'trabajo' as const,
    inicio: haceMinutos(desde),
    fin: hasta ? haceMinutos(hasta) : null,
  })
  // Hours come from no store, hence the null; other articles are taken from the workshop. The part
  // id repeats the sum used in `parte`, 50400 + 5604 = 56004, and must stay in step with it.
  const consumo = (Numero: number, Articulo: ArticuloReparacion, Cantidad: number): Consumo => ({
    Id: siguienteId(datos),
    Articulo,
    Cantidad,
    Observaciones: '',
    Precio: 0,
    Almacen: Articulo === HORAS ? null : TALLER,
    Id_ParteProduccion: 50_400 + Numero,
  })
  // A finished part starts the day before it ends, and has two units of the spare part, 1.5 hours
  // and a valued delivery note without signature. The machine is the default 56001 unless the
  // caller overrides it, so 5608 and 5609 together form that machine's history.
  const terminado = (
    Numero: number,
    dias: number,
    observacionesOrden: string,
    repuesto: ArticuloReparacion,
  ) =>
    parte(Numero, {
      estado: 'finalizado',
      Fecha: enDias(dias, '12:00'),
      FechaInicio: enDias(dias - 1, '08:10'),
      FechaFin: enDias(dias, '09:40'),
      observacionesOrden,
      consumos: [consumo(Numero, repuesto, 2), consumo(Numero, HORAS, 1.5)],
      albaran: { Id: siguienteId(datos), valorado: true, firma: null, envios: [] },
    })
  // Shared by the parts under way. It sets no intervention, so each part adds its own.
  const enCurso = { estado: 'enCurso' as const, FechaInicio: haceMinutos(150) }

  // The set covers different situations. 5601 and 5602 have an address and wait as 'calle', while
  // 5603 waits in the workshop. 5604 is under way but its only intervention is closed, so nobody
  // is active in it. Hassan has open work in both 5606 and 5607, and a search in stored order
  // meets 5606 first.
  datos.partesReparacion.push(
    parte(5601, {
      Prioridad: 1,
      direccion: llano.Direccion,
      coordenadas: [41.6764, -0.8462],
      idsAlmacen: [furgoneta.Id],
      observacionesOrden: 'La vía 3 vibra y pesa de menos.',
      previstos: [
        { Almacen: furgoneta, Articulo: rodamiento, Cantidad: 2 },
        { Almacen: null, Articulo: HORAS, Cantidad: 1.5 },
      ],
    }),
    parte(5602, {
      idCliente: duart.Id,
      direccion: duart.Direccion,
      idMaquina: 56_002,
      idsTrabajador: [andreu.Id, marta.Id, quim.Id],
      observacionesOrden: 'Traslado y puesta en marcha. Preguntar por el encargado.',
    }),
    parte(5603, {
      Prioridad: 3,
      idCliente: zumos.Id,
      idMaquina: 56_003,
      observacionesOrden: 'No tensa el fleje.',
    }),
    parte(5604, {
      ...enCurso,
      idCliente: duart.Id,
      idMaquina: 56_004,
      idsTrabajador: [marta.Id, andreu.Id],
      idsAlmacen: [],
      idsLinea: [56, 1],
      observacionesOrden: 'Cambio de la grapadora.',
      intervenciones: [trabajo(marta, 150, 60)],
      consumos: [consumo(5604, correa, 1)],
    }),
    { ...terminado(5605, 0, 'Revisión anual.', correa), idMaquina: 56_005 },
    parte(5606, {
      ...enCurso,
      idMaquina: 56_005,
      idsTrabajador: [irene.Id, hassan.Id],
      observacionesOrden: 'Rebobinar el motor del cabezal.',
      intervenciones: [trabajo(irene, 150), trabajo(hassan, 90)],
    }),
    parte(5607, {
      ...enCurso,
      idCliente: zumos.Id,
      idMaquina: 56_003,
      idsTrabajador: [hassan.Id],
      observacionesOrden: 'Prueba de 24 horas en el banco.',
      intervenciones: [trabajo(hassan, 150)],
    }),
    terminado(5608, -40, 'Ruido en el eje de entrada.', rodamiento),
    terminado(5609, -200, 'Correa de la vía 1 rota.', correa),
  )
}
