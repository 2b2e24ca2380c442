/*
 * Checks that four lists survive a row without its batch. Each case names a request, a way to open
 * the screen that sends it, and a text that must still appear. The real reply is fetched and only
 * its first row is changed, so the remaining rows stay as the ERP gave them.
 */
import { BATCH_RECOVERY, dumpingPages } from '../dumping/dumpingPages'
import { expect, test, type Scene } from '../fixtures'
import { openMultipoint } from '../multipoint/multipointPage'
import { openAt } from '../palletizing/home/homePage'

async function openRecovery(scene: Scene) {
  const at = dumpingPages(scene)
  await at.open('Recuperar')
  await at.tapCard('41531', BATCH_RECOVERY)
}

for (const [of, path, open, others] of [
  [
    'dumped batches by time',
    '/PartidasRecientesDeLaColaDeVolcadoXPuntoPaletizado',
    (scene: Scene) => openAt(scene, 11),
    'P/0001188',
  ],
  [
    'dumped batches by order',
    '/ConsultaPartidasVolcadasSegunConsumo',
    (scene: Scene) => openAt(scene, 51),
    'P/0001190',
  ],
  [
    'batches for several points',
    '/UltimasPartidasVolcadasConInformacionDeKilosDisponibles',
    openMultipoint,
    'P/0001193',
  ],
  ['what can be recovered', '/ElementosRecuperablesDeUnaPartida', openRecovery, '41531'],
] as const)
  test(`in the list of ${of} one comes without its batch: the rest shows`, async ({ page, app, erp }) => {
    // Has to be in place before the screen opens, as the list is requested on the way there. The
    // closing star also lets a query string through.
    await page.route(`**${path}*`, async route => {
      const response = await route.fetch()
      const json = (await response.json()) as { Mensaje: string }
      // Mensaje is JSON text inside the JSON reply, so it is parsed a second time and turned back
      // into text before it is sent on.
      const [first, ...rows] = JSON.parse(json.Mensaje) as object[]
      const Mensaje = JSON.stringify([{ ...first, Partida: null }, ...rows])
      await route.fulfill({ response, json: { ...json, Mensaje } })
    })
    await open({ page, app, erp })
    await expect(app.screen).toContainText(others)
  })
