/*
 * Seeds the contracts area with a handful of suppliers, fields and crops, and puts the contracts
 * through the ordinary save function so that they obey its rules. Suppliers and fields must
 * therefore be in place before any contract. A second, optional seed adds thousands of records in
 * bulk, with keys computed to stay clear of the small set.
 */
import { ContractState, PriceType, type ContractBody } from '@tillora/common/contracts/entities'
import dayjs from 'dayjs'
import type { Datos } from '../../data'
import { png } from '../../files/png'
import { guardarContrato } from './guardar'
import { contornoDe } from './parcelas'
import type { Cultivo, Finca, Proveedor } from './records'

/**
 * The phone number is built from the NIF: '20745318K' gives 600074531. The tax rate follows the
 * company, REAG for CLV and EX for any other.
 */
const proveedor = (Codigo: string, Nombre: string, Identificador: string, Empresa = 'CLV'): Proveedor => ({
  Codigo,
  Nombre,
  Identificador,
  PaisEmisor: 'ES',
  Email: `${Codigo.toLowerCase()}@example.com`,
  Numero: `600${Identificador.slice(1, 7)}`,
  NombreDireccion: 'Domicilio fiscal',
  TipoVia: '6',
  NombreVia: 'Mayor, 12',
  PaisDireccion: 'ES',
  Empresa,
  TipoIva: Empresa === 'CLV' ? 'REAG' : 'EX',
  Retencion: 'R2',
  FormaPago: 'T30',
  dcs: [],
  version: 1,
})

/**
 * The Id picks the parcel: 49,001 gives column 21, row 30. Columns span 50 and rows 10, so
 * outlines repeat after 500 consecutive ids. The default area is close to what the register
 * computes for those rows.
 */
const finca = (Id: number, Codigo: string, Nombre: string, Agricultor: string, metros = 3905): Finca => ({
  Id,
  Codigo,
  Nombre,
  Agricultor,
  SuperficieCultivable: metros,
  Id_RegimenTenencia: 1,
  Id_Zona: 1,
  GeoJson: contornoDe({ columna: 20 + (Id % 50), fila: 30 + (Math.floor(Id / 50) % 10) }),
  dcs: [{ code: 'RIEGO', value: 'Goteo' }],
  version: 1,
})

function cultivo(datos: Datos, code: string, field: string, variety: string, name: string): Cultivo {
  // Needs the master lists already in the data. A code they lack leaves the name undefined.
  const varietyName = datos.maestrosContratos.Varieties.find(variedad => variedad.code === variety)?.name
  const plantationDate = '2014-03-18T09:30:00'
  return { code, field, variety, varietyName, name, surface: 3000, plantationDate, dcs: [], version: 1 }
}

/**
 * Counted from the current day, so seeded contracts stay in force whenever the seed runs.
 */
const dentroDe = (dias: number) => dayjs().add(dias, 'day').format('YYYY-MM-DD')

type Linea = [variedad: number, kilos: number, precio: number, tipo?: number]

/**
 * Id 0 makes the save function treat it as new. In each line the first number is the variety's id,
 * not its code, and the amount is rounded to whole units: 14,000 * 0.28 = 3,920.
 */
const contrato = (Provider: string, Field: string, State: number, lineas: Linea[]): ContractBody => ({
  Id: 0,
  Date: dentroDe(-20),
  StartDate: dentroDe(-20),
  EndDate: dentroDe(70),
  Provider,
  State,
  Lines: lineas.map(([Article, Quantity, Price, tipo = PriceType.PerKg]) => ({
    Id: 0,
    Article,
    Quantity,
    Price,
    Amount: Math.round(Quantity * Price),
    PriceType: tipo,
    Field,
    DataComplementary: [],
  })),
  Images: [],
  SendEmail: false,
})

/** An orange among leaves. Tiny: every test seeds them. */
const foto = (centro: number) => ({
  name: 'ImagenContrato',
  image: png(32, 24, (x, y) => (Math.hypot(x - centro, y - 12) < 8 ? [255, 143, 31] : [30, 96, 52])).toString(
    'base64',
  ),
})

