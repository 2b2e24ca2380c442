/*
 * Checks the operations that the ERP can add to a screen: how they are drawn, how an action is
 * confirmed, run and reported, and which entity they belong to. Each test first registers
 * operations in the ERP data with add, then opens the test page, which loads them. Requests are
 * held, refused or cut off to fix the order of events, and the "Eventos" text tells how an action
 * ended.
 */
import type { Page } from '@playwright/test'
import type { OperacionPersonalizada } from '@tillora/common/personalizacion'
import { expect, test, type Erp } from '../fixtures'

const PAGE = '/test/CustomOperations'
const LOAD = '/ObtenerOperacionesPersonalizadasEntidad'
const RUN = '/EjecutarAccionPersonalizada'

const group = (page: Page, name = 'Punto') => page.getByRole('group', { name })
const button = (page: Page, name: string) => group(page).getByRole('button', { name })

/**
 * Registers one operation for a form component. It must run before the page loads its operations,
 * and the ids limit it to those entities. The cast lets a test give only the properties it is
 * about.
 */
function add(erp: Erp, operacion: object, idsEntidad?: number[], componente = 'PCSelectorPuntoPaletizado') {
  erp.datos.personalizaciones.push({
    Formulario: 'frmPaletizado',
    Componentes: [componente],
    idsEntidad,
    operacion: { Nombre: '', ...operacion } as OperacionPersonalizada,
  })
}
/**
 * Without ConfirmacionPreviaAccion the button asks before it runs; tests that want it to run at
 * once pass null for it.
 */
const boton = (Nombre: string, resto?: object) => ({
  TipoComponente: 0,
  Nombre,
  AccionEjecucion: { Codigo: Nombre },
  ...resto,
})
const texto = (Valor: string | null) => ({ TipoComponente: 1, Valor })

test('draws each kind of operation, as text', async ({ page, app, erp }) => {
  // One value for each rule: a date with a time is rewritten as 05/03/2024 14:07:09, a plain date
  // stays as it is, null drops the entry and 0 is kept.
  const pares = { FechaCarga: '2024-03-05T14:07:09', fecha: '2024-03-05', Vacía: null, Cajas: 0 }
  for (const operacion of [
    boton('Imprimir', { Icono: 'print.svg' }),
    boton('Cerrar', { Deshabilitado: 'True' }),
    boton('Abrir', { Valor: 'False' }),
    { ...texto('<b>Urgente</b>'), Estilos: 'color: rgb(200, 0, 0)' },
    texto(null),
    {
      TipoComponente: 2,
      Valor: [{ Dato: 'Brix', Valor: 11.5 }, { Dato: 'Acidez', Valor: null }, { Dato: 'Calibre' }],
    },
    {
      TipoComponente: 3,
      Valor: Object.entries(pares).map(([NombreColumna, Valor]) => ({ NombreColumna, Valor })),
    },
    { TipoComponente: 3, Valor: [{ NombreColumna: null, Valor: 'Suelto' }] },
    { TipoComponente: 4, Valor: 'Bandera' },
  ])
    add(erp, operacion)
  await app.open(PAGE)

  // The empty text and the operation of type 4 leave no trace here. Calibre, which has no Valor at
  // all, still shows its name, while Acidez with null is left out. The inner text follows the
  // layout, so separate blocks do not run together as they would in the text content.
  await expect(group(page)).toHaveText(
    'Imprimir Cerrar Abrir <b>Urgente</b> Brix 11.5 Calibre FechaCarga → 05/03/2024 14:07:09 fecha → 2024-03-05 Cajas → 0 → Suelto',
    { useInnerText: true },
  )
  await expect(page.getByText('Urgente')).toHaveCSS('color', 'rgb(200, 0, 0)')
  await expect(button(page, 'Cerrar')).toBeDisabled()
  await expect(button(page, 'Abrir')).toBeEnabled()
})

test('asks first, runs the action with its parameters and shows what came of it', async ({
  page,
  app,
  erp,
}) => {
  add(erp, boton('Limpiar', { PreloaderBloqueante: true }))
  await app.open(PAGE)
  await button(page, 'Limpiar').click()
  await app.answer('Cancelar')
  await expect(app.dialog).toBeHidden()

  // The run is held so that the state in between can be seen: the preloader is up, and going back
  // does not bring the button back or stop the action.
  const release = erp.hold({ path: RUN })
  await button(page, 'Limpiar').click()
  await app.answer('Continuar')
  await expect(app.preloader).toContainText('Limpiar')
  await app.pressBack()
  await expect(button(page, 'Limpiar')).toBeHidden()
  release()

  await expect(page.getByLabel('Eventos')).toHaveText('ok,end')
  await expect(group(page)).toContainText('Fecha del aviso')
  await expect(app.preloader).toBeHidden()
  // A single entry proves that the cancelled tap ran nothing. The parameters arrive as text.
  expect(erp.datos.accionesEjecutadas).toMatchObject([
    { Codigo: 'Limpiar', IdEntidad: 11, parametros: ['11', '5'] },
  ])
})

