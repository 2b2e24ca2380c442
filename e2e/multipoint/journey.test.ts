/*
 * Follows pallets through a whole shift of work at three points: packaging, goods of two batches,
 * a finish, and then reopening and finishing the same pallet again. The same steps run twice, once
 * straight through and once with a reload after each, so whatever a later step needs must survive
 * in what the page stores. The requests, the stock and the labels are compared at the end of each
 * half.
 */
import { expect, test } from '../fixtures'
import { searchField } from '../support/searchField'
import { FINISH, FINISH_REWORK, openMultipoint, pallet, stockOf } from './multipointPage'

for (const restarting of [false, true])
  test(`packs, finishes and reworks a pallet${restarting ? ', with a restart after every step' : ''}`, async ({
    page,
    app,
    erp,
  }) => {
    // Triples the time limit, as the reloads make one of the two runs much longer.
    test.slow()
    const multi = await openMultipoint({ page, app, erp })
    const { p10, p9, p11 } = multi
    // A restart may cut off the printing of a label, and tells so.
    await page.addLocatorHandler(app.dialog.filter({ hasText: 'Sin terminar' }), () => app.answer())
    // `work` has to wait for its own result where that matters, because the reload follows
    // immediately.
    const step = (name: string, work: () => Promise<unknown>) =>
      test.step(name, async () => {
        await work()
        if (restarting) await multi.reload()
      })

    await step('two points from templates', async () => {
      await multi.showTemplates()
      await app.popup.getByRole('article', { name: 'P11' }).getByRole('button', { name: 'Quitar' }).click()
      await multi.confirmPopup()
    })
    await step('the third by hand, with the family of the batch', async () => {
      await expect(p11.card).toContainText('Sin envasado')
      await p11.button('Envasado').click()
      await searchField(app.popup, 'Producto').pick('LAN45')
      await searchField(app.popup, 'Palé').pick('EU-01')
      await searchField(app.popup, 'Envase').pick('C15')
      await multi.confirmPopup()
    })
    await step('goods of one batch', () => p10.fillUpTo(10, '1192'))
    await step('of another', () => p10.fillUpTo(14, '1194'))
    // Totals are for the point, not the batch: 10, 14 and 15 add 10 of 1192, 4 of 1194 and 1 more
    // of 1192.
    await step('more of the first', () => p10.fillUpTo(15, '1192'))
    await step('at the other points', async () => {
      await p9.fillUpTo(3, '1192')
      await p11.fillUpTo(2, '1194')
      await p11.fillUpTo(6, '1192')
    })
    await step('some off again', async () => {
      // Takes off the 2 containers of 1194, leaving 4 of 1192 at 15 kg each: the 60 kg expected at
      // the end.
      await p11.button('Mercancía').click()
      await app.popup.getByRole('article').filter({ hasText: 'P/0001194' }).getByRole('button').click()
      await app.answer('Eliminar')
      await multi.confirmPopup()
    })
    await step('another location', async () => {
      await p10.button('Envasado').click()
      const location = searchField(app.popup, 'Ubicación de los palés')
      await location.press('Quitar')
      await location.pick('MUE-2')
      await multi.confirmPopup()
    })
    await step('the finish', async () => {
      await p10.expectTotals(15, '187,50')
      await expect(p10.card).toContainText('UBICACIÓN MOD')
      await p10.button('Finalizar').click()
      await expect(app.toasts).toContainText('Palé finalizado 38425')
      await expect(multi.latest).toContainText('38425')
    })

    // One request only, with both bookings of 1192 merged into a line of 11. The order ids are 0
    // because none was taken.
    expect(erp.sent(FINISH)).toMatchObject([
      {
        query: {
          idPuntoPaletizado: '61',
          idArticuloTipoPale: '301',
          idPedidoVenta: '0',
          idLineaPedidoVenta: '0',
          verificarReservaDePalesAntesDeGeneraNuevoPaleDePedido: 'false',
        },
        body: [
          {
            LineaDeProduccion: { Id: 6 },
            Partida: { Numero: 1192 },
            CantidadEnvases: 11,
            CantidadKilos: 137.5,
          },
          { Partida: { Numero: 1194 }, CantidadEnvases: 4, CantidadKilos: 50, MovimientoDeRetrabajo: false },
        ],
      },
    ])
    expect(stockOf(erp, '38425')).toEqual([
      [1192, 11, 137.5],
      [1194, 4, 50],
    ])
    expect(pallet(erp, '38425')?.Ubicacion?.Codigo).toBe('MUE-2')
    await p10.expectTotals(0, '0,00')

    await step('reopened', async () => {
      await p10.reopen('38425')
      await expect(p10.card).toContainText('REABIERTO 38425')
      await p10.expectTotals(15, '187,50')
    })
    // The rise from 15 to 17 goes to 1194, which then has 6 containers and 75 kg. The pallet keeps
    // its serial, so no 38426 may appear.
    await step('changed', () => p10.fillUpTo(17, '1194'))
    await step('made again', async () => {
      await p10.button('Finalizar').click()
      await expect(app.toasts).toContainText('Palé retrabajado 38425')
    })

    expect(erp.sent(FINISH_REWORK)).toMatchObject([{ query: { modoRetrabajoPorKilos: 'false' } }])
    expect(stockOf(erp, '38425')).toEqual([
      [1192, 11, 137.5],
      [1194, 6, 75],
    ])
    expect(pallet(erp, '38426')).toBeUndefined()
    await expect(p10.card).not.toContainText('REABIERTO')
    await p10.expectTotals(0, '0,00')
    await p9.expectTotals(3, '30,00')
    await p11.expectTotals(4, '60,00')
    // Each booking has its label with the amount added, in order. The 30 kg later taken off at P11
    // keep theirs, and entries without `kilos` are left out.
    expect(
      erp.datos.etiquetas.flatMap(e => ('kilos' in e ? [[e.idPartida, e.envases, e.kilos]] : [])),
    ).toEqual([
      [192, 10, 125],
      [194, 4, 50],
      [192, 1, 12.5],
      [192, 3, 30],
      [194, 2, 30],
      [192, 4, 60],
      [194, 2, 25],
    ])
  })
