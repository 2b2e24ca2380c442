/*
 * End-to-end tests of the sign-in by password and by NFC card: the requests it makes, what it
 * stores, and what the user is told when a part fails. Each test starts on a loaded form with one
 * module allowed, then bends the fake ERP by failing, holding or rewriting answers. Counts of the
 * requests sent show what is fetched again, and reading the browser's storage shows what one user
 * leaves to the next. A failed authentication, environment or permission request stops the
 * sign-in, while customisations, parameters and lines may fail and be fetched later.
 */
import type { Fault } from '@tillora/demo-erp/faults'
import { expect, test } from '../fixtures'
import { leaveHanging } from '../support/leaveHanging'
import { searchField } from '../support/searchField'
import { PALETIZADO, signInForm, signOut, stored } from '../support/signInForm'

const AUTHENTICATE = '/Authenticate'
const ENVIRONMENT = '/ObtenerEntornoUsuario'
const PROCESSES = '/ObtenerProcesosAccesibles'
const LOCATIONS = '/Ubicaciones/Ubicaciones'
const LINES = 'APPTILLORA_UsuarioLineaProduccionXUsuario'

test.beforeEach(async ({ page, erp }) => {
  // One module keeps the start small and known. Tests that need another set of permissions fail or
  // hold the processes request themselves.
  erp.datos.procesos = [PALETIZADO]
  await page.goto('/')
  await signInForm(page).cardHint.waitFor()
})

test('signs in by password, stays in over a reload, and leaves no secret behind', async ({
  page,
  app,
  erp,
}) => {
  const said: string[] = []
  page.on('console', message => said.push(message.text()))
  // The password must differ from the user name, which is rightly found in storage. Otherwise the
  // search for leaks at the end could not tell the two apart.
  erp.datos.usuarios[0]!.Clave = 's3creta'
  const form = signInForm(page)

  await expect(form.user).toBeFocused()
  await expect(page.getByRole('button', { name: 'Entrar' })).toHaveClass(/disabled/)
  // The line break acts as Enter and moves on to the password field, so the rest of the text lands
  // there. The blank after the name must be dropped, as the analytics calls below expect plain
  // "demo".
  await page.keyboard.type('demo \ns3creta') // Tablets' keyboards add the blank.
  await page.getByText('Mostrar contraseña').click()
  await expect(form.password).toHaveAttribute('type', 'text')
  await page.getByRole('button', { name: 'Entrar' }).click()

  await expect(app.screen).toContainText('Control de Producción')
  await expect.poll(() => erp.sent(LOCATIONS)).toHaveLength(1)
  expect(erp.sent(PROCESSES)[0]?.query).toEqual({ tipoAplicacionCliente: '5', idioma: 'es-ES' })
  expect(await app.deviceCalls('analytics')).toEqual([
    'user DEMO-1',
    'property companyID DEMO',
    'property companyName Cítricos La Vega',
    'property username demo',
    'screen Login',
    'event Login {"content_type":"Events","item_id":"Login"}',
  ])

  // With the list emptied, the last request is sure to come from after the reload, so its token
  // was kept somewhere other than the two storages searched below.
  erp.requests = []
  await page.reload()
  await app.screen.getByText('Paletizar').click()
  const { token } = erp.datos.sesiones[0]!
  await expect.poll(() => erp.requests.at(-1)?.headers.authorization).toBe(token)
  const readable = await page.evaluate(() => JSON.stringify([localStorage, sessionStorage]))
  // Searches both storages and all console text since the start for the token or the password.
  expect(readable + said.join()).not.toMatch(new RegExp(`${token}|s3creta`))
})

