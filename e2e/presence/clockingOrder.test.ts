/*
 * Checks what happens when a clocking is entered, removed or dated before others that exist
 * already. Each test lays down a worker's day with clock, sets the page's clock to a fixed moment
 * of that day, and turns the hour wheel to reach an earlier or later time. The outcome is read
 * back through timesOf, sorted by time, because a clocking inserted before another one on the same
 * activity would turn that one into an end. The pages for single records, crews, lines and changes
 * of line are covered in turn.
 */
import type { Erp } from '../fixtures'
import dayjs from 'dayjs'
import { expect, test } from '../fixtures'
import { pickDay } from '../support/pickDay'
import { searchField } from '../support/searchField'
import { tapWheel } from '../support/tapWheel'
import { clockingsOf, fillLineChange, fillRecord, linePage, massPage } from './presencePages'

// An end is a clocking on the activity that the worker is on, and so only the order of the day's clockings tells.

const [PACKING, RESTING, BOXES, PRESENCE] = [54_001, 54_003, 54_004, 54_005]
/** In the middle of a month to come, where no seed lies. */
const day = (date = 15) => `${dayjs().add(1, 'month').format('YYYY-MM')}-${date}`

/** "06:00", or "14 22:00" for the day before. */
function clock(erp: Erp, idTrabajador: number, idLinea: number, ...clockings: [number, string][]) {
  // Whatever the worker had is replaced, so a second call sets a new day and a call without
  // clockings leaves none. Other workers keep theirs.
  const others = erp.datos.marcajes.filter(marcaje => marcaje.idTrabajador !== idTrabajador)
  erp.datos.marcajes = others.concat(
    clockings.map(([idActividad, at], n) => {
      // Reversed so that the time comes first: "14 22:00" gives 22:00 and 14, while "06:00" leaves
      // the date undefined and falls to the 15th.
      const [time, date] = at.split(' ').toReversed()
      // Dates need two digits, as day does not pad them.
      const FechaHora = `${day(Number(date ?? 15))}T${time}:00`
      return { Id: idTrabajador * 10 + n, idTrabajador, idActividad, idLinea, FechaHora }
    }),
  )
}

/**
 * "54004 15 08:10" is one entry: activity, day, time. The sort skips six characters, the
 * five-digit activity and its blank, and so goes by day and time within one month.
 */
const timesOf = (erp: Erp, id: number) =>
  clockingsOf(erp, id)
    .map(({ idActividad, FechaHora }) => `${idActividad} ${FechaHora.slice(8, 16).replace('T', ' ')}`)
    .sort((a, b) => a.slice(6).localeCompare(b.slice(6)))

// The worker has 08:10 and enters 08:00 on the same activity. One answer moves the clocking, one
// keeps both as beginning and end, and the last leaves the day as it was.
for (const [answer, times] of [
  ['El mismo, a las 08:00', ['08:00']],
  ['Son dos', ['08:00', '08:10']],
  ['Cancelar', ['08:10']],
] as const)
  test(`a clocking before one on the same activity: ${answer}`, async ({ page, app, erp }) => {
    clock(erp, 54_008, 154, [BOXES, '08:10'])
    await page.clock.install({ time: `${day()}T09:00:00` })
    const confirm = await fillRecord({ page, app, erp }, '54008')
    // Wheel 0 is the hour: 09:00 less one is 08:00, ten minutes before the clocking that exists.
    await tapWheel(page, 0, -1)
    // So an ERP may say that nobody was there yet.
    erp.fail({ procedure: 'TrabajadorElementoProduccionAFecha', refusal: 'No hay datos.', times: 1 })
    await confirm.click()
    await expect(app.dialog).toContainText('Montaje de cajas ya está marcado a las 08:10. ¿Es el mismo')
    await app.answer(answer)
    if (answer === 'Cancelar') {
      await confirm.click()
      await expect(app.dialog).toContainText('¿Es el mismo') // Had it clocked, this would end the activity.
      await app.answer(answer)
    }
    // The answer closes the question before the ERP has finished, so the result is polled.
    await expect.poll(() => timesOf(erp, 54_008)).toEqual(times.map(time => `${BOXES} 15 ${time}`))
  })

