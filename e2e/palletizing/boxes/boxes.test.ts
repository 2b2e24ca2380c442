/*
 * Plays a barcode reader against the popup for the boxes of a pallet and compares the rows and the
 * last reading on the screen with the requests in erp.sent and with what recorded finds in the
 * ERP. Two ways of working are covered: normally a box goes to the ERP as it is read, followed by
 * its labels, while under the CONTINUOUS preset boxes wait on the device until one save sends them
 * together. Refusals, errors, lost replies and delays come from erp.fail and erp.hold, which have
 * to be set before the request they are meant for.
 */
import { registroAbierto } from '@tillora/demo-erp/packing/buscar'
import { expect, test, type Erp } from '../../fixtures'
import { signInForm } from '../../support/signInForm'
import { beginNextPallet, homePage, isMade, openAt, palletAt } from '../home/homePage'
import {
  ASSOCIATE,
  box,
  boxesPopup,
  boxRows,
  CONTINUOUS,
  label,
  openBoxes,
  recorded,
  SAVE_ALL,
  SAVE_LABEL,
  scanAll,
  tapBoxes,
} from './boxesPopup'

/**
 * Labels that differ in the second argument alone are different labels: label(101) and label(101,
 * 2) may both be on one box, as on the first of the fifty below.
 */
const [ANA, BEA, CRIS, DANI] = [label(101), label(102), label(103, 2), label(101, 2)]
const UNKNOWN_WORKER = label(999)
const ON_ANOTHER_PALLET = box(91)
const TAKE_OFF = '/RemoveElementAssociationManufacturedFromAPallet'
const PLANNED = '/PedidosPlanificadosPuntoDePaletizado'

test.describe('fifty boxes at a scanner’s pace, with a slow and uneven ERP', () => {
  /** No two neighbours have the same labels, so that one on the wrong box shows. */
  const FIFTY = Array.from({ length: 50 }, (_, n) => [
    box(n + 1),
    label(101 + (n % 4)),
    label(101 + (n % 3), 2),
  ])

  // Raises the pallet's size to 50 boxes and queues 300 delays, each good for one request. Every
  // 23rd is 700 ms, beginning with the first; the others lie between 1 and 90 ms, for example 38
  // ms for n = 1 and 75 ms for n = 2. Replies to neighbouring requests thus take very different
  // times.
  function slowDown(erp: Erp) {
    const registro = registroAbierto(erp.datos, 22)
    // The packaging is replaced by a changed copy, so that anything else that refers to the old
    // object keeps its number of boxes.
    registro.envasado = { ...registro.envasado, EnvasesPorPale: 50 }
    for (let n = 0; n < 300; n++) erp.fail({ delayMs: n % 23 ? 1 + ((n * 37) % 90) : 700, times: 1 })
  }

  // Has to exceed the 90 seconds that the first test allows for the closing alone.
  test.describe.configure({ timeout: 120_000 })

  test('saved one by one; closing waits for the last', async ({ page, app, erp }) => {
    await openBoxes(page, app, erp, 22)
    slowDown(erp)
    await scanAll(app, ...FIFTY.flat())
    // Back is pressed straight after the 150th code, when readings may still be queued. The popup
    // may close once they are through, so the exact comparison below needs no poll.
    await app.pressBack()

    await expect(boxesPopup(page)).toBeHidden({ timeout: 90_000 })
    expect(recorded(erp, 22)).toEqual(FIFTY)
    // One request for each box and one for each label, 50 and 2 × 50. A reading sent twice would
    // show here even if the ERP ended up with the right data.
    expect([erp.sent(ASSOCIATE).length, erp.sent(SAVE_LABEL).length]).toEqual([50, 100])
    await expect(homePage({ app }).inProgress).toContainText('50 de 50 cajas')
  })

  test('saved in one go; what is read during a save goes with the next', async ({ page, app, erp }) => {
    app.preset(CONTINUOUS)
    await openBoxes(page, app, erp, 22)
    await expect(page.getByRole('textbox', { name: 'Código de la caja' })).toBeFocused()
    slowDown(erp)
    const release = erp.hold({ path: SAVE_ALL, times: 1 })
    // 122 codes are 40 complete boxes of three codes each, then box 41 with its first label. The
    // remaining 28 codes are read while the save is held: the second label of box 41 and nine more
    // boxes. Box 41 has therefore changed since it was sent and must not count as saved, which
    // leaves 40 saved and 10 for the next save.
    await scanAll(app, ...FIFTY.flat().slice(0, 122))
    expect(recorded(erp, 22)).toEqual([])
    // The double click must lead to one request: together with the save of the last 10 boxes, the
    // total at the end is 2.
    await page.getByRole('button', { name: 'Guardar cajas (41)' }).dblclick()
    await scanAll(app, ...FIFTY.flat().slice(122))
    release()
    await expect(boxRows(page).filter({ hasText: 'Guardada' })).toHaveCount(40)
    await page.getByRole('button', { name: 'Guardar cajas (10)' }).click()

    await expect(boxRows(page).filter({ hasText: 'Guardada' })).toHaveCount(50)
    expect(recorded(erp, 22)).toEqual(FIFTY)
    expect(erp.sent(SAVE_ALL)).toHaveLength(2)
  })
})

