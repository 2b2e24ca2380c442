/*
 * Pins the exact procedure calls, in order, that a search and a reload send to a fake ERP. Both
 * tests pass one filter with only a warehouse, a location and a date, so the text of each request
 * shows how that read writes the date and each filter that is not set.
 */
import type { ParametroSP } from '@tillora/common/respuesta'
import { expect, it } from 'vitest'
import { fakeErp } from '@/js/services/fakeErp'
import { emptyFilter } from './recuento'
import { readForReload, readForSearch } from './recuentoReads'

const erp = fakeErp()
const named = (Id: number) => ({ Id, Codigo: '', Nombre: '' })
/**
 * 23:30 is local time on 5 March, as months count from 0. In a zone behind UTC the ISO text
 * already says 6 March, and the expected requests still name the 5th.
 */
const filter = {
  ...emptyFilter(),
  warehouse: named(1),
  location: named(2),
  date: new Date(2025, 2, 5, 23, 30).toISOString(),
}

const sent = () =>
  erp.requests.map(({ body }) => {
    const { NombreSP, Parametros } = body as { NombreSP: string; Parametros: ParametroSP[] }
    return [NombreSP, ...Parametros.map(({ NombreParametro, Valor }) => `${NombreParametro}=${Valor}`)].join(
      ' ',
    )
  })

it('a search reads the counts and then the stock', async () => {
  await readForSearch(filter)
  expect(sent()).toEqual([
    'APPTILLORA_RecuentoExistencias FechaRecuento=2025-03-05 IdArticulo=0 IdAlmacen=1 Ubicacion=2 FamiliaArticulo=0 IdUnidadLogistica=0',
    'APPTILLORA_ExistenciasAFechaParaRecuento fecha=05/03/2025 IdArticulo=0 IdAlmacen=1 Ubicacion=2 FamiliaArticulo=null IdUnidadLogistica=null IdCentro=null',
  ])
})

it('a reload reads them the other way round, with its own forms of date and of no value', async () => {
  await readForReload(filter)
  expect(sent()).toEqual([
    'APPTILLORA_ExistenciasAFechaParaRecuento fecha=05/03/2025 IdArticulo=0 IdAlmacen=1 Ubicacion=2 FamiliaArticulo=0 IdUnidadLogistica=null IdCentro=null',
    expect.stringMatching(
      /^APPTILLORA_RecuentoExistencias FechaRecuento=2025\/03\/05 .+ IdArticulo=null IdAlmacen=1 Ubicacion=2 FamiliaArticulo=null IdUnidadLogistica=null$/,
    ),
  ])
})
