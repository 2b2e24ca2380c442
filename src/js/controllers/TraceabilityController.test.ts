/*
 * Runs all the traceability loads against a fake ERP and looks at what they leave in the store and
 * which toasts they raise. The cases cover the filtering of palletizing points, refused, failed
 * and empty replies, and a logout in between.
 */
import { beforeEach, expect, it } from 'vitest'
import { dropToasts, shownToasts } from '@/js/common/feedback/toasts'
import { endSession } from '@/js/common/session'
import { fakeErp } from '@/js/services/fakeErp'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { TraceabilityController } from './TraceabilityController'

const erp = fakeErp()
// Toasts live outside the stores, so one left by an earlier case would be counted.
beforeEach(dropToasts)

const aceptada = (carga: unknown) => ({ Valor: true, Mensaje: JSON.stringify(carga) })
/**
 * Drops the fields that are still null. An empty list is kept, as it is truthy.
 */
const filled = () =>
  Object.fromEntries(Object.entries(useTraceabilityStore().$state).filter(([, value]) => value))

async function load(answer: typeof erp.answer) {
  erp.answer = answer
  // Gives no promise to the test, hence the timer: it fires after the chains of settled promises
  // have run.
  TraceabilityController.Initialize()
  await new Promise(resolve => setTimeout(resolve))
  expect(erp.requests).toHaveLength(5)
}

const robot = { Id: 1, UsoEnIntegracion: true }
const mesa = { Id: 2, UsoEnIntegracion: false }

// The columns are the device, the points sent, those kept in the list of lines and those kept on
// the default line. Undefined vanishes in the JSON, so that line has no such field at all. Without
// points the list keeps null, while the default line gets an empty list.
it.each([
  ['no device', null, [mesa, robot], [mesa, robot], [mesa, robot]],
  ['a device', { Id: 1 }, [mesa, robot], [robot], [robot]],
  ['no word on its device', undefined, [mesa], [mesa], [mesa]],
  ['a device and no list of points', { Id: 1 }, null, null, []],
])(
  'keeps the points in use of a line with %s',
  async (_, DispositivoBaseDatos, PuntosDePaletizado, enLista, porDefecto) => {
    const linea = { DispositivoBaseDatos, PuntosDePaletizado }
    // The default line is a single object; the other requests get a list.
    await load(({ path }) => aceptada(path.includes('PorDefecto') ? linea : [linea]))
    const store = useTraceabilityStore()
    expect(store.lineasDeProduccion?.[0]?.PuntosDePaletizado).toEqual(enLista)
    expect(store.lineasDeProduccionDelUsuarioDefinidaEnERP?.PuntosDePaletizado).toEqual(porDefecto)
  },
)

// An empty text leaves four fields alone, but makes the list of container articles empty. Where
// all five loads fail, one toast is shown.
it.each([
  ['a refusal', () => ({ Valor: false, Mensaje: '[]' }), {}, 0],
  ['no reply', () => Promise.reject(new Error('offline')), {}, 1],
  ['a text that is no JSON', () => ({ Valor: true, Mensaje: 'Hecho' }), {}, 1],
  ['an empty text', () => ({ Valor: true, Mensaje: '' }), { articulosDeTipoEnvase: [] }, 0],
])('keeps what the store held after %s, and tells a failure once', async (_, answer, changed, toasts) => {
  const ubicacionesAlmacen = [{ Id: 1, Codigo: 'A', Nombre: 'Playa' }]
  useTraceabilityStore().ubicacionesAlmacen = ubicacionesAlmacen
  await load(answer)
  expect(filled()).toEqual({ ubicacionesAlmacen, ...changed })
  expect(shownToasts.value).toHaveLength(toasts)
})

it('fills nothing when the replies come after a logout', async () => {
  // Each answer ends the session after its own load has begun to watch it.
  await load(() => {
    endSession()
    return aceptada([])
  })
  expect(filled()).toEqual({})
})