// Five codes are read and three reach the ERP: the empty one and the one of another make-up are
// stopped before. The box of another pallet is sent and refused. With the two boxes that the
// pallet had at the start, this makes 4 of 6.
test('boxes alone: read, refused, of another make-up, and taken off', async ({ page, app, erp }) => {
  app.preset({ params: { ComprobarConfeccionCajaEnMovilidad: true } })
  await openBoxes(page, app, erp, 21)
  await scanAll(app, box(1), '', ON_ANOTHER_PALLET, '4202000001', box(2))

  await expect(app.toasts).toContainText(new RegExp(`ya está en el palé .* : ${ON_ANOTHER_PALLET}`))
  await expect(app.toasts).toContainText('no es de la confección')
  await expect(boxesPopup(page).getByRole('heading')).toHaveText(/4 de 6/)
  expect(erp.sent(ASSOCIATE).map(({ body }) => body)).toEqual([[box(1)], [ON_ANOTHER_PALLET], [box(2)]])

  await boxRows(page)
    .filter({ hasText: box(1) })
    .getByRole('button', { name: 'Eliminar' })
    .click()
  await app.answer('Eliminar')
  await expect(boxRows(page)).toHaveCount(3)
  expect(recorded(erp, 21).flat()).toEqual([box(2), box(71), box(72)])
})

test('a box is known by either of its codes, and can be taken off after it was read by both', async ({
  page,
  app,
  erp,
}) => {
  app.preset(CONTINUOUS)
  await openBoxes(page, app, erp, 22)
  await scanAll(app, box(1), ANA, BEA)
  await page.getByRole('button', { name: 'Guardar cajas (1)' }).click()
  await expect(boxRows(page)).toHaveText([/Etiquetas: 2.*Guardada/])
  // With a leading 9 this is the other code of box 1. It has to lead to the same row, which starts
  // anew with two unsaved labels, and not to a second one.
  await scanAll(app, `9${box(1)}`, CRIS, DANI)
  await expect(boxRows(page)).toHaveText([/Etiquetas: 2.*Sin guardar/])
  await boxRows(page).getByRole('button', { name: 'Eliminar' }).click()
  await app.answer('Eliminar')
  await expect(boxesPopup(page)).toContainText('aún no tiene cajas')
  // The box was saved under one code and read again under the other, so taking it off must also
  // remove what the first save had stored.
  expect(recorded(erp, 22)).toEqual([])
})

test('a box without a reply stays in sight until it is read again, saved or taken off', async ({
  page,
  app,
  erp,
}) => {
  await openBoxes(page, app, erp, 21)
  // Enough failures for the first reading of each of the three boxes. The later reading of box 1
  // and the save of box 2 then find a working ERP.
  erp.fail({ path: ASSOCIATE, status: 503, times: 3 })
  await scanAll(app, box(1), box(2), box(3))
  await expect(boxRows(page).filter({ hasText: 'Con error' })).toHaveCount(3)
  // Boxes in error have rows of their own but do not count as being on the pallet, so the heading
  // stays at the two from before.
  await expect(boxesPopup(page).getByRole('heading')).toHaveText(/2 de 6/)
  await boxRows(page)
    .filter({ hasText: box(3) })
    .getByRole('button', { name: 'Eliminar' })
    .click()
  await app.answer('Eliminar')
  await app.scan(box(1))
  // Box 3 was taken off and box 1 went through on its second reading, so box 2 is the one left to
  // save.
  await page.getByRole('button', { name: 'Guardar cajas (1)' }).click()
  await expect(boxRows(page)).toHaveText(Array(4).fill(/Guardada/))
  expect(recorded(erp, 21).flat()).toEqual([box(1), box(2), box(71), box(72)])
})

test('a box read without Wi-Fi leaves the list as it was, and counts as read once it is saved', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  await openBoxes(page, app, erp, 21)
  const last = boxesPopup(page).getByRole('status')
  // The two boxes that were on the pallet from the start stay at the bottom as saved; the
  // arguments describe the rows above them, from the top down.
  const rowsAre = (...rows: RegExp[]) => expect(boxRows(page)).toHaveText([...rows, /Guardada/, /Guardada/])
  // The two states differ in what is known: an unsent box never left the device, while one
  // answered with 503 may or may not have been stored.
  const [unsent, inDoubt] = [/Sin guardar/, /\(503\).*Con error/]
  await page.context().setOffline(true)
  // Box 71 is already on the pallet, so reading it offline must not add a row or change its state.
  // Box 1 is new and gets one.
  await scanAll(app, box(71), box(1))
  await rowsAre(unsent)
  await page.clock.fastForward(10_000) // Then the pallet is looked for first.
  await app.scan(box(2))
  await expect(last).toHaveText(new RegExp(`${box(2)}No se ha enviado.*Rechazada`))
  await rowsAre(unsent, unsent)
  await expect(boxesPopup(page).getByRole('button', { name: 'Reintentar' })).toBeHidden()

  await page.context().setOffline(false)
  erp.fail({ path: ASSOCIATE, status: 503, times: 1 })
  await app.scan(box(2))
  await rowsAre(inDoubt, unsent)
  await page.context().setOffline(true)
  // This reading of box 2 does not get out, but the one before it did. The row must keep its error
  // and not fall back to unsent, since the earlier request may have had an effect.
  await app.scan(box(2))
  await expect(last).toContainText('No se ha enviado')
  await rowsAre(inDoubt, unsent)

  await page.context().setOffline(false)
  await page.getByRole('button', { name: 'Guardar cajas (2)' }).click()
  // The last reading was told as not sent. Once the save has taken box 2, the same line has to
  // change to read, without another scan.
  await expect(last).toHaveText(`Última lectura${box(2)}Leída`)
  await expect(boxRows(page)).toHaveText(Array(4).fill(/Guardada/))
  expect(recorded(erp, 21).flat()).toEqual([box(1), box(2), box(71), box(72)])
})

