/*
 * Saves and deletes suppliers, fields, crops and contracts the way an ERP would, refusing what
 * breaks its rules. Each save looks for the earlier record, makes its checks, then writes through
 * one helper and takes a new version, which is how the download later notices the change. Checks
 * come before any write, so a refused body changes nothing, and they depend on `rechazar` not
 * returning. Generated ids come from a single counter shared by fields, contracts and contract
 * lines.
 */
import {
  ContractState,
  type ContractBody,
  type CropBody,
  type DcBody,
  type FarmerBody,
  type FieldBody,
} from '@tillora/common/contracts/entities'
import type { Datos } from '../../data'
import { rechazar } from '../../route'
import { nuevaVersion } from './records'

const FIRMA = '#Firma'

const dcsDe = (datos: DcBody[]) => datos.map(({ Code, Value }) => ({ code: Code, value: Value }))
/**
 * Drops the time: '2014-03-18T09:30:00' becomes '2014-03-18T00:00:00'. With one fixed format,
 * dates can be compared as plain text.
 */
const conHora = (fecha: string) => `${fecha.slice(0, 10)}T00:00:00`
/**
 * Rounding to three decimals first removes binary noise. 1.005 * 100 is 100.49999999999999, which
 * would round to 100; as 100.500 it gives 101, so 1.01.
 */
const enCentimos = (importe: number) => Math.round(+(importe * 100).toFixed(3)) / 100
const nuevoId = (datos: Datos) => ++datos.contadores.id

/** The first free one of a series such as P001, P002. */
function nuevoCodigo(serie: string, usados: string[]) {
  const codigo = (numero: number) => serie + `${numero}`.padStart(3, '0')
  // The search starts after the number of entries, so earlier gaps stay unused. Five supplier
  // records ending in P004, with P003 held twice, give P006. Three digits is a minimum width: 1000
  // gives P1000.
  let numero = usados.length + 1
  while (usados.includes(codigo(numero))) numero++
  return codigo(numero)
}

/**
 * The one place where the orphan setting counts. With it on, a missing supplier or field is let
 * through.
 */
function exigir(datos: Datos, existe: boolean, mensaje: string) {
  if (!existe && !datos.sincronizacionContratos.aceptaHuerfanos) rechazar(mensaje)
}

const exigirProveedor = (datos: Datos, codigo: string) =>
  exigir(
    datos,
    datos.proveedores.some(({ Codigo }) => Codigo === codigo),
    `No existe el proveedor ${codigo}.`,
  )

const exigirFinca = (datos: Datos, codigo: string) =>
  exigir(
    datos,
    datos.fincas.some(({ Codigo }) => Codigo === codigo),
    `No existe la finca ${codigo}.`,
  )

function poner<Registro extends object>(
  lista: Registro[],
  anterior: Registro | undefined,
  registro: Registro,
) {
  // Updating in place keeps the object's identity and any fields the new record does not name,
  // such as a crop's campaign.
  if (anterior) Object.assign(anterior, registro)
  else lista.push(registro)
  // After an insert this is the stored object itself. After an update it is a separate one, and
  // changing it would not touch the list.
  return registro
}