export function seed(datos: Datos) {
  // Added at the front, in the order written. P003 appears twice, once for each company it deals
  // with.
  datos.proveedores.unshift(
    proveedor('P001', 'Vicente Ferrer Peris', '20745318K'),
    proveedor('P002', 'Amparo Ferrando Gil', '73560214M'),
    proveedor('P003', 'Agrícola Els Tarongers S.L.', 'B96204175'),
    proveedor('P003', 'Agrícola Els Tarongers S.L.', 'B96204175', 'VEX'),
    proveedor('P004', 'Salvador Ferris Camps', '19874406T'),
  )
  datos.fincas.unshift(
    finca(49_001, 'F001', 'Hort de la Barraca', 'P001'),
    finca(49_002, 'F002', 'El Racó', 'P001'),
    finca(49_003, 'ALZ-17', 'La Casella', 'P002', 12_345.67),
    { ...finca(49_004, 'F004', 'Partida del Molí', 'P003', 28_400), GeoJson: null },
  )
  // The spreads add or replace a few fields, which gives one crop with a campaign and protocols
  // and another with a smaller area.
  datos.cultivosDeFinca.unshift(
    { ...cultivo(datos, 'C001', 'F001', 'NAV', 'Bancal de arriba'), campaign: 1, protocols: '1,3' },
    { ...cultivo(datos, 'C002', 'F001', 'CLE', 'Junto a la acequia'), surface: 900 },
    cultivo(datos, 'C003', 'ALZ-17', 'LAN', 'Toda la finca'),
    cultivo(datos, 'C004', 'F004', 'VAL', 'Plantación joven'),
  )
  const { Firm, Proposal } = ContractState
  // A newly inserted contract is returned as the stored object, so this marks it signed without
  // any signature image.
  guardarContrato(datos, contrato('P001', 'F001', Firm, [[1, 14_000, 0.28]])).signed = true
  guardarContrato(
    datos,
    contrato('P002', 'ALZ-17', Proposal, [
      [2, 22_000, 0.31],
      [4, 5000, 0.42, PriceType.LumpSum],
    ]),
  )
  // The three centres shift the orange sideways, so the pictures can be told apart.
  guardarContrato(datos, {
    ...contrato('P003', 'F004', Proposal, [[3, 60_000, 0.25]]),
    Images: [10, 16, 22].map(foto),
  })
}

const NOMBRES = ['José', 'Carmen', 'Antonio', 'Rosa', 'Enrique', 'Teresa', 'Joaquín', 'Pilar']
const APELLIDOS = [
  'Albelda',
  'Boluda',
  'Climent',
  'Esteve',
  'Gimeno',
  'Llácer',
  'Martí',
  'Oliver',
  'Puig',
  'Tur',
]

/** 2,000 farmers with five fields each. */
export function seedLarge(datos: Datos) {
  for (let numero = 1000; numero < 3000; numero++) {
    const nombre = `${NOMBRES[numero % 8]} ${APELLIDOS[numero % 10]} ${APELLIDOS[Math.floor(numero / 10) % 10]}`
    // Four fixed digits, the four of the number and a letter make up the nine characters of a NIF.
    datos.proveedores.push(proveedor(`P${numero}`, nombre, `2000${numero}A`))
    for (let orden = 0; orden < 5; orden++) {
      // Runs without gaps or overlaps from 490,000 (farmer 1000, first field) to 499,999 (farmer
      // 2999, last field), well away from the ids of the small seed.
      const id = 485_000 + numero * 5 + orden
      datos.fincas.push(finca(id, `G${id}`, `Parcela ${id % 10_000}`, `P${numero}`))
      // Only the first of each farmer's five fields gets a crop, which makes 2,000 crops for
      // 10,000 fields.
      if (!orden) datos.cultivosDeFinca.push(cultivo(datos, `C${id}`, `G${id}`, 'NAV', 'Toda la finca'))
    }
  }
}