test('boxes whose code comes as a number, or only as the other one, are listed and taken off', async ({
  page,
  app,
  erp,
}) => {
  // One entry has the other code alone, the second its code as a number. The rows are expected in
  // the reverse order of this reply, so box 71 with Id 2 is at index 0.
  const listed = [
    { Id: 1, CodigoBarras: null, IdUnicoCodigoBarras: `9${box(72)}` },
    { Id: 2, CodigoBarras: Number(box(71)), IdUnicoCodigoBarras: null },
  ]
  erp.fail({
    path: '/ManufacturedItemsXSerialNumber',
    body: { Valor: true, Mensaje: JSON.stringify(listed) },
  })
  await openBoxes(page, app, erp, 21)
  await expect(boxRows(page)).toHaveCount(2)
  for (const code of [box(71), `9${box(72)}`]) {
    await boxRows(page)
      .nth(code === box(71) ? 0 : 1)
      .getByRole('button', { name: 'Eliminar' })
      .click()
    await expect(app.dialog).toContainText(code)
    await app.answer('Eliminar')
    // The code must go out as the text shown in the question, also for the box whose code came as
    // a number.
    await expect.poll(() => erp.sent(TAKE_OFF).at(-1)?.query.manufacturedArticleCode).toBe(code)
  }
})

test('a box that another tablet has put on its own pallet stays there', async ({ page, app, erp }) => {
  await openBoxes(page, app, erp, 21)
  const caja = erp.datos.cajas.find(({ CodigoBarras }) => CodigoBarras === box(71))!
  // Changed in the ERP's data after the list was loaded, so the popup still shows the box on a
  // pallet that it has left. Taking it off from here must not touch its place on pallet 44001.
  caja.idPale = 44001
  await boxRows(page)
    .filter({ hasText: box(71) })
    .getByRole('button', { name: 'Eliminar' })
    .click()
  await app.answer('Eliminar')
  await expect(app.dialog).toContainText('ya no está en este palé')
  await app.answer()
  await expect(boxRows(page)).toHaveCount(1)
  expect(caja.idPale).toBe(44001)
})

test('the last reading bears its state until the next one', async ({ page, app, erp }) => {
  await openBoxes(page, app, erp, 21)
  const last = boxesPopup(page).getByRole('status')
  // Holding the reply makes the waiting state last long enough to be seen.
  const release = erp.hold({ path: ASSOCIATE, times: 1 })
  await app.scan(ON_ANOTHER_PALLET)
  await expect(last).toContainText('Esperando')
  release()
  await expect(last).toHaveText(new RegExp(`${ON_ANOTHER_PALLET}.*ya está en el palé.*Rechazada`))
  await app.scan(box(1))
  await expect(last).toHaveText(`Última lectura${box(1)}Leída`)
})

test('the reader keeps boxes and labels apart, and a box can be abandoned', async ({ page, app, erp }) => {
  await openBoxes(page, app, erp, 22)
  const reader = boxesPopup(page).getByRole('status')
  // The first label comes before any box, the repeated one is a duplicate on box 1, and box 2
  // comes while box 1 still lacks a label. Each is refused with its own message, and the reader
  // stays at box 1 with one label of two.
  await scanAll(app, ANA, box(1), ANA, ANA, box(2))
  for (const text of ['Lea antes la caja', 'ya tiene esa etiqueta', 'Se esperaba una etiqueta'])
    await expect(app.toasts).toContainText(text)
  await expect(reader).toHaveText(new RegExp(`${box(1)}.*1 de 2`))

  // Leaves box 1 with its single label, so that the next code may be a box again. What was saved
  // for it stays: box 1 with one label is still expected at the end.
  await page.getByRole('button', { name: 'Icono registro de actividad' }).click()
  await expect(reader).toContainText('0 de 2')
  await scanAll(app, box(2), BEA, UNKNOWN_WORKER)
  await expect(app.toasts).toContainText(`El trabajador no existe : ${UNKNOWN_WORKER}`)
  expect(recorded(erp, 22)).toEqual([
    [box(1), ANA],
    [box(2), BEA],
  ])
})

for (const [what, etiquetas, expected] of [
  ['that of the edited packaging', 1, '0 de 1'],
  ['that of the order, if the ERP has none for the edited one', 0, '0 de 2'],
] as const)
  test(`the number of labels is ${what}`, async ({ page, app, erp }) => {
    const registro = registroAbierto(erp.datos, 22)
    const Envase = { ...registro.envasado.Envase, Id: 990 }
    // The edited packaging gets the new article number 990, so this entry is the one that decides.
    // One label gives '0 de 1'; with zero, the number of the order applies, which is two.
    erp.datos.fichasEnvase.push({ idArticulo: 990, tara: 0, unidades: 1, etiquetas, recoleccion: false })
    registro.envasado = { ...registro.envasado, Envase }
    await openBoxes(page, app, erp, 22)
    await app.scan(box(1))
    await expect(boxesPopup(page).getByRole('status')).toContainText(expected)
  })

