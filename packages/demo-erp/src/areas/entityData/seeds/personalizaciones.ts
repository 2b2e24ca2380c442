/*
 * Seeds the custom buttons, texts and analyses of the palletising form, and the empty log of
 * actions run. A row says where an operation appears and for which entities, and the operation
 * says what to show there. The log starts with the records and grows as buttons are run.
 */
import {
  TipoComponentePersonalizacion as Tipo,
  type OperacionPersonalizada,
} from '@tillora/common/personalizacion'

/**
 * A row applies when Formulario is equal and Componentes includes the component asked about.
 */
export interface Personalizacion {
  Formulario: string
  Componentes: string[]
  /** Without them it applies to every entity. */
  idsEntidad?: number[]
  operacion: OperacionPersonalizada
}

/**
 * Seeded buttons carry just the Codigo; IdEntidad is filled in when an entity is queried.
 */
export interface Accion {
  Codigo: string
  IdEntidad: number
}

const boton = (Codigo: string, Nombre: string, Icono: string): OperacionPersonalizada => ({
  TipoComponente: Tipo.Boton,
  Nombre,
  Icono,
  PreloaderBloqueante: true,
  AccionEjecucion: { Codigo },
})

/**
 * Each property becomes a column in the order written, so Brix comes before Zumo.
 */
const analisis = (Brix: string, Zumo: string): OperacionPersonalizada => ({
  TipoComponente: Tipo.Concatenacion,
  Nombre: 'Análisis de entrada',
  Valor: Object.entries({ Brix, Zumo }).map(([NombreColumna, Valor]) => ({ NombreColumna, Valor })),
})

const PEDIDOS = { Formulario: 'frmPaletizado', Componentes: ['PCTarjetaPlanificacion'] }
const PARTIDAS = {
  Formulario: 'frmPaletizado',
  Componentes: [
    'PCPartidasActivasYRecientesLineaSinAsociacionPedido',
    'PCPartidasActivasYRecientesLineaConAsociacionPedido',
  ],
}

/**
 * New arrays are made on each call, so actions logged in one set of records do not show up in
 * another.
 */
export const createPersonalizaciones = () => ({
  personalizaciones: [
    {
      ...PEDIDOS,
      idsEntidad: [112, 122, 142],
      operacion: boton('MATERIAL', 'Pedir material', 'trolley.svg'),
    },
    {
      ...PEDIDOS,
      idsEntidad: [121, 141],
      operacion: { TipoComponente: Tipo.Texto, Nombre: 'Destino', Valor: 'Exportación: etiqueta en alemán' },
    },
    { ...PARTIDAS, idsEntidad: [188], operacion: analisis('12,4', '47 %') },
    { ...PARTIDAS, idsEntidad: [190], operacion: analisis('11,2', '44 %') },
    { ...PARTIDAS, idsEntidad: [189], operacion: boton('CALIDAD', 'Avisar a calidad', 'fact_check.svg') },
  ] as Personalizacion[],
  /** What the buttons have run, oldest first. */
  accionesEjecutadas: [] as (Accion & { parametros: string[]; fecha: string })[],
})
