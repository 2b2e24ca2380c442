/*
 * Four queries for recently dumped batches, all with the same row type and a number of finished
 * batches to recover. They form two pairs, plain and with available kilos, and each pair can be
 * asked by production line or by palletizing point. Both ids are numbers, so the wrong variant
 * compiles and simply asks about something else.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type { PartidaEnPuntoDevolcado } from '@tillora/common/traceability/partida'
import { volcado } from '../resources'

export const callObtenerPartidasRecientesDeLaColaDeVolcado = (
  idLineaProduccion: number,
  cantidadPartidasFinalizadasRecuperar: number,
) =>
  volcado.get<Respuesta<PartidaEnPuntoDevolcado[]>>('/PartidasRecientesDeLaColaDeVolcado', {
    idLineaProduccion,
    cantidadPartidasFinalizadasRecuperar,
  })

/**
 * Same request as by line, with the palletizing point as its key.
 */
export const callObtenerPartidasRecientesDeLaColaDeVolcadoXPuntoPaletizado = (
  idPuntoPaletizado: number,
  cantidadPartidasFinalizadasRecuperar: number,
) =>
  volcado.get<Respuesta<PartidaEnPuntoDevolcado[]>>('/PartidasRecientesDeLaColaDeVolcadoXPuntoPaletizado', {
    idPuntoPaletizado,
    cantidadPartidasFinalizadasRecuperar,
  })

/**
 * The path does not mention it, but this variant is keyed by production line.
 */
export const callObtenerUltimasPartidasVolcadasConInformacionDeKilosDisponibles = (
  idLineaProduccion: number,
  cantidadPartidasFinalizadasRecuperar: number,
) =>
  volcado.get<Respuesta<PartidaEnPuntoDevolcado[]>>(
    '/UltimasPartidasVolcadasConInformacionDeKilosDisponibles',
    { idLineaProduccion, cantidadPartidasFinalizadasRecuperar },
  )

export const callObtenerUltimasPartidasVolcadasXPuntoPaletizadoConInformacionDeKilosDisponibles = (
  idPuntoPaletizado: number,
  cantidadPartidasFinalizadasRecuperar: number,
) =>
  volcado.get<Respuesta<PartidaEnPuntoDevolcado[]>>(
    '/UltimasPartidasVolcadasXPuntoPaletizadoConInformacionDeKilosDisponibles',
    { idPuntoPaletizado, cantidadPartidasFinalizadasRecuperar },
  )