test('the labels of a refused box land on no other; those of a lost reply land', async ({
  page,
  app,
  erp,
}) => {
  await openBoxes(page, app, erp, 22)
  // The ERP stores box 1 but its reply is lost, so the labels of the box have to find out that it
  // is on the pallet after all.
  erp.fail({ path: ASSOCIATE, afterWork: true, times: 1 })
  await scanAll(app, box(1), ANA, BEA)
  // The fault must have met box 1 before the hold is set for the boxes that follow.
  await expect.poll(() => erp.sent(ASSOCIATE)).toHaveLength(1)
  const release = erp.hold({ path: ASSOCIATE })
  // All six codes are read before the ERP has answered for either box. When the refusal of the
  // first one comes, its two labels must be dropped and not slide on to box 2, which has labels of
  // its own behind it.
  await scanAll(app, ON_ANOTHER_PALLET, CRIS, ANA, box(2), BEA, CRIS)
  release()

  await expect(app.toasts).toContainText(`su caja no está en el palé : ${CRIS}`)
  await expect
    .poll(() => recorded(erp, 22))
    .toEqual([
      [box(1), ANA, BEA],
      [box(2), BEA, CRIS],
    ])

  await app.scan(ON_ANOTHER_PALLET)
  // Waiting for a box and not for a label shows that the reader does not stay at a box that was
  // refused.
  await expect(page.getByRole('textbox', { name: 'Código de la caja' })).toBeVisible()
})

// A correction means reading a saved box again with another crew. Where the box is refused or the
// old labels cannot be deleted, the old crew must remain complete; after an error or a lost reply
// of the box itself, the new crew must be there. A mixture is wrong in all four cases.
for (const [what, fault, expected] of [
  ['is refused', { path: ASSOCIATE, refusal: 'Caja bloqueada' }, [ANA, BEA]],
  ['fails', { path: ASSOCIATE, status: 500 }, [CRIS, DANI]],
  ['loses its reply', { path: ASSOCIATE, afterWork: true }, [CRIS, DANI]],
  ['cannot delete the old labels', { path: 'FromAActivityRegistry', status: 500 }, [ANA, BEA]],
] as const)
  test(`a correction that ${what} leaves one crew on the box`, async ({ page, app, erp }) => {
    await openBoxes(page, app, erp, 22)
    await scanAll(app, box(1), ANA, BEA)
    // Both old labels must be stored before the fault is set, or it could hit the first reading
    // instead of the correction.
    await expect.poll(() => recorded(erp, 22)).toEqual([[box(1), ANA, BEA]])

    erp.fail(fault)
    await scanAll(app, box(1), CRIS, DANI)
    // Either outcome will do here: this waits until the last label has been dealt with, so that
    // the comparison after it sees the final state.
    await expect(boxesPopup(page).getByRole('status')).toHaveText(new RegExp(`${DANI}.*(Leída|Rechazada)`))
    expect(recorded(erp, 22)).toEqual([[box(1), ...expected]])
  })

test('a label that was not saved is marked as missing, and can be read again', async ({ page, app, erp }) => {
  await openBoxes(page, app, erp, 22)
  const reader = boxesPopup(page).getByRole('status')
  await app.scan(box(1))
  // The words ' de 2' appear when labels are missing, not while one is under way. For the second
  // label the row goes from 'Etiquetas: 1' while waiting to 'Etiquetas: 1 de 2' after the error
  // and to 'Etiquetas: 2' once it is saved; the negative lookahead tells the first two apart.
  for (const [etiqueta, waiting, missing, saved] of [
    [ANA, /Etiquetas: 0(?! de)/, 'Sin etiquetas', 'Etiquetas: 1 de 2'],
    [BEA, /Etiquetas: 1(?! de)/, 'Etiquetas: 1 de 2', /Etiquetas: 2(?! de)/],
  ] as const) {
    const release = erp.hold({ path: SAVE_LABEL, status: 500, times: 1 })
    await app.scan(etiqueta)
    await expect(boxRows(page)).toContainText([waiting])
    release()
    await expect(reader).toContainText('Rechazada')
    await expect(boxRows(page)).toContainText([missing])
    await app.scan(etiqueta)
    await expect(reader).toContainText('Leída')
    await expect(boxRows(page)).toContainText([saved])
  }
  expect(recorded(erp, 22)).toEqual([[box(1), ANA, BEA]])
})

for (const continuous of [false, true])
  test(`a box read again starts anew (continuous: ${continuous})`, async ({ page, app, erp }) => {
    if (continuous) app.preset(CONTINUOUS)
    // Without the preset this does nothing, as the readings are sent by themselves, so the same
    // steps serve both ways of working.
    const save = async () => continuous && page.getByRole('button', { name: 'Guardar cajas' }).click()
    await openBoxes(page, app, erp, 22)
    await scanAll(app, box(1), ANA, BEA, box(2), ANA, BEA)
    await save()
    // Two boxes with two labels each make six codes. They have to be stored first, so that the
    // next reading of box 1 finds old labels to delete.
    await expect.poll(() => recorded(erp, 22).flat()).toHaveLength(6)

    // Holds the deletion of the old labels. Codes read meanwhile must be kept and go to the new
    // crew; the label that box 1 had before must not be refused as a duplicate.
    const release = erp.hold({ path: 'FromAActivityRegistry' })
    await app.scan(box(1))
    await expect(app.preloader).toBeVisible()
    await scanAll(app, CRIS, ANA)
    release()
    await save()

    await expect
      .poll(() => recorded(erp, 22))
      .toEqual([
        [box(1), CRIS, ANA],
        [box(2), ANA, BEA],
      ])
    await expect(boxRows(page)).toHaveText([/Etiquetas: 2.*Guardada/, /Etiquetas: 2.*Guardada/])
  })

