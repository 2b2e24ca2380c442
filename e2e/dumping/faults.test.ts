/*
 * Feeds testFaults one case per write of dumping and recovery. A case names the request path,
 * prepare walks to the page and returns the button that sends it, and the two expectations look at
 * the ERP data and at the screen. Where a retry is given, it starts from wherever the failure left
 * the app, so the helpers look for the button first and walk forward again if it is gone.
 */
import { expect, type Scene } from '../fixtures'
import { testFaults } from '../support/faultTable'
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

/**
 * Checks no heading, because after a failure the app may be on either of two pages; it just waits
 * until nothing moves.
 */
async function settled(scene: Scene) {
  await scene.page.waitForFunction(() => !window.mainStack!.changes.value)
  await expect(scene.app.preloader).toBeHidden()
  return dumpingPages(scene)
}

/** Some failures end on the page below: this gives the button again in either case. */
const againIfGone = (button: string, goOn: (at: Pages) => Promise<unknown>) => async (scene: Scene) => {
  const at = await settled(scene)
  // isVisible answers at once without waiting, so it can be relied on only after settled.
  if (!(await at.button(button).isVisible())) await goOn(at)
}

/** On the reader's page, which may be covered. */
const listed =
  (text: RegExp) =>
  ({ page }: Scene) =>
    expect(page.locator('.dump-card').first()).toHaveText(text)

testFaults('dumping a unit', {
  path: '/VolcarTodaLaMercanciaArticuloNumeroSerie',
  onlyTells: true, // An emptied unit cannot be read, which is no proof.
  prepare: upTo('Volcar todo el palé', 'Volcar', at => at.read('41501', UNIT)),
  // Point 413 is the default of openHome. The array must match in length too, so a second dump of
  // the unit would fail here.
  expectRecorded: ({ erp }) =>
    expect(volcadosOf(erp, '41501')).toMatchObject([{ idPuntoVolcado: 413, envases: 36 }]),
  async expectShown(scene) {
    await dumpingPages(scene).expectPage(READING)
    await listed(/41501.*36/)(scene)
  },
})

/** Asks for 5 containers, from the page below too, where some failures end. Gives the button that writes. */
const enterPart = (open: string, below: string | RegExp, page: string, send: string) => async (at: Pages) => {
  if (!(await at.button(open).isVisible())) await at.tapCard(below, page)
  await at.button(open).click()
  await at.type('Envases', '5')
  return at.sheet.getByRole('button', { name: send })
}

/**
 * The button that writes is in the sheet, not on the page, so this case does without upTo and
 * returns what enterPart gives.
 */
const dumpPart = enterPart('Volcar una parte', 'P/4101', BATCH, 'Volcar')
testFaults('dumping a part of a stock line', {
  path: '/VolcarMercancia',
  findsItself: true,
  async prepare(scene) {
    const at = dumpingPages(scene)
    await at.open('Volcar')
    await at.read('41501', UNIT)
    return dumpPart(at)
  },
  retry: scene => settled(scene).then(dumpPart),
  counts: { what: '5 envases del palé 41501', shownByReload: true },
  expectRecorded({ erp }) {
    expect(volcadosOf(erp, '41501')).toMatchObject([{ envases: 5 }])
    // The unit starts with 36 containers: 36 - 5 = 31. A dump done twice would leave 26.
    expect(envasesOn(erp, '41501')).toBe(31)
  },
  expectShown: ({ app }) => expect(app.screen).toContainText(/31\s*(Envases|N.º de envases)/),
})

const readBatch = (at: Pages) => at.read('4101', BATCH, 'Partida')
testFaults('dumping a batch', {
  path: '/VolcarPartidaCompleta',
  prepare: upTo('Volcar todo', 'Volcar', readBatch),
  retry: againIfGone('Volcar todo', readBatch),
  // Batch 4101 is spread over two units, and dumping it whole must record one dump for each: 36
  // and 24.
  expectRecorded: ({ erp }) =>
    expect([...volcadosOf(erp, '41501'), ...volcadosOf(erp, '41502')]).toMatchObject([
      { envases: 36 },
      { envases: 24 },
    ]),
  expectShown: listed(/41502.*24/),
})

const recoverPart = enterPart('Solo una parte', '41532', BATCH_RECOVERY, 'Recuperar')
testFaults('recovering a part of a dump', {
  path: '/RecuperarMercanciaVolcada',
  findsItself: true,
  async prepare(scene) {
    const at = dumpingPages(scene)
    await at.open('Recuperar')
    // No code is read here: on the reader's page 'Solo una parte' is not visible yet, so enterPart
    // taps the card of 41532 first.
    return recoverPart(at)
  },
  retry: scene => settled(scene).then(recoverPart),
  counts: { what: '5 envases de P/4104 · 41532', shownByReload: true },
  expectRecorded: ({ erp }) => expect(envasesOn(erp, '41532')).toBe(5),
  expectShown: listed(/-5/),
})

/**
 * Waits for the reader's heading before scanning, since a retry may come here just after the
 * unit's page has closed.
 */
const readUnit = (at: Pages) => at.expectPage(RECOVERY).then(() => at.read('41533', UNIT_RECOVERY))
testFaults('recovering a unit', {
  path: '/RecuperarMercanciaVolcadaArticuloNumeroSerie',
  findsItself: true,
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
  // The discard must point to the dump it was taken from, not just to the unit.
  expectRecorded: ({ erp }) =>
    expect(erp.datos.destrios).toMatchObject([{ idVolcado: volcadosOf(erp, '41532')[0]!.Id }]),
  expectShown: ({ page }) => expect(page.getByText('· Cantidad 20')).toBeAttached(),
})