/** But for a supplier's NIF, a record without its key is always a new one, so that what is sent twice shows twice. */
export function guardarProveedor(datos: Datos, body: FarmerBody) {
  const { proveedores } = datos
  const [direccion] = body.Direccion
  const [empresa] = body.ProveedorEmpresa
  // A supplier may have several records, one per company, all with the same code.
  const fichas = proveedores.filter(({ Codigo }) => Codigo === body.Codigo)
  if (body.Codigo && !fichas.length) rechazar(`No existe el proveedor ${body.Codigo}.`)
  const Identificador = body.Identificador.replace(/[\s.-]/g, '')
  // Fewer than two different digits means the NIF is still to come: an empty one or '00000000T'
  // skips both the format and the duplicate check.
  const estaPendiente = new Set(Identificador.replace(/\D/g, '')).size < 2
  if (!estaPendiente && !/^[A-Z\d]{9}$/i.test(Identificador))
    rechazar(`El NIF ${body.Identificador} no es válido.`)
  // Records with the body's own code are skipped, because a supplier's company records share one
  // NIF.
  const otro = proveedores.find(
    ({ Codigo, Identificador: nif }) =>
      !estaPendiente && Codigo !== body.Codigo && nif === Identificador.toUpperCase(),
  )
  if (otro) rechazar(`El proveedor ${otro.Codigo} ya tiene el NIF ${otro.Identificador}.`)

  // What belongs to the person, not to the company. The version is taken once, so all the
  // supplier's records change together.
  const comun = {
    Codigo:
      body.Codigo ||
      nuevoCodigo(
        'P',
        proveedores.map(({ Codigo }) => Codigo),
      ),
    Identificador,
    Nombre: body.Nombre,
    PaisEmisor: body.PaisEmisor,
    Email: body.Email,
    Numero: body.TelefonoMovil,
    NombreDireccion: direccion?.Nombre,
    TipoVia: direccion?.TipoVia,
    NombreVia: direccion?.NombreVia,
    PaisDireccion: direccion?.PaisDireccion,
    dcs: dcsDe(body.DatosComplementarios),
    version: nuevaVersion(datos),
  }
  for (const ficha of fichas) Object.assign(ficha, comun)
  // The company's terms go to the record of that company, or else to the supplier's first record.
  // Only a supplier with no record at all gets a new one.
  return poner(proveedores, fichas.find(({ Empresa }) => Empresa === empresa?.Empresa) ?? fichas[0], {
    ...comun,
    Empresa: empresa?.Empresa,
    TipoIva: empresa?.TipoIva,
    Retencion: empresa?.Retención,
    FormaPago: empresa?.FormaPago,
  })
}

export function guardarFinca(datos: Datos, body: FieldBody) {
  const { fincas } = datos
  const anterior = fincas.find(({ Id }) => Id === body.Id)
  if (body.Id && !anterior) rechazar(`No existe la finca ${body.Code}.`)
  if (fincas.some(finca => finca !== anterior && finca.Codigo === body.Code))
    rechazar(`Ya existe una finca con el código ${body.Code}.`)
  exigirProveedor(datos, body.Owner)

  // A code sent wins, then the one already held, and only then a generated one.
  const Codigo =
    body.Code ||
    anterior?.Codigo ||
    nuevoCodigo(
      'F',
      fincas.map(finca => finca.Codigo),
    )
  // Crops and contracts refer to the field by code, so a rename has to reach them. This must
  // precede `poner`, which overwrites the old code on the same object.
  for (const hijo of [...datos.cultivosDeFinca, ...datos.contratosCompra])
    if (hijo.field === anterior?.Codigo) hijo.field = Codigo
  return poner(fincas, anterior, {
    Id: body.Id || nuevoId(datos),
    Codigo,
    Nombre: body.Name,
    SuperficieCultivable: body.Surface,
    Agricultor: body.Owner,
    Id_RegimenTenencia: body.OwnershipType,
    GeoJson: body.GeoJson,
    Id_Zona: body.Zone,
    dcs: dcsDe(body.DataComplementary),
    version: nuevaVersion(datos),
  })
}

export function guardarCultivo(datos: Datos, body: CropBody) {
  const cultivos = datos.cultivosDeFinca
  const anterior = cultivos.find(({ code }) => code === body.Code)
  if (body.Code && !anterior) rechazar(`No existe el cultivo ${body.Code}.`)
  exigirFinca(datos, body.FarmCode)
  return poner(cultivos, anterior, {
    code:
      body.Code ??
      nuevoCodigo(
        'C',
        cultivos.map(({ code }) => code),
      ),
    name: body.Description,
    surface: body.Surface,
    field: body.FarmCode,
    variety: body.VarietyCode,
    varietyName: datos.maestrosContratos.Varieties.find(({ code }) => code === body.VarietyCode)?.name,
    plantationDate: conHora(body.PlantationDate),
    dcs: dcsDe(body.DataComplementary),
    version: nuevaVersion(datos),
  })
}