test('the labels of one box are listed, added to and deleted', async ({ page, app, erp }) => {
  await openBoxes(page, app, erp, 22)
  await scanAll(app, box(1), ANA, BEA)
  await boxRows(page).getByRole('button', { name: 'Etiquetas de la caja' }).click()
  const rows = app.popup.getByRole('listitem')
  await expect(rows).toHaveText([/Amparo Ferrer.*Encajado/, /Vicent Sanchis/])

  // While the labels of one box are on show, a box code is refused, and so is a label that this
  // box already has.
  await scanAll(app, box(2), ANA)
  await expect(app.toasts).toContainText('Se esperaba una etiqueta')
  await expect(app.toasts).toContainText('ya tiene esa etiqueta')
  await expect(app.popup.getByRole('status')).toContainText(new RegExp(`${ANA}.*Rechazada`))
  await app.popup.getByRole('button', { name: 'ESCANEAR' }).click()
  await app.showToCamera(CRIS)
  await rows.filter({ hasText: 'Amparo' }).getByRole('button', { name: 'Eliminar' }).click()
  await app.answer('Eliminar')

  // The label added by camera and the deletion both act on the box whose labels are open, and the
  // remaining labels keep their order.
  await expect(rows).toHaveText([/Vicent/, /Nadia/])
  expect(recorded(erp, 22)).toEqual([[box(1), BEA, CRIS]])
})

test('a look at the labels of one box leaves the reader at the next', async ({ page, app, erp }) => {
  await openBoxes(page, app, erp, 22)
  await scanAll(app, box(1), ANA, BEA, box(2), ANA)
  // The newest box is on top, so the last row is box 1. Its two labels tell it from box 2, which
  // has one so far and is still in the reader's hand.
  await boxRows(page).last().getByRole('button', { name: 'Etiquetas de la caja' }).click()
  await expect(app.popup.getByRole('listitem')).toHaveCount(2)
  await app.popup.getByRole('button', { name: 'Cerrar' }).click()
  await app.scan(CRIS)
  await expect
    .poll(() => recorded(erp, 22))
    .toEqual([
      [box(1), ANA, BEA],
      [box(2), ANA, CRIS],
    ])
})

