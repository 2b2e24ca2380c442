/*
 * Supplies the custom buttons that the demo ERP adds to the app's palletizing form, and an empty
 * log for the actions that they run. Each entry joins a place, given as a form and its components,
 * with the operation to show there.
 */
import {
  TipoComponentePersonalizacion as Tipo,
  type OperacionPersonalizada,
} from '@tillora/common/personalizacion'

export interface Personalizacion {
  Formulario: string
  Componentes: string[]
  /** Without them it applies to every entity. */
  idsEntidad?: number[]
  operacion: OperacionPersonalizada
}

export interface Accion {
  Codigo: string
  IdEntidad: number
}

/**
 * `Codigo` ends up inside `AccionEjecucion`, so the first button below runs the action `MATERIAL`;
 * `Nombre` is only its caption.
 */
const boton = (Codigo: string, Nombre: string, Icono: string): OperacionPersonalizada => ({
  TipoComponente: Tipo.Boton,
  Nombre,
  Icono,
  PreloaderBloqueante: true,
  AccionEjecucion: { Codigo },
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
 * Both lists are made anew on each call, so what one data set logs does not show up in another.
 */
export const createPersonalizaciones = () => ({
  personalizaciones: [
    { ...PEDIDOS, operacion: boton('MATERIAL', 'Pedir material', 'trolley.svg') },
    { ...PARTIDAS, operacion: boton('CALIDAD', 'Avisar a calidad', 'fact_check.svg') },
  ] as Personalizacion[],
  /** What the buttons have run, oldest first. */
  accionesEjecutadas: [] as (Accion & { parametros: string[]; fecha: string })[],
})