/**
 * Base64 of a PNG starts with these characters because of the format's fixed signature. Whatever
 * else arrives is labelled JPEG.
 */
const dataUrlDe = ({ image }: ContractBody['Images'][number]) =>
  `data:image/${image.startsWith('iVBOR') ? 'png' : 'jpeg'};base64,${image}`

/** A field's fruit is not bought twice. */
function exigirSinFirme(datos: Datos, { Lines, StartDate, EndDate }: ContractBody) {
  // The date ranges include both ends, so a contract starting the day another finishes overlaps
  // it. The contract being saved cannot match itself, since the caller has already refused to
  // change a firm one.
  const vendida = datos.contratosCompra
    .filter(
      ({ state, field, startDate, endDate }) =>
        state === ContractState.Firm &&
        field === Lines[0]?.Field &&
        startDate <= conHora(EndDate) &&
        conHora(StartDate) <= endDate,
    )
    .flatMap(({ lineas }) => lineas)
    .find(({ variety }) => Lines.some(({ Article }) => Article === variety))
  if (vendida) rechazar(`Esta finca ya tiene en firme un contrato de ${vendida.varietyName} en esas fechas.`)
}

export function guardarContrato(datos: Datos, body: ContractBody) {
  const anterior = datos.contratosCompra.find(({ id_external }) => id_external === body.Id)
  if (body.Id && !anterior) rechazar(`No existe el contrato ${body.Id}.`)
  if (anterior?.state === ContractState.Firm)
    rechazar(`El contrato ${body.Id} está en firme y no admite cambios.`)
  // The first line's field stands for the whole contract.
  const field = body.Lines[0]?.Field ?? rechazar('El contrato no tiene líneas.')
  exigirProveedor(datos, body.Provider)
  exigirFinca(datos, field)
  if (body.State === ContractState.Firm) exigirSinFirme(datos, body)

  // Fixed before the lines are built, because each line stores it. An Id of 0 counts as new.
  const id_external = body.Id || nuevoId(datos)
  const firma = body.Images.find(({ name }) => name === FIRMA)
  if (body.SendEmail) datos.correosDeContratos.push(body)
  // Once signed, a contract stays signed even if a later save brings no signature image, though
  // the stored image is then emptied. All lines are rebuilt with new ids on each save.
  return poner(datos.contratosCompra, anterior, {
    id_external,
    proveedor: body.Provider,
    field,
    startDate: conHora(body.StartDate),
    endDate: conHora(body.EndDate),
    state: body.State,
    signed: !!firma || !!anterior?.signed,
    signature: firma ? dataUrlDe(firma) : '',
    images: body.Images.filter(imagen => imagen !== firma).map(dataUrlDe),
    lineas: body.Lines.map(linea => ({
      id_external: nuevoId(datos),
      idContract: id_external,
      variety: linea.Article,
      varietyName: datos.maestrosContratos.Varieties.find(({ id }) => id === linea.Article)?.name ?? '',
      quantity: linea.Quantity,
      price: linea.Price,
      priceType: linea.PriceType,
      amount: enCentimos(linea.Amount),
      dcs: dcsDe(linea.DataComplementary),
    })),
    version: nuevaVersion(datos),
  })
}

export function borrarProveedor(datos: Datos, codigo: string) {
  // Fields hold their owner's code, so they have to go first. The deletion then drops every
  // company record of the supplier.
  if (datos.fincas.some(({ Agricultor }) => Agricultor === codigo)) rechazar('El proveedor tiene fincas.')
  datos.proveedores = datos.proveedores.filter(({ Codigo }) => Codigo !== codigo)
}

export function borrarFinca(datos: Datos, id: number) {
  // An unknown id leaves `finca` undefined, and the filter below then removes nothing.
  const finca = datos.fincas.find(({ Id }) => Id === id)
  if ([...datos.cultivosDeFinca, ...datos.contratosCompra].some(({ field }) => field === finca?.Codigo))
    rechazar('No se puede borrar una finca con cultivos o contratos.')
  datos.fincas = datos.fincas.filter(otra => otra !== finca)
}