test.describe('kept for one save', () => {
  // The preset applies to the whole group and has to be in place before the hook below opens the
  // popup.
  test.use({ preset: CONTINUOUS })
  test.beforeEach(({ page, app, erp }) => openBoxes(page, app, erp, 22))

  test('what the ERP refuses stays, with its reason, until it is mended', async ({ page, app, erp }) => {
    // Three boxes in one save: the first has an unknown worker, the second is on another pallet
    // and the third is right. The rows run the other way round, with the newest at index 0.
    await scanAll(app, box(1), ANA, UNKNOWN_WORKER, ON_ANOTHER_PALLET, ANA, BEA, box(2), ANA, BEA)
    await page.getByRole('button', { name: 'Guardar cajas (3)' }).click()
    await expect(boxRows(page)).toHaveText([/Guardada/, /ya está en el palé/, /El trabajador no existe/])

    await boxRows(page).nth(0).getByRole('button', { name: 'Eliminar' }).click()
    await app.answer('Eliminar')
    await expect(boxRows(page)).toHaveText([/Con error/, /Con error/])
    await boxRows(page).nth(0).getByRole('button', { name: 'Eliminar' }).click()
    await app.answer('Eliminar')
    await boxRows(page).getByRole('button', { name: 'Etiquetas de la caja' }).click()
    // Index 1 is the label of the unknown worker. Once it is gone the row has to turn to saved,
    // without another press of the save button.
    await app.popup.getByRole('listitem').nth(1).getByRole('button', { name: 'Eliminar' }).click()
    await app.answer('Eliminar')
    await app.pressBack()
    await expect(boxRows(page)).toHaveText([/Etiquetas: 1.*Guardada/])

    await app.pressBack()
    await expect(boxesPopup(page)).toBeHidden()
    expect(recorded(erp, 22)).toEqual([[box(1), ANA]])
  })

  test('the reader follows what is put right at the box in hand', async ({ page, app }) => {
    const edit = (name: string) => boxRows(page).getByRole('button', { name }).click()
    // Box 1 is deleted while the reader waits for its labels, so the reader must go back to
    // expecting a box.
    await scanAll(app, box(1))
    await edit('Eliminar')
    await app.answer('Eliminar')
    await scanAll(app, box(2), CRIS)
    await edit('Etiquetas de la caja')
    await app.popup.getByRole('listitem').getByRole('button', { name: 'Eliminar' }).click()
    await app.answer('Eliminar')
    await app.popup.getByRole('button', { name: 'Cerrar' }).click()
    // The deleted label must no longer count for box 2. Otherwise box 2 would be full after one of
    // these labels and the other would have no box to go to.
    await scanAll(app, ANA, BEA, box(3))

    await expect(boxRows(page)).toHaveText([
      new RegExp(`${box(3)}.*Sin etiquetas`),
      new RegExp(`${box(2)}.*Etiquetas: 2`),
    ])
  })

  test('a failed save can be repeated, and a lost reply saves nothing twice', async ({ page, app, erp }) => {
    erp.fail({ path: SAVE_ALL, status: 500 })
    await scanAll(app, box(1), ANA, BEA)
    const save = page.getByRole('button', { name: 'Guardar cajas (1)' })
    await save.click()
    // The name of the button has the count in it, so pressing the same locator again also proves
    // that the box is still waiting after the error.
    await expect(app.toasts).toContainText('ha respondido con un error')
    // This time the ERP does the work and the reply is lost. The row has to end up as saved, with
    // the box and its labels stored once.
    erp.fail({ path: SAVE_ALL, afterWork: true })
    await save.click()

    await expect(boxRows(page)).toHaveText([/Etiquetas: 2.*Guardada/])
    expect(recorded(erp, 22)).toEqual([[box(1), ANA, BEA]])
  })

  test('a correction after a lost save leaves one crew on the box', async ({ page, app, erp }) => {
    const save = page.getByRole('button', { name: 'Guardar cajas (1)' })
    await scanAll(app, box(1), ANA, BEA)
    erp.fail({ path: SAVE_ALL, afterWork: true, times: 1 })
    // With the reply to the save lost and the list failing as well, the device cannot learn that
    // the box is already stored with its first crew.
    erp.fail({ path: '/ManufacturedItemsXSerialNumber', status: 500, times: 1 })
    await save.click()
    await expect(boxesPopup(page).getByRole('button', { name: 'Reintentar' })).toBeVisible()

    // The new crew meets a box that the device takes for unsaved although the ERP has it. The save
    // must replace the old labels and not add to them.
    await scanAll(app, box(1), CRIS, DANI)
    await expect(boxRows(page)).toHaveText([/Etiquetas: 2/])
    await save.click()
    await expect.poll(() => recorded(erp, 22)).toEqual([[box(1), CRIS, DANI]])
  })

  test('so does one whose first save comes after the popup was closed', async ({ page, app, erp }) => {
    const save = page.getByRole('button', { name: 'Guardar cajas (1)' })
    await scanAll(app, box(1), ANA, BEA)
    const release = erp.hold({ path: SAVE_ALL, times: 1 })
    await save.click()
    // The first press waits for the held save; the second, while the preloader is on show, brings
    // up the question whether to give up the boxes.
    await app.pressBack()
    await expect(app.preloader).toBeVisible()
    await app.pressBack()
    await app.answer('Eliminar')
    await tapBoxes(app)
    await expect(boxesPopup(page)).toContainText('aún no tiene cajas')

    await scanAll(app, box(1), CRIS, DANI)
    // The abandoned save is carried out now, after the box has been read again with another crew.
    // It must not mark the new reading as saved, and the next save has to replace the crew that it
    // stored.
    release()
    await expect(boxRows(page)).toHaveText([/(Clemenvilla|Lane|Nav).*Etiquetas: 2.*Sin guardar/])
    await save.click()
    await expect.poll(() => recorded(erp, 22)).toEqual([[box(1), CRIS, DANI]])
  })

  test('boxes wait for their save through an expired session', async ({ page, app, erp }) => {
    await scanAll(app, box(1), ANA, BEA, box(2), CRIS, DANI)
    // Ends the session on the ERP's side alone, so the app learns of it when the save is turned
    // down.
    erp.datos.sesiones = []
    await page.getByRole('button', { name: 'Guardar cajas (2)' }).click()
    await app.answer('Volver a entrar')
    await signInForm(page).submit()
    // The save is not repeated by itself after the sign-in: the dialog names it, and the boxes are
    // found unsaved when the popup is opened again.
    await expect(app.dialog).toContainText('No se ha enviado: Guardar cajas (2)')
    await app.answer()
    await openBoxes(page, app, erp, 22)
    await expect(boxRows(page)).toHaveText([/Sin guardar/, /Sin guardar/])
    await page.getByRole('button', { name: 'Guardar cajas (2)' }).click()
    await expect
      .poll(() => recorded(erp, 22))
      .toEqual([
        [box(1), ANA, BEA],
        [box(2), CRIS, DANI],
      ])
  })

  test('unsaved boxes are lost only by the user’s word, and never come back', async ({ page, app, erp }) => {
    await scanAll(app, box(1), ANA, BEA)
    await app.pressBack()
    await expect(app.dialog).toContainText('pendintes de sincronizar')
    // Cancelling must leave the popup open and the box in its row.
    await app.answer('Cancelar')
    await expect(boxRows(page)).toHaveText([/Sin guardar/])

    await boxesPopup(page).getByRole('button', { name: 'Cerrar' }).click()
    await app.answer('Eliminar')
    await tapBoxes(app)
    await expect(boxesPopup(page)).toContainText('aún no tiene cajas')
    await scanAll(app, box(2), ANA, BEA)
    await page.getByRole('button', { name: 'Guardar cajas (1)' }).click()
    // If the first box had survived its removal anywhere, this save would have sent it along.
    await expect.poll(() => recorded(erp, 22)).toEqual([[box(2), ANA, BEA]])
  })
})

test('a silent ERP does not hold the user: the readings given up are named', async ({ page, app, erp }) => {
  await openBoxes(page, app, erp, 22)
  const release = erp.hold({ path: ASSOCIATE })
  await scanAll(app, box(1), ANA, BEA)
  await app.pressBack()
  await expect(app.preloader).toBeVisible()
  await app.pressBack()
  await app.answer('Eliminar')

  await expect(app.toasts).toContainText(`${ANA}, ${BEA}`)
  await expect(boxesPopup(page)).toBeHidden()
  // The request for the box was already out, so the ERP still carries it out when it gets going.
  // The labels were waiting behind it and were given up, so the box must be stored without them.
  release()
  await expect.poll(() => recorded(erp, 22)).toEqual([[box(1)]])
})