test('the same clocking at another time, which the ERP refuses: what is gone already is named', async ({
  page,
  app,
  erp,
}) => {
  clock(erp, 54_008, 154, [BOXES, '08:10'])
  await page.clock.install({ time: `${day()}T09:00:00` })
  const confirm = await fillRecord({ page, app, erp }, '54008')
  await tapWheel(page, 0, -1)
  // Moving a clocking takes two requests, the removal and then the new one. The second is refused
  // here, which leaves the worker with neither.
  erp.fail({ path: '/Marcajes', refusal: 'Está de baja', times: 1 })
  await confirm.click()
  await app.answer('El mismo, a las 08:00')
  await expect(app.dialog).toContainText('Está de baja')
  await expect(app.toasts).toContainText(/Eliminado: Montaje de cajas · .* 08:10/)
  await app.answer()
  // With the 08:10 gone nothing stands in the way any more, so this attempt runs through without
  // the question.
  await confirm.click()
  await expect.poll(() => timesOf(erp, 54_008)).toEqual([`${BOXES} 15 08:00`])
})

// Without the break two clockings on packing follow each other, and the one at 00:10 would end
// what began at 22:00. Removing both lets the work go on; removing the break alone accepts that
// end.
for (const [answer, left] of [
  ['Eliminar los dos', [`${PACKING} 14 22:00`]],
  ['Eliminar solo este', [`${PACKING} 14 22:00`, `${PACKING} 15 00:10`]],
] as const)
  test(`a break that was worked through, around midnight: ${answer}`, async ({ page, app, erp }) => {
    clock(erp, 54_008, 54, [PACKING, '14 22:00'], [RESTING, '14 23:50'], [PACKING, '00:10'])
    await page.clock.install({ time: `${day()}T05:00:00` })
    await app.open('/presence/workerRecords/workerRecords')
    await app.scan('54009')
    await expect(app.screen).toContainText('Elena Bosch')
    // The break lies on the 14th although the page's clock is at 05:00 on the 15th, so that day
    // has to be picked.
    await pickDay(page.getByLabel('Actividad del').first(), 14)
    await expect(page.getByRole('button', { name: 'Nuevo · hoy, 15/' })).toBeVisible()
    await app.scan('54008')
    const records = page.getByRole('list', { name: 'Marcajes' }).getByRole('listitem')
    await records.filter({ hasText: 'Descanso' }).getByRole('button', { name: 'Eliminar' }).click()
    await expect(app.dialog).toContainText(/Karim Haddad · Descanso · 14\/.* · 23:50/)
    await app.answer('Confirmar')
    await page.getByText('Embolsado terminaría a las 00:10. ¿Siguió trabajando?').waitFor()
    await page.getByRole('button', { name: answer }).click()
    await expect.poll(() => timesOf(erp, 54_008)).toEqual(left)
  })

test('a clocking goes without a question where the next one begins the same on another line', async ({
  page,
  app,
  erp,
}) => {
  clock(erp, 54_008, 54, [PACKING, '08:00'], [PACKING, '10:00'])
  // The second clocking moves to another line. It begins work there and is no end of the first, so
  // removing the first raises no further question.
  clockingsOf(erp, 54_008)[1]!.idLinea = 154
  await page.clock.install({ time: `${day()}T12:00:00` })
  await app.open('/presence/workerRecords/workerRecords')
  await app.scan('54008')
  const records = page.getByRole('list', { name: 'Marcajes' }).getByRole('listitem')
  await records.filter({ hasText: '08:00' }).getByRole('button', { name: 'Eliminar' }).click()
  // The usual confirmation is the one answer given; a second question would keep the removal from
  // happening.
  await app.answer('Confirmar')
  await expect.poll(() => timesOf(erp, 54_008)).toEqual([`${PACKING} 15 10:00`])
})

