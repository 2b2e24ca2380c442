import type { PartidaEnPuntoDevolcado } from '@tillora/common/traceability/partida'
import type { Page } from '@playwright/test'
import { expect, test } from '../fixtures'
import { openMultipoint } from './multipointPage'

const OF_POINT = '/UltimasPartidasVolcadasXPuntoPaletizadoConInformacionDeKilosDisponibles'
const OF_LINE = '/UltimasPartidasVolcadasConInformacionDeKilosDisponibles'

/** The number of the batch that goods would be booked on. */
const batchInForce = (page: Page) =>
  page.evaluate(() => {
    const stored = JSON.parse(localStorage.traceability) as { partidaSeleccionada: PartidaEnPuntoDevolcado }
    return stored.partidaSeleccionada.Partida.Numero
  })

test('the first batch of each point is selected, and only the selected row shows its kilos', async ({
  page,
  app,
  erp,
}) => {
  const { batches, p9 } = await openMultipoint({ page, app, erp })
  const rows = batches.getByRole('listitem')
  await expect(rows).toHaveText([
    /1192.*5\.850kg volcados1\.630kg envasados-4\.220/,
    /1192.*Activa$/,
    /1193.*Activa$/,
    /1194→ Volcador 1.*Finalizada$/,
  ])

  await rows.last().click()
  await expect(batches.locator('[aria-current]')).toContainText('1194')
  await expect(rows.filter({ hasText: 'kg envasados' })).toHaveText([/1194.*3\.480/])
  expect(await batchInForce(page)).toBe(1194)

  await p9.button('P9').click()
  await expect(rows).toHaveText([/1192.*Volcador 2.*kg envasados/, /1193/])
  expect(await batchInForce(page)).toBe(1192)
  expect(erp.sent(OF_POINT)).toMatchObject([
    { query: { idPuntoPaletizado: '62', cantidadPartidasFinalizadasRecuperar: '20' } },
  ])
})

test('a batch chosen in the popup is in force without a highlight; a failed load keeps the popup list', async ({
  page,
  app,
  erp,
}) => {
  erp.datos.volcados.push(...erp.datos.volcados.slice(-4).map(volcado => ({ ...volcado, Id: -volcado.Id })))
  const { batches, inPopup } = await openMultipoint({ page, app, erp })
  await batches.getByRole('button', { name: 'Ver más' }).click()
  await app.popup.getByText('P/0001193').first().click()
  expect(await batchInForce(page)).toBe(1193)
  await expect(batches.locator('[aria-current]')).toHaveCount(0)

  erp.fail({ path: OF_LINE, status: 500 })
  await inPopup('Cargar más').click()
  await expect(app.toasts).toContainText('Compruebe la conexión')
  await expect(app.popup.getByRole('listitem')).toHaveCount(8)
  expect(erp.sent(OF_LINE).map(({ query }) => query.cantidadPartidasFinalizadasRecuperar)).toEqual([
    '20',
    '50',
    '100',
  ])
})
