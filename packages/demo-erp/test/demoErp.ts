/*
 * Lets tests call the app's own service wrappers against a demo ERP in the same process. A
 * wrapper's request reaches client.answer, which passes it to the Hono app and returns the JSON.
 * The helpers below check the envelope and unwrap the payload.
 */
import { cargaDe, type Respuesta } from '@tillora/common/respuesta'
import { createDemoErp } from '@tillora/demo-erp/server'
import { beforeEach, expect } from 'vitest'
import { fakeErp } from '@/js/services/fakeErp'
import { callObtenePalePorNumeroDeSerie } from '@/js/services/traceability/paletizado/pales'
import { callObtenerPedidosPlanificadosPuntoDePaletizado } from '@/js/services/traceability/paletizado/pedidos'
import { callObtenerUltimasPartidasVolcadasXPuntoPaletizadoConInformacionDeKilosDisponibles as callPartidas } from '@/js/services/traceability/volcado/partidasRecientes'

/** Leads the app's wrappers to a fresh stand-in in each test. */
export function demoErp() {
  // Call demoErp while the test file loads, not inside a test, because it registers a beforeEach.
  const erp = createDemoErp()
  const client = fakeErp()
  beforeEach(() => {
    erp.reset('demo')
    client.answer = async ({ method, path, query, body }) => {
      // Set again at each request, so the token holds whatever a test did to the sessions.
      erp.datos.sesiones = [{ token: 'token', usuario: 'demo' }]
      // A missing body stays undefined, as a GET request may not carry one.
      const init = { method, headers: { authorization: 'token' }, body: JSON.stringify(body) }
      const response = await erp.app.request(`${path}?${new URLSearchParams(query)}`, init)
      // Refusals have status 200 and pass; an unknown path or token fails here, with the path in
      // the message.
      expect(response.status, path).toBe(200)
      return response.json()
    }
  })
  return erp
}

export async function accepted<Reply extends Respuesta>(call: Promise<Reply>) {
  const reply = await call
  expect(reply.Valor, reply.Mensaje ?? '').toBe(true)
  return reply
}

export const payload = async <Carga>(call: Promise<Respuesta<Carga>>) => cargaDe(await accepted(call))!

export const pedidosEn = (idPunto: number) =>
  payload(callObtenerPedidosPlanificadosPuntoDePaletizado(idPunto))

export const leerPale = (numeroSerie: string) =>
  payload(callObtenePalePorNumeroDeSerie(numeroSerie, true, true, true))

export const existenciasDe = async (numeroSerie: string) =>
  (await leerPale(numeroSerie)).Existencias.map(({ Articulo, Cantidad, Partida }) => [
    Articulo.TipoArticulo,
    Cantidad,
    Partida?.Numero,
  ])

/**
 * The batch must be among the 20 asked for, or the result is undefined at run time.
 */
export const partidaEn = async (idPunto: number, numero: number) =>
  (await payload(callPartidas(idPunto, 20))).find(({ Partida }) => Partida?.Numero === numero)!