test('a crew’s earlier time leaves out who has a later clocking on that activity', async ({
  page,
  app,
  erp,
}) => {
  clock(erp, 54_008, 154, [BOXES, '00:10'])
  // No clockings at all, which clears whatever this worker had.
  clock(erp, 54_009, 154)
  clock(erp, 54_007, 54, [BOXES, '00:10']) // On another line, and so no end of this one.
  await page.clock.install({ time: `${day()}T01:30:00` })
  const mass = massPage({ page, app, erp })
  await mass.open()
  await pickDay(page.getByLabel('Fecha de marcaje').first(), 14)
  await page.getByLabel('Hora Marcaje').first().click()
  // 01:30 plus two hours on the 14th gives 03:30, some twenty hours before the clockings at 00:10
  // on the 15th.
  await tapWheel(page, 0, 2)
  await page.locator('.popover-backdrop').click()
  for (const codigo of ['54007', '54008', '54009']) await mass.read(codigo)
  await expect(mass.rows).toHaveCount(3)
  await mass.chooseActivity('MON')
  await mass.generate.click()
  await expect(app.toasts).toContainText('ya tienen después uno de esa actividad: Karim Haddad (00:10).')
  expect([54_007, 54_008, 54_009].map(id => timesOf(erp, id))).toEqual([
    [`${BOXES} 14 03:30`, `${BOXES} 15 00:10`],
    [`${BOXES} 15 00:10`],
    [`${BOXES} 14 03:30`],
  ])
})

for (const [who, back] of [
  ['all', [54_008, 54_009]],
  ['one', [54_008]],
] as const)
  test(`a crew’s forgotten start is recorded, though ${who} of them are on that activity again`, async ({
    page,
    app,
    erp,
  }) => {
    const crew = [54_008, 54_009]
    for (const id of crew) clock(erp, id, 0, [PRESENCE, '05:50'])
    // Overwrites the day set one line above. The break at 08:00 lies between the forgotten start
    // at 07:30 and the clocking at 08:10, so the latter remains a beginning and nobody has to be
    // left out.
    for (const id of back) clock(erp, id, 154, [PRESENCE, '05:50'], [RESTING, '08:00'], [BOXES, '08:10'])
    await page.clock.install({ time: `${day()}T09:30:00` })
    const mass = massPage({ page, app, erp })
    await mass.openWith(crew.map(String), 'MON')
    await page.getByLabel('Hora Marcaje').first().click()
    await tapWheel(page, 0, -2)
    await page.locator('.popover-backdrop').click()
    // Refused once, to show that the crew stays listed complete and a second tap records it.
    erp.fail({ path: '/Marcajes', refusal: 'Ahora no', times: 1 })
    await mass.generate.click()
    await expect(app.toasts).toContainText('Ahora no')
    await expect(mass.rows).toHaveCount(2) // Nobody has it yet.
    await mass.generate.click()
    await expect(mass.rows).toHaveCount(0)
    // Looks for the one entry, as the days of the two workers differ in the rest.
    for (const id of crew) expect(timesOf(erp, id)).toContain(`${BOXES} 15 07:30`)
  })

test('a line’s earlier time leaves out who has had a break since', async ({ page, app, erp }) => {
  // At 06:10 Carmen's next clocking is packing at 06:30, which would become an end. Andrei has
  // nothing after 05:00, so 06:10 simply begins his packing.
  clock(erp, 54_001, 54, [PACKING, '06:30'], [RESTING, '08:00'])
  clock(erp, 54_002, 54, [RESTING, '05:00'])
  await page.clock.install({ time: `${day()}T08:10:00` })
  const line = linePage({ page, app, erp })
  await line.open()
  await line.tickOnly('Carmen', 'Andrei')
  await searchField(page, 'Buscar actividad').search('EMB')
  await page.getByLabel('Hora', { exact: true }).click()
  await tapWheel(page, 0, -2)
  await page.locator('.popover-backdrop').click()
  // The button still counts both ticked workers; who cannot have this time comes out when it is
  // pressed.
  await expect(line.button('GENERAR MARCAJES')).toHaveText('GENERAR MARCAJES · 2 en L54 · Embolsado · 06:10')
  await line.button('GENERAR MARCAJES').click()
  await expect(app.toasts).toContainText('ya tienen después uno de esa actividad: Carmen Soler (06:30).')
  expect(timesOf(erp, 54_001)).toHaveLength(2)
  expect(timesOf(erp, 54_002).at(-1)).toBe(`${PACKING} 15 06:10`)
})

