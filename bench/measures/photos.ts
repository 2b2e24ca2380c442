/*
 * Measures what photos cost, in opening the farmers' page and in sending one changed crop. Both
 * functions take the photos per contract and return the work for a tablet. The contracts enter the
 * ERP's data first, because openPage then signs in and the app downloads them.
 */
import { randomBytes } from 'node:crypto'
import type { Tablet } from '../lab'
import { screens } from '../screen'
import { openPage } from './openPage'

const CONTRACTS = 40
/**
 * In base64 these become 533,336 characters.
 */
const PHOTO_BYTES = 400_000

/** A buyer's contracts, each with as many photos. They are never drawn. */
function drawUpContracts({ erp }: Tablet, photos: number) {
  erp.reset('demo') // Reading 2,000 farmers would hide what the photos take.
  const { contratosCompra } = erp.datos
  // Random bytes hardly compress, as with real JPEGs. The contracts share these strings, yet the
  // replies carry them for each: 40 contracts of 5 photos make 80 MB before base64.
  const images = Array.from(
    { length: photos },
    () => `data:image/jpeg;base64,${randomBytes(PHOTO_BYTES).toString('base64')}`,
  )
  // Copies of the second contract that differ from it in their images and their ids, 900,001 to
  // 900,040.
  for (let id = 1; id <= CONTRACTS; id++)
    contratosCompra.push({ ...contratosCompra[1]!, id_external: 900_000 + id, images })
}

export const farmersPage = (photos: number) => (tablet: Tablet) => {
  drawUpContracts(tablet, photos)
  return openPage(tablet, screens.farmers!)
}

/**
 * Leaves one edit unsent and ends where the button "Sincronizar" is, whose tap openPage then
 * times.
 */
async function changeCrop({ page, menuEntry, quiet }: Tablet) {
  const shown = page.locator('.page-current, .modal-in')
  const tap = (name: string) => shown.getByRole('button', { name }).last().click()
  await menuEntry('Contratos de compra').click()
  await shown.getByRole('textbox').fill('casella')
  await page.keyboard.press('Enter')
  await tap('Toda la finca')
  await tap('Editar')
  await shown.getByLabel('Descripción').fill('Media finca')
  await tap('Guardar')
  await tap('Hay cambios sin enviar')
  // Requests still open from the edit would otherwise run into the timed tap.
  await quiet()
}

/** Of one changed crop. */
export const synchronisation = (photos: number) => (tablet: Tablet) => {
  drawUpContracts(tablet, photos)
  return openPage(tablet, {
    contracts: true,
    prepare: changeCrop,
    taps: ['Sincronizar'],
    rows: ['.uc-acordeon section:nth-child(2) .is-done'],
  })
}