test('replies of thirteen seconds: each box and each label is taken, and none is told as refused', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  await openBoxes(page, app, erp, 22)
  const release = erp.hold({ path: ASSOCIATE })
  await scanAll(app, box(1), ANA, BEA, box(2), CRIS)
  // Both boxes are out before the clock moves, so both have been waiting for thirteen seconds when
  // the last label is read.
  await expect.poll(() => erp.sent(ASSOCIATE)).toHaveLength(2)
  await page.clock.fastForward(13_000)
  await scanAll(app, DANI)
  await expect(app.toasts).not.toContainText('conexión')
  release()

  await expect
    .poll(() => recorded(erp, 22).sort())
    .toEqual([
      [box(1), ANA, BEA],
      [box(2), CRIS, DANI],
    ])
  await expect(boxesPopup(page).getByRole('status')).toHaveText(new RegExp(`${DANI}.*Leída`))
  await expect(boxRows(page)).toHaveText([/Etiquetas: 2.*Guardada/, /Etiquetas: 2.*Guardada/])
})

test('readings that wait when the battery dies are told at the next start', async ({ page, app, erp }) => {
  await openBoxes(page, app, erp, 22)
  // Never released, so the box has been sent without a reply and its label is still waiting behind
  // it when the page is reloaded. The two are told in separate dialogs, and the label is named as
  // not sent.
  erp.hold({ path: ASSOCIATE })
  await scanAll(app, box(1), ANA)
  await page.reload()
  await expect(app.dialog.getByText(`Caja ${box(1)}`)).toBeVisible()
  await app.answer()
  await expect(app.dialog).toContainText(`No se ha enviado: Etiqueta ${ANA} de la caja ${box(1)}`)
})

test('boxes that wait for their save are told on the card and before the finish', async ({
  page,
  app,
  erp,
}) => {
  app.preset(CONTINUOUS)
  await openBoxes(page, app, erp, 22)
  await scanAll(app, box(1), ANA, BEA)
  // The reload takes away whatever was in memory alone; the count on the card has to come from
  // what the device has kept.
  await page.reload()
  const home = await openAt({ app, erp }, 22)
  await expect(app.screen).toContainText('Cajas leídas sin guardar: 1')
  await home.finish.click()
  await expect(app.dialog).toContainText('sin estas cajas')
  await app.answer('Cancelar')
  await app.screen.getByRole('button', { name: 'Cajas del palé' }).click()
  await page.getByRole('button', { name: 'Guardar cajas (1)' }).click()
  await expect.poll(() => recorded(erp, 22)).toEqual([[box(1), ANA, BEA]])
  await app.pressBack()
  await expect(app.screen).not.toContainText('sin guardar')
})

test('the question about them is about the pallet that was on show, and no other is finished', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  app.preset(CONTINUOUS)
  await openBoxes(page, app, erp, 22)
  await scanAll(app, box(1), ANA, BEA)
  await page.reload()
  const home = await openAt({ app, erp }, 22)
  // In the ERP the next pallet is now the current one, while the page still shows the finished
  // one.
  beginNextPallet(erp, 22)
  const planned = erp.sent(PLANNED).length
  // Keeps the refresh of the page pending, so that the finish can be pressed while the old pallet
  // is on show. The count taken before tells the held request from earlier ones.
  const release = erp.hold({ path: PLANNED })
  await page.clock.fastForward(30_000)
  await expect.poll(() => erp.sent(PLANNED).length).toBeGreaterThan(planned)
  await home.finish.click()
  await expect(app.dialog).toContainText('sin estas cajas')
  // The new pallet appears behind the open question. The answer must still be about 38419, the
  // pallet on show when the button was pressed, so 38425 must not be finished.
  release()
  await expect(home.inProgress).toContainText('38425')
  await app.answer('Finalizar sin ellas')
  await expect(app.dialog).toContainText('38419 → 38425')
  expect(isMade(erp, '38425')).toBe(false)
})

test('boxes that wait for their save stay in sight when another tablet has finished their pallet', async ({
  page,
  app,
  erp,
}) => {
  app.preset(CONTINUOUS)
  await openBoxes(page, app, erp, 22)
  await scanAll(app, box(1), ANA, BEA)
  // Read before the next pallet begins, because the lookup by the same number gives the current
  // pallet. The Id is needed later to find what was stored on the old one.
  const { Id, NumeroSerie } = palletAt(erp, 22)!
  beginNextPallet(erp, 22)
  await page.reload()
  await openAt({ app, erp }, 22)
  await expect(app.screen).toContainText(`Cajas leídas sin guardar: 1 · ${NumeroSerie}`)
  await app.screen.getByRole('button', { name: 'Cajas del palé' }).click()
  await expect(boxRows(page)).toHaveText([/Etiquetas: 2.*Sin guardar/])
  // The popup is there for the boxes left over from the old pallet; a new box is turned away and
  // named in the message.
  await app.scan(box(2))
  await expect(app.toasts).toContainText(box(2))
  await app.pressBack()
  await expect(boxesPopup(page)).toBeHidden()
  await app.screen.getByRole('button', { name: 'Cajas del palé' }).click()
  await page.getByRole('button', { name: 'Guardar cajas (1)' }).click()
  await expect.poll(() => recorded(erp, 22, Id)).toEqual([[box(1), ANA, BEA]])
  await app.pressBack()
  await expect(app.screen).not.toContainText('sin guardar')
  // Without an Id this looks at the current pallet, which must not have received the boxes of the
  // old one.
  expect(recorded(erp, 22)).toEqual([])
})

