import { expect } from '../fixtures'
import { testFaults, type Scene } from '../support/faultTable'
import {
  BATCH,
  BATCH_RECOVERY,
  dumpingPages,
  envasesOn,
  READING,
  RECOVERY,
  UNIT,
  UNIT_RECOVERY,
  volcadosOf,
} from './dumpingPages'

type Pages = ReturnType<typeof dumpingPages>

/** Opens the reader of dumping or recovery, goes on from there, and gives the button that writes. */
const upTo =
  (button: string, reader: 'Volcar' | 'Recuperar', goOn: (at: Pages) => Promise<unknown>) =>
  async (scene: Scene) => {
    const at = dumpingPages(scene)
    await at.open(reader)
    await goOn(at)
    return at.button(button)
  }

/** Some failures end on the page below: this gives the button again in either case. */
const againIfGone = (button: string, goOn: (at: Pages) => Promise<unknown>) => async (scene: Scene) => {
  const at = dumpingPages(scene)
  await scene.page.waitForFunction(() => !window.mainStack!.changes.value)
  await expect(scene.app.preloader).toBeHidden()
  if (!(await at.button(button).isVisible())) await goOn(at)
}

/** On the reader's page, which may be covered. */
const listed =
  (text: RegExp) =>
  ({ page }: Scene) =>
    expect(page.locator('.dump-card').first()).toHaveText(text)

testFaults('dumping a unit', {
  path: '/VolcarTodaLaMercanciaArticuloNumeroSerie',
  prepare: upTo('Volcar todo el palé', 'Volcar', at => at.read('41501', UNIT)),
  expectRecorded: ({ erp }) =>
    expect(volcadosOf(erp, '41501')).toMatchObject([{ idPuntoVolcado: 413, envases: 36 }]),
  async expectShown(scene) {
    await dumpingPages(scene).expectPage(READING)
    await listed(/41501.*36/)(scene)
  },
})

testFaults('dumping a stock line', {
  path: '/VolcarMercancia',
  prepare: upTo('Volcar todo', 'Volcar', at => at.read('41503', UNIT).then(() => at.tapCard('Limón', BATCH))),
  retry: againIfGone('Volcar todo', at => at.tapCard('Limón', BATCH)),
  expectRecorded: ({ erp }) =>
    expect(volcadosOf(erp, '41503')).toMatchObject([{ idPartida: 3103, envases: 10 }]),
  expectShown: scene => expect(dumpingPages(scene).cards).toHaveText([/P\/4102/]),
})

const readBatch = (at: Pages) => at.read('4101', BATCH, 'Partida')
testFaults('dumping a batch', {
  path: '/VolcarPartidaCompleta',
  prepare: upTo('Volcar todo', 'Volcar', readBatch),
  retry: againIfGone('Volcar todo', readBatch),
  expectRecorded: ({ erp }) =>
    expect([...volcadosOf(erp, '41501'), ...volcadosOf(erp, '41502')]).toMatchObject([
      { envases: 36 },
      { envases: 24 },
    ]),
  expectShown: listed(/41502.*24/),
})

testFaults('recovering a dump', {
  path: '/RecuperarMercanciaVolcada',
  prepare: upTo('Recuperar todo', 'Recuperar', at => at.tapCard('41532', BATCH_RECOVERY)),
  expectRecorded: ({ erp }) => expect(envasesOn(erp, '41532')).toBe(30),
  async expectShown(scene) {
    await listed(/41532.*-30/)(scene)
    await expect(dumpingPages(scene).button('Recuperar todo')).toBeHidden()
  },
})

const readUnit = (at: Pages) => at.expectPage(RECOVERY).then(() => at.read('41533', UNIT_RECOVERY))
testFaults('recovering a unit', {
  path: '/RecuperarMercanciaVolcadaArticuloNumeroSerie',
  prepare: upTo('Recuperar todo el palé', 'Recuperar', readUnit),
  retry: againIfGone('Recuperar todo el palé', readUnit),
  expectRecorded: ({ erp }) => expect(envasesOn(erp, '41533')).toBe(40),
  async expectShown(scene) {
    await listed(/41533.*Recuperado/)(scene)
    await expect(dumpingPages(scene).button('Recuperar todo el palé')).toBeHidden()
  },
})

testFaults('registering discards', {
  path: '/RegistrarDestrio',
  prepare: upTo('Registrar el palé', 'Recuperar', async at => {
    await at.tapCard('41532', BATCH_RECOVERY)
    await at.button('Registrar destrío').click()
    await at.expectPage('Destrío')
  }),
  expectRecorded: ({ erp }) =>
    expect(erp.datos.destrios).toMatchObject([{ idVolcado: volcadosOf(erp, '41532')[0]!.Id }]),
  expectShown: ({ page }) => expect(page.getByText('· Cantidad 20')).toBeAttached(),
})
