/*
 * Builds the fixed lists that contracts and their records choose from, such as varieties, zones,
 * tax rates and extra fields. Small helpers number the rows by position, so the order of the names
 * is part of the data.
 */
import { DcDataType, DcEntity, type MasterRows } from '@tillora/common/contracts/masterData'

/**
 * Ids start at 1 and follow position. Add new names at the end, since one inserted earlier shifts
 * the ids that other records hold.
 */
const nombrados = (...names: string[]) => names.map((name, index) => ({ id: index + 1, name }))

/**
 * Numbered by key order, so LAN is variety 2. Contract lines refer to a variety by this id, crops
 * by its code. Avoid codes that look like whole numbers, because JavaScript lists such keys first.
 */
const codificados = (nombres: Record<string, string>) =>
  Object.entries(nombres).map(([code, name], index) => ({ id: index + 1, code, name }))

/**
 * The code is repeated on each option, so the options still show their field once the download
 * flattens them into one list.
 */
const opciones = (code: string, ...values: string[]) => values.map(value => ({ code, value }))

const { Farmer, Field, Crop, ContractLine } = DcEntity

/**
 * A function, so each call yields fresh rows that can be changed without affecting another data
 * set. The mapped type makes a forgotten list a compile error. `business` in the tax rates lines
 * up with the positions in Business: 1 for CLV, 2 for VEX.
 */
export const createMaestros = (): { [Lista in keyof MasterRows]: MasterRows[Lista][] } => ({
  DataComplementary: [
    { code: 'REGEPA', name: 'Nº de REGEPA', dataType: 0, entity: Farmer, order: 1 },
    { code: 'ALTA', name: 'Socio desde', dataType: DcDataType.Date, entity: Farmer, order: 2 },
    {
      code: 'RIEGO',
      name: 'Riego',
      dataType: DcDataType.List,
      required: true,
      entity: Field,
      order: 1,
      values: opciones('RIEGO', 'Goteo', 'A manta', 'Secano'),
    },
    { code: 'ARBOLES', name: 'Árboles', dataType: DcDataType.Number, entity: Crop, order: 1 },
    { code: 'PATRON', name: 'Patrón', dataType: 3, entity: Crop, order: 2, defaultValue: 'Carrizo' },
    { code: 'CORTE', name: 'Recolectar desde', dataType: DcDataType.Date, entity: ContractLine, order: 1 },
  ],
  OwnershipTypes: nombrados('Propiedad', 'Arrendamiento', 'Aparcería'),
  QualityProtocols: nombrados('Producción integrada', 'Ecológico', 'Residuo cero'),
  Campaigns: nombrados('Campaña actual', 'Próxima campaña'),
  Varieties: codificados({
    NAV: 'Navelina',
    LAN: 'Lane Late',
    VAL: 'Valencia Late',
    CLE: 'Clemenules',
    ORO: 'Oronules',
    FIN: 'Limón Fino',
  }),
  Countries: Object.entries({ ES: 'España', FR: 'Francia', MA: 'Marruecos', PT: 'Portugal' }).map(
    ([id, name]) => ({ id, name }),
  ),
  FamiliesOfVarieties: codificados({ NAR: 'Naranjas', MAN: 'Mandarinas', LIM: 'Limones' }),
  WayToPay: codificados({ T30: 'Transferencia a 30 días', T60: 'Transferencia a 60 días', PAG: 'Pagaré' }),
  Retention: codificados({ R2: 'Agrícola 2 %', R0: 'Sin retención' }),
  Business: codificados({ CLV: 'Cítricos La Vega S. Coop. V.', VEX: 'La Vega Export S.L.' }),
  VatRate: [
    { id: 1, code: 'REAG', name: 'Régimen agrario 12 %', business: 1 },
    { id: 2, code: 'I4', name: 'Superreducido 4 %', business: 1 },
    { id: 3, code: 'EX', name: 'Exento', business: 2 },
  ],
  Zones: nombrados('Ribera Alta', 'Ribera Baja', 'La Safor'),
})
