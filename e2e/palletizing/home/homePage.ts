/*
 * Gives the page's tests one set of locators, plus helpers that read or change the demo ERP's data
 * without the page. A test usually begins with openAt, which makes the point's line the default
 * one, opens the page, waits for its loads and chooses the point. The object it gives back serves
 * for taps and expectations, and its locators are looked up afresh at each use. The remaining
 * functions work on erp.datos, so that a test can compare the screen with what is stored, or act
 * as a second tablet.
 */
import { paleDe, registroAbierto, registroEn } from '@tillora/demo-erp/packing/buscar'
import { finalizarPale, iniciarPale } from '@tillora/demo-erp/packing/pales'
import { planificacionesDe } from '@tillora/demo-erp/packing/planificacion'
import { expect, type Erp, type Scene } from '../../fixtures'

export const HOME = '/production/traceability/palletizing/FrmPalletizingHome'

export function homePage({ app }: Pick<Scene, 'app'>) {
  const line = app.screen.locator('.linea-header')
  const now = app.screen.getByRole('region', { name: 'Ahora' })
  const points = app.screen.getByRole('region', { name: 'Puntos' }).getByRole('article')
  const cards = now.getByRole('article')
  const tool = (name: string) => now.locator('header').getByRole('button', { name })
  const latest = app.screen.getByRole('group', { name: 'Últimos palés' })

  /** Every load has answered. */
  async function settled() {
    // Both are needed: the points show that the line has come, and "Siguiente" stays disabled
    // while a load is under way.
    await expect(points.first()).toBeVisible()
    await expect(line.getByRole('button', { name: 'Siguiente' })).toBeEnabled()
  }

  return {
    now,
    points,
    cards,
    tool,
    latest,
    settled,
    line,
    inProgress: cards.filter({ hasText: 'En curso' }),
    start: cards.getByRole('button', { name: 'Iniciar' }),
    finish: cards.getByRole('button', { name: 'Finalizar palé' }),
    refresh: app.screen.getByRole('button', { name: 'Actualizar' }),
    // The tap goes to the first bold text, since a click on the card itself would land on its
    // centre, whatever stands there.
    select: (place: number) => cards.nth(place).locator('strong').first().click(),
    async choosePoint(place: number) {
      await points.nth(place).locator('strong').click()
      await settled()
    },
    /** Taps a button of a made pallet's row in the popup of latest pallets. */
    async madePallet(serial: string, action: string) {
      await latest.getByRole('button', { name: 'Ver más' }).click()
      // Gives the button without clicking it, so callers await twice: once for the popup, once for
      // the click.
      return app.popup.getByRole('listitem').filter({ hasText: serial }).getByRole('button', { name: action })
    },
  }
}

/** Opens the page at a point of the stand-in, whose id is that of its line followed by its place there. */
export async function openAt({ app, erp }: Pick<Scene, 'app' | 'erp'>, idPunto: number) {
  erp.datos.lineasPorDefecto = [{ usuario: 'demo', idLinea: Math.floor(idPunto / 10) }]
  await app.open(HOME)
  const home = homePage({ app })
  await home.settled()
  // Places count from 1 in the id and from 0 in the list, so 23 taps index 2. The first point
  // needs no tap.
  if (idPunto % 10 > 1) await home.choosePoint((idPunto % 10) - 1)
  return home
}

export function palletAt({ datos }: Erp, idPunto: number) {
  const registro = registroEn(datos, idPunto)
  return registro && paleDe(datos, registro.idPale)
}

export const pallet = ({ datos }: Erp, serial: string) =>
  datos.pales.find(({ NumeroSerie }) => NumeroSerie === serial)

/**
 * A pallet counts as made once it holds stock and no registro refers to it any more; an unknown
 * serial gives false.
 */
export const isMade = (erp: Erp, serial: string) =>
  !!pallet(erp, serial)?.Existencias.length &&
  !erp.datos.registros.some(r => r.idPale === pallet(erp, serial)?.Id)

export const ordersAt = ({ datos }: Erp, idPunto: number) =>
  planificacionesDe(datos, idPunto).map(({ idLineaPedido }) => idLineaPedido)

/** As another tablet does it: the pallet in progress is finished, and the next one of its order begun. */
export function beginNextPallet({ datos }: Erp, idPunto: number) {
  // The packaging is read before the pallet is finished, while its registro is still open.
  const { envasado } = registroAbierto(datos, idPunto)
  const { idLineaPedido } = finalizarPale(datos, idPunto)
  return iniciarPale(datos, idPunto, envasado, idLineaPedido)
}