test('a line’s workers get a clocking for a time before anybody was there', async ({ page, app, erp }) => {
  // Empties the seeded day, so that one worker alone is on the line.
  erp.datos.marcajes = []
  clock(erp, 54_001, 54, [PACKING, '08:00'])
  await page.clock.install({ time: `${day()}T08:10:00` })
  const line = linePage({ page, app, erp })
  await line.open()
  await searchField(page, 'Buscar actividad').search('DES')
  await page.getByLabel('Hora', { exact: true }).click()
  // 08:10 less two hours is 06:10, before the first clocking of anybody on the line.
  await tapWheel(page, 0, -2)
  await page.locator('.popover-backdrop').click()
  await line.button('GENERAR MARCAJES').click()
  await expect(app.toasts).toContainText('Marcajes realizados correctamente')
  expect(timesOf(erp, 54_001)).toEqual([`${RESTING} 15 06:10`, `${PACKING} 15 08:00`])

  await expect(line.selectedCount).toHaveText('1') // The whole line, and so for the next action, too.
  const time = page.getByLabel('Hora', { exact: true })
  await time.click()
  // The time still stands at 6:10 from the first round. Each turn adds two hours, and its value is
  // awaited before the next, so that no tap falls on a wheel in motion.
  for (const hour of [8, 10]) {
    await tapWheel(page, 0, 2)
    await expect(time).toHaveValue(new RegExp(`^${hour}:10`))
  }
  await page.locator('.popover-backdrop').click()
  await line.button('GENERAR MARCAJES').click()
  await expect(line.selectedCount).toHaveText('0') // Until then they are on something else.
  // The third clocking comes from the time at 10:10; the two earlier ones are kept.
  expect(timesOf(erp, 54_001)).toHaveLength(3)
})

for (const when of ['', ', made since the list was read,'])
  test(`a change of line before somebody’s last clocking${when} names them, and takes another time`, async ({
    page,
    app,
    erp,
  }) => {
    clock(erp, 54_001, 54, [PACKING, '06:00'])
    // Andrei's last clocking is at 07:30. It is there from the start in one variant and added
    // after the page has read its list in the other.
    const clockAndrei = () =>
      clock(erp, 54_002, 54, [PACKING, '06:00'], [RESTING, '07:20'], [PACKING, '07:30'])
    if (when) clock(erp, 54_002, 54, [PACKING, '06:00'])
    else clockAndrei()
    await page.clock.install({ time: `${day()}T08:10:00` })
    const line = linePage({ page, app, erp })
    await line.open()
    await line.tickOnly('Carmen', 'Andrei')
    // Hides Andrei, who stays ticked. He must be checked and changed all the same.
    await page.getByRole('textbox', { name: 'Filtrar trabajadores' }).fill('carmen')
    if (when) clockAndrei()
    const change = await fillLineChange({ page, app, erp })
    async function moveHour(by: number) {
      await page.getByLabel('Hora Marcaje').first().click()
      await tapWheel(page, 0, by)
      await page.locator('.popover-backdrop').click()
    }
    await moveHour(-1)
    await change.click()
    // A conflict that the list already shows is told in a toast; one that turns up on asking again
    // comes as a dialog, which has to be closed.
    await expect(when ? app.dialog : app.toasts).toContainText('fecha inferior: Andrei Munteanu (07:30)')
    if (when) await app.answer()
    // Carmen could have been moved at 07:10, but nothing is sent for part of the selection.
    expect(erp.sent('/Marcajes')).toEqual([])
    // Back to 08:10, which lies after 07:30, and the change goes through for both.
    await moveHour(1)
    await change.click()
    await expect(app.toasts).toContainText('Trabajadores cambiados')
    const last = [54_001, 54_002].map(id => clockingsOf(erp, id).at(-1)?.idActividad)
    expect(last).toEqual([BOXES, BOXES])
  })