test('when the pallet has gone meanwhile, readings are refused', async ({ page, app, erp }) => {
  await openBoxes(page, app, erp, 22)
  await app.pressBack()
  // A valid reply with two empty lists, not an error: the app has to understand that there is no
  // pallet and send no box.
  erp.fail({
    path: '/UltimosPalesConfeccionadosYEnConfeccion',
    body: { Valor: true, Mensaje: JSON.stringify({ PalesEnCurso: [], PalesFinalizados: [] }) },
  })
  await tapBoxes(app)
  await expect(boxesPopup(page)).toContainText('Inicie un palé')
  await app.scan(box(1))

  await expect(app.toasts).toContainText('No hay ningún palé en curso')
  expect(erp.sent(ASSOCIATE)).toEqual([])
})

test('when another tablet has finished the pallet, no box goes onto it, and the next one shows', async ({
  page,
  app,
  erp,
}) => {
  await page.clock.install()
  await openBoxes(page, app, erp, 21)
  await app.scan(box(1))
  await expect(boxRows(page)).toHaveCount(3)
  beginNextPallet(erp, 21)
  // After ten seconds the pallet is looked up again before a box is sent. That is how the change
  // is noticed, and neither of the next two boxes goes out.
  await page.clock.fastForward(10_000)
  await scanAll(app, box(2), box(3))

  await expect(app.toasts).toContainText(`Ahora lo está el 38425: compruébelo antes de seguir : ${box(2)}`)
  await expect(boxesPopup(page)).toBeHidden()
  await expect(homePage({ app }).latest).toContainText(/38425.*En curso/s)
  expect(erp.sent(ASSOCIATE).map(({ body }) => body)).toEqual([[box(1)]])
})

test('a failed opening and a failed list are told, and can be tried again', async ({ page, app, erp }) => {
  await openAt({ app, erp }, 21)
  erp.fail({ path: '/UltimosPalesConfeccionadosYEnConfeccion', status: 500, times: 1 })
  // The first attempt stops at the failed pallet lookup, so this second fault is still there for
  // the second tap, where the popup opens and its list fails.
  erp.fail({ path: '/ManufacturedItemsXSerialNumber', status: 500, times: 1 })
  await tapBoxes(app)
  await expect(app.dialog).toContainText('ha respondido con un error')
  await app.answer()

  await tapBoxes(app)
  await boxesPopup(page).getByRole('button', { name: 'Reintentar' }).click()
  await expect(boxRows(page)).toHaveCount(2)
})

test('the camera stays for box after box, names the last one, and lets refusals show', async ({
  page,
  app,
  erp,
}) => {
  app.preset({ settings: { 'Paletizado.LecturaCajas.LecturaContinuaCodigosBarras': true } })
  await openBoxes(page, app, erp, 21)
  await boxesPopup(page).getByRole('button', { name: 'Escanear' }).click()
  // Box 1 is shown twice and is confirmed both times, but the requests at the end contain it once.
  for (const code of [box(1), box(1), ON_ANOTHER_PALLET, box(2)]) {
    await app.showToCamera(code)
    await expect(app.popup).toContainText(
      `${code === ON_ANOTHER_PALLET ? 'Rechazada' : 'Caja leída'}: ${code}`,
    )
  }
  // The message must be visible while the camera is still open, or the refusal would go unnoticed
  // until the end.
  await expect(app.toasts.getByText('ya está en el palé')).toBeVisible()
  await app.pressBack()

  await expect(boxRows(page)).toHaveCount(4)
  expect(erp.sent(ASSOCIATE).map(({ body }) => body)).toEqual([[box(1)], [ON_ANOTHER_PALLET], [box(2)]])
})

test('the camera reads a box and then its labels, without another tap where they are read in a row', async ({
  page,
  app,
  erp,
}) => {
  await openBoxes(page, app, erp, 22)
  const scan = boxesPopup(page).getByRole('button', { name: 'Escanear' })
  // By default the camera closes after one code, so each reading needs its own tap.
  for (const code of [box(1), ANA]) {
    await scan.click()
    await app.showToCamera(code)
  }
  await expect.poll(() => recorded(erp, 22)).toEqual([[box(1), ANA]])

  await app.setSettings({ 'Paletizado.LecturaRegistroActividad.LecturaContinuaCodigosBarras': true })
  // The setting now lets labels be read in a row. Box 1 lacks one label, which completes it, and
  // the reading of box 2 ends the camera again, so both codes still need a tap each.
  for (const code of [BEA, box(2)]) {
    await scan.click()
    await app.showToCamera(code)
  }
  await scan.click()
  // Both labels of box 2 are read after a single tap. With the second one the box is complete, and
  // the camera has to give way to the popup by itself.
  for (const code of [ANA, BEA]) await app.showToCamera(code)
  await expect(app.popup).toHaveAccessibleName('Cajas del palé')
  await expect
    .poll(() => recorded(erp, 22))
    .toEqual([
      [box(1), ANA, BEA],
      [box(2), ANA, BEA],
    ])
})