// A refusal is a normal reply with Valor false, the other case an HTTP error. Both must end in
// "ko,end" and a fresh load, so the button comes back.
for (const [name, fault, told] of [
  ['refused', { body: { Valor: false } }, 'No se ha podido ejecutar la operación.'],
  ['unanswered', { status: 500 }, 'El servidor ha respondido con un error (500).'],
] as const)
  test(`an action that is ${name} is told, and the list is loaded again`, async ({ page, app, erp }) => {
    add(erp, boton('Limpiar', { ConfirmacionPreviaAccion: null }))
    erp.fail({ path: RUN, ...fault })
    await app.open(PAGE)
    await button(page, 'Limpiar').click()

    await expect(app.toasts.locator('.is-stop')).toHaveText(told)
    await expect(page.getByLabel('Eventos')).toHaveText('ko,end')
    await expect(button(page, 'Limpiar')).toBeVisible()
    expect(erp.sent(LOAD).length).toBeGreaterThan(1)
  })

test('without a network an action keeps its button, and the next tap sends it', async ({
  page,
  app,
  erp,
}) => {
  add(erp, boton('Limpiar', { ConfirmacionPreviaAccion: null, PreloaderBloqueante: true }))
  await app.open(PAGE)
  // The operations must have arrived before the network goes, or there would be no button to tap.
  await expect(button(page, 'Limpiar')).toBeVisible()
  await page.context().setOffline(true)
  await button(page, 'Limpiar').click()
  await expect(app.toasts.locator('.is-stop')).toHaveText('No se ha enviado: no hay conexión.')
  await page.context().setOffline(false)
  await button(page, 'Limpiar').click()
  // The failed tap gives "ko" without "end", since nothing was sent; only the second tap completes
  // the cycle.
  await expect(page.getByLabel('Eventos')).toHaveText('ko,ok,end')
})

test('an action that hangs gives the buttons back after ten seconds', async ({ page, app, erp }) => {
  // The clock has to be replaced before the page opens, so that the page's own timers run on it.
  await page.clock.install()
  add(erp, boton('Limpiar', { ConfirmacionPreviaAccion: null }))
  const release = erp.hold({ path: RUN })
  await app.open(PAGE)
  await button(page, 'Limpiar').click()
  // Waits until the request is out; if time jumped earlier, the ten seconds might not have begun.
  await expect.poll(() => erp.sent(RUN)).toHaveLength(1)
  await page.clock.fastForward(10_000)
  await expect(button(page, 'Limpiar')).toBeVisible()
  // Giving the buttons back is not an outcome. The action is still open, and its late reply is
  // reported as usual.
  await expect(page.getByLabel('Eventos')).toHaveText('')
  release()
  await expect(page.getByLabel('Eventos')).toHaveText('ok,end')
})

test('shows the current entity whatever reply comes last, and nothing once inactive', async ({
  page,
  app,
  erp,
}) => {
  add(erp, texto('Del once'), [11])
  add(erp, texto('Del doce'), [12])
  // Only the first load is held, so the reply for entity 11 comes after the one for entity 12.
  const release = erp.hold({ path: LOAD, times: 1 })
  await app.open(PAGE)
  await expect.poll(() => erp.sent(LOAD)).toHaveLength(1)
  await page.getByRole('button', { name: 'Otro punto' }).click()
  await expect(group(page)).toHaveText('Del doce')

  // The listener is set before the release, since the event could otherwise pass unseen. Once the
  // old reply is in, the text is checked again.
  const late = page.waitForEvent('requestfinished', request => request.url().endsWith(LOAD))
  release()
  await late
  await expect(group(page)).toHaveText('Del doce')
  await page.getByRole('button', { name: 'Desactivar' }).click()
  await expect(group(page)).toHaveText('')
})

test('the cards of a list share one request, and each acts on its own entity', async ({ page, app, erp }) => {
  add(erp, boton('Pedir material'), [1, 2, 3], 'PCTarjetaPlanificacion')
  add(erp, texto('Etiqueta del cliente'), [2, 3], 'PCTarjetaPlanificacion')
  await app.open(PAGE)
  await expect(group(page, 'Pedido 1')).toHaveText('Pedir material')
  await expect(group(page, 'Pedido 2')).toHaveText(/Pedir material\s*Etiqueta del cliente/)
  await expect(group(page, 'Pedido 3')).toHaveText('Etiqueta del cliente')
  const consulta = {
    TipoEntidad: 1,
    Formulario: 'frmPaletizado',
    ComponenteDeAplicacion: 'PCTarjetaPlanificacion',
  }
  // One request carries the three entities in order; a request for each card would make this list
  // longer.
  expect(erp.sent(`${LOAD}Multiple`).map(({ body }) => body)).toEqual([
    [1, 2, 3].map(Id => ({ ...consulta, Entidad: { Id } })),
  ])
  expect(erp.sent(LOAD), 'the point is not customised, so it asks nothing').toEqual([])

  await group(page, 'Pedido 2').getByRole('button').click()
  await app.answer('Continuar')
  await expect(group(page, 'Pedido 2')).toContainText('Fecha del aviso')
  // The result shows only on the card that was tapped, although its neighbour has the same button.
  await expect(group(page, 'Pedido 1')).toHaveText('Pedir material')
})