test('tells why a sign-in failed, and keeps what was typed', async ({ page, app, erp }) => {
  const form = signInForm(page)
  // Each case pairs a fault with a part of its message. The first six break the authentication
  // itself, by status, by lost reply or by body. The last two let it pass and break a later
  // request, which must stop the sign-in as well.
  const cases: [Fault, string][] = [
    [{ path: AUTHENTICATE, status: 401 }, 'Usuario o contraseña incorrectos'],
    [{ path: AUTHENTICATE, status: 503 }, 'no está disponible'],
    [{ path: AUTHENTICATE, body: '<!doctype html>' }, 'No se ha podido iniciar sesión'],
    [{ path: AUTHENTICATE, status: 504 }, 'ha tardado demasiado'],
    [{ path: AUTHENTICATE, afterWork: true }, 'No hay conexión'],
    [{ path: AUTHENTICATE, body: { Valor: false } }, 'No se ha podido iniciar sesión'],
    [{ path: ENVIRONMENT, body: {} }, 'el entorno de trabajo'],
    [{ path: PROCESSES, status: 500 }, 'los permisos'],
  ]
  for (const [fault, message] of cases) {
    // Each fault is used up by one request, so it cannot spill over into the next case.
    erp.fail({ ...fault, times: 1 })
    await form.submit()
    // Toasts of earlier cases may still be on screen, so only the newest is compared.
    await expect(app.toasts.locator('div').last()).toContainText(message)
    await expect(app.preloader).toBeHidden()
    await expect(form.password).toHaveValue('demo')
  }
  await form.password.press('Enter')
  await expect(app.screen).toBeVisible()
})

test('goes on without customisations, parameters and lines, says so once, and starts no module that the user lacks', async ({
  page,
  app,
  erp,
}) => {
  // An answer without processes lets the sign-in go on with no modules, unlike the status 500 in
  // the test above, which stops it.
  erp.fail({ path: PROCESSES, body: {} })
  erp.fail({ path: '/ObtenerOperacionesPersonalizadas', status: 500 })
  erp.fail({ path: '/GetConfigurationParameters', status: 500 })
  erp.fail({ procedure: LINES, status: 500 })
  await app.open('/')

  // The text is compared as a whole, so three failed requests must end in a single message.
  await expect(app.toasts).toHaveText(
    'No se ha podido cargar toda la configuración: pueden faltar líneas, pesos u opciones.',
  )
  await expect(page.locator('.feedback-backdrop')).toBeHidden()
  expect(erp.sent(LOCATIONS)).toEqual([])
})

test('what failed at the sign-in comes when a page is opened, also after a restart', async ({
  page,
  app,
  erp,
}) => {
  const parts = ['/ObtenerOperacionesPersonalizadas', '/GetConfigurationParameters', LINES, LOCATIONS]
  // Gives the number of requests per part, in the order of the list: [1, 1, 1, 1] after the failed
  // sign-in, and [2, 2, 2, 2] once a page has asked for them again.
  const countOf = () => parts.map(name => erp.sent(name).length)
  for (const name of parts)
    erp.fail({ [name[0] === '/' ? 'path' : 'procedure']: name, status: 500, times: 1 })
  await app.open('/')
  await expect.poll(countOf).toEqual([1, 1, 1, 1])

  await page.reload()
  await app.open('/production/traceability/frmKiloRecord')
  await expect.poll(countOf).toEqual([2, 2, 2, 2])
  await searchField(app.screen, 'Línea de producción').search('Exprimidora')
  await expect(app.screen).toContainText('P/4512')
  await app.open('/test/Feedback')
  // Opening one more page must not ask a third time, now that all four have succeeded.
  expect(countOf()).toEqual([2, 2, 2, 2])
})

test('a line that has not come yet is not said to be missing', async ({ page, app, erp }) => {
  // The request for lines stays unanswered until release(), so the search below meets a list that
  // is still on its way.
  const release = erp.hold({ procedure: LINES })
  await signInForm(page).submit()
  await expect(app.screen).toBeVisible()
  await app.open('/production/traceability/frmKiloRecord')
  const linea = searchField(app.screen, 'Línea de producción')
  await linea.search('Exprimidora')
  await expect(app.toasts).toHaveText('Esta lista aún está vacía. Pruebe otra vez en unos segundos.')
  release()
  await linea.input.clear()
  await linea.pick('Exprimidora')
  await expect(app.screen).toContainText('P/4512')
})

test('who waits no more for the parameters still gets lines and weights', async ({ page, app, erp }) => {
  await page.clock.install()
  const release = await leaveHanging(
    { page, app, erp },
    { path: '/GetConfigurationParameters' },
    async () => {
      await signInForm(page).submit()
      await expect(app.preloader).toContainText('parámetros')
    },
  )
  // The parameters are still unanswered here, so the lines and the locations, asked for once each,
  // cannot have waited for them.
  await expect.poll(() => [LINES, LOCATIONS].map(name => erp.sent(name).length)).toEqual([1, 1])
  release()
})

