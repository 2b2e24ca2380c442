/*
 * Covers the conversion of raw server values, the choice of parameters to ask for, the fields sent
 * with each, and what is stored after a good, empty, malformed or failed reply. The tests go
 * through the public functions and look at the result in localStorage. All of them share the one
 * value set of the module, which is why it is reset before each.
 */
import type { ParametroConfiguracion } from '@tillora/common/parametros'
import { beforeEach, expect, it } from 'vitest'
import { convertParamValue } from './convert'
import {
  ConfigurationParameterReturnType as Type,
  initConfigurationParams,
  resetParams,
  useParamRef,
} from './index'

const stored = () => JSON.parse(localStorage.getItem('configurationParams')!)
const reply = (...values: [string, unknown][]) =>
  values.map(([Codigo, Valor]) => ({ Codigo, LugarDefinicionParametro: 0, Valor }))

/**
 * Records the request and answers it with an empty list, so that nothing is assigned. The result
 * maps each code to the other fields sent with it.
 */
async function requested(moduleIds: number[], processIds: number[]) {
  let sent: ParametroConfiguracion[] = []
  // The comma expression stores the request and then returns the empty list.
  await initConfigurationParams(moduleIds, processIds, async request => ((sent = request), []))
  return Object.fromEntries(sent.map(({ Codigo, ...rest }) => [Codigo, rest]))
}

beforeEach(resetParams)

// Each row lists inputs that share one result. '7.9' gives 7, so the fraction is dropped, and
// 'default' marks the inputs that cannot be converted.
it.each([
  ['BOOLEAN', [true, 'SI', ' Yes ', '1', 'S', 'N'], true],
  ['BOOLEAN', [false, ' No', '0', 'FALSE', ''], false],
  ['BOOLEAN', [1, null], 'default'],
  ['NUMBER', [7, '7', '7.9'], 7],
  ['NUMBER', [0, '0'], 0],
  ['NUMBER', ['abc', true], 'default'],
  ['JSON', ['{"a":1}'], { a: 1 }],
  ['JSON', ['{"a"', 5], 'default'],
  ['STRING', [''], ''],
] as const)('%s: %j gives %j', (type, values, expected) => {
  for (const value of values)
    expect(convertParamValue({ returnType: Type[type], defaultValue: 'default' }, value)).toEqual(expected)
})

it('asks for no parameter of a module that the user lacks: an ERP without it may refuse them all', async () => {
  expect(Object.keys(await requested([], []))).toEqual([
    'PermitirEstablecerEntornoDeTrabajo',
    'ForzarVisibilidadBarraInformativa',
  ])
})

// The rows for HoraInicioJornada show that module and process must both fit: 7529 with 10824 is
// asked for, but changing either one is enough to leave it out.
it.each([
  ['DigitosNivel6', [], [10886], true],
  ['NoPermitirModificarMarcajePresencia', [7546], [], true],
  ['UsoLotesMovilidad', [], [6624], true],
  ['UsoLotesMovilidad', [7529], [7636], false],
  ['AlertaSonoraVibracionLecturaCodigoBarras', [7529], [9728], true],
  ['HoraInicioJornada', [7529], [10824], true],
  ['HoraInicioJornada', [7529], [7633], false],
  ['HoraInicioJornada', [7546], [10824], false],
])('%s with modules %j and processes %j is asked for: %s', async (name, modules, processes, expected) => {
  expect(name in (await requested(modules, processes))).toBe(expected)
})

it('tells the ERP where each parameter is defined', async () => {
  const sent = await requested([7529], [7633, 7636, 6624])
  // toEqual ignores keys that are undefined, so the request fields that this parameter does not
  // set need no mention.
  expect(sent.trabajarConNumerosDeSerie).toEqual({ LugarDefinicionParametro: 1 })
  expect(sent.UsoLotesMovilidad).toEqual({
    LugarDefinicionParametro: 0,
    Componente: 'TrazabilidadAutomatizada',
    CodigoCasoUso: 'TRAUT900',
  })
  expect(sent.UbicacionDefectoEntrada).toMatchObject({
    NombreEntidad: 'Almacen.UbicacionJSON',
    CampoBusqueda: 'Id',
  })
})

it('stores the first exact match of each parameter asked for, and the default of the others', async () => {
  // Set to the opposite of its default, so that the true expected below can only come from the
  // load.
  useParamRef('EliminarReservaAnteriorExpediciones').value = false
  await initConfigurationParams([], [10886, 9667], async () =>
    reply(
      ['DigitosNivel6', '4'],
      ['DigitosNivel6', '5'],
      ['prefijocodigofinca', 'F'],
      ['UsoLotesMovilidad', true],
    ),
  )
  // '4' wins over the later '5'; 'prefijocodigofinca' differs in case and so matches nothing;
  // UsoLotesMovilidad was not asked for, so the true in the reply is ignored.
  expect(stored()).toMatchObject({
    DigitosNivel6: 4,
    PrefijoCodigoFinca: null,
    UsoLotesMovilidad: false,
    EliminarReservaAnteriorExpediciones: true,
  })
  resetParams()
  expect(stored().DigitosNivel6).toBe(null)
})

it.each([
  ['is empty', async () => []],
  ['is no list', async () => 'junk' as never],
  ['fails', () => Promise.reject(new Error('offline'))],
])('keeps the values asked for, and only those, when the reply %s', async (_, fetchParams) => {
  useParamRef('DigitosNivel6').value = 4
  useParamRef('UsoLotesMovilidad').value = true
  // A rejected fetch also rejects this call. It is swallowed here because only the stored values
  // matter.
  await initConfigurationParams([], [10886], fetchParams).catch(() => {})
  // Process 10886 asks for DigitosNivel6, which keeps its 4; the other is not asked for and falls
  // back to false.
  expect(stored()).toMatchObject({ DigitosNivel6: 4, UsoLotesMovilidad: false })
})