test('the ERP can force the information bar on, also where it has few modules', async ({ page, app }) => {
  // The setting starts as false, so the true found below must have come with the sign-in.
  app.preset({ settings: { 'BarraInformacion.MostrarBarra': false } })
  await app.open('/')
  expect((await stored(page, 'localSettings'))['BarraInformacion.MostrarBarra']).toBe(true)
})

test('a card signs in with the user and token that the ERP gives, and with nothing less', async ({
  page,
  app,
  erp,
}) => {
  const form = signInForm(page)
  // Three ways to fall short: a refusal, a user without a token, and a message that is not JSON.
  const replies = [
    { Valor: false, Mensaje: 'La tarjeta no es de ningún usuario.' },
    { Valor: true, Mensaje: '{"Usuario":"demo"}' },
    { Valor: true, Mensaje: 'Hola' },
  ]
  for (const body of replies) {
    erp.fail({ path: '/LoginNFC', body, times: 1 })
    // A half-typed password shows that a failed card empties the field, whereas a failed sign-in
    // by password keeps it.
    await form.password.fill('a medias')
    await app.holdTag(1001)
    await expect(app.dialog).toContainText('No se ha podido entrar con la tarjeta')
    await expect(form.password).toHaveValue('')
  }

  await app.holdTag(1002)
  await expect(app.screen).toBeVisible()
  await expect(app.dialog).toBeHidden()
  expect((await stored(page, 'appConfig')).userLoginData.UserName).toBe('operario')
})

test('a second card waits for the first, or takes its place once the user has stopped waiting', async ({
  page,
  app,
  erp,
}) => {
  // Holds the first card's permissions, and will answer them late with an empty list. The second
  // card's request is not held, as the fault serves only once.
  const release = erp.hold({ path: PROCESSES, times: 1, body: [] })
  await app.holdTag(1001)
  await expect.poll(() => erp.sent(PROCESSES)).toHaveLength(1)
  // This card comes while the first is being signed in and is ignored. Going back ends that wait,
  // so the same card is accepted the next time.
  await app.holdTag(1002)
  await app.pressBack()
  await app.holdTag(1002)
  await expect(app.screen).toBeVisible()

  // The wait must begin before release(), or the late reply could finish unnoticed.
  const lateReply = page.waitForEvent('requestfinished', request => request.url().includes(PROCESSES))
  release()
  await lateReply
  await app.open('/test/Feedback')
  // Three cards were held but two requests sent: one for 1001 and one for the second try of 1002.
  expect(erp.sent('/LoginNFC')).toHaveLength(2)
  // The late empty list belongs to the first card and must not replace the process of operario.
  expect(await stored(page, 'appConfig')).toMatchObject({
    userLoginData: { UserName: 'operario' },
    userAccesivility: [{ Id: 7529 }],
  })
})

test('the next user meets nothing of the one who signed out', async ({ page, app, erp }) => {
  app.preset({ settings: { 'ConfiguracionesInternas.AccesoHabilitado': true } })
  await app.open('/')
  await app.setParams({ AlertaSonoraVibracionLecturaCodigoBarras: true })
  // Full rows before the sign-out make the null after it meaningful.
  expect((await stored(page, 'traceability.ubicacionesAlmacen')).rows).toEqual(erp.datos.ubicaciones)
  await signOut(page)

  await expect.poll(() => erp.requests.at(-1)?.headers.authorization).toBe('')
  expect((await stored(page, 'traceability.ubicacionesAlmacen')).rows).toBeNull()
  expect((await stored(page, 'configurationParams')).AlertaSonoraVibracionLecturaCodigoBarras).toBe(false)
  expect((await stored(page, 'localSettings'))['ConfiguracionesInternas.AccesoHabilitado']).toBe(false)

  await signInForm(page).submit('operario')
  await expect(app.screen).toContainText('Control de Producción')
  // A single page in the stack means that no page of the previous user is left underneath.
  await expect(page.locator('.page-stack > *')).toHaveCount(1)
})
