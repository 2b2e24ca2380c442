/*
 * Works out what a device must add and remove to catch up with the data held here. The request
 * carries the last version seen and, per kind of record, the keys the device holds. One comparison
 * routine serves both downloads, master lists and business records, and each then shapes the
 * result into its own response. The reply carries the current counter, which the device can send
 * back next time.
 */
import type { EntityChanges } from '@tillora/common/contracts/entities'
import { MasterData, type Versions } from '@tillora/common/contracts/masterData'
import { objectEntries } from '@tillora/common/objects'
import type { Datos } from '../../data'

export interface Consulta {
  /**
   * Text in the request, turned into a number only when compared.
   */
  MaxVersion: string
  Versions: Versions
}

/** New: what has changed since the device's version. Gone: what only the device lists. */
function diferencias({ sincronizacionContratos }: Datos, { MaxVersion, Versions }: Consulta) {
  // Returning a generic function fixes the data and the request once, while each call still infers
  // its own record type.
  return <Registro extends { version: number }>(
    clase: number,
    registros: Registro[],
    claveDe: (registro: Registro) => string | number,
  ) => {
    // The keys arrive joined by commas. Splitting an empty string would yield one empty key, hence
    // the check: a missing or empty list means nothing to remove.
    const listadas = new Set(Versions[clase] ? Versions[clase].split(',') : [])
    const existentes = new Set(registros.map(registro => `${claveDe(registro)}`))
    // Keys '' and '0' belong to records without a real key yet. They are reported as removed only
    // when the setting asks for it.
    const cuenta = (clave: string) => sincronizacionContratos.borraClavesVacias || !['', '0'].includes(clave)
    // Strictly greater: a device at '5' receives version 6 but not 5.
    return {
      nuevos: registros.filter(({ version }) => version > +MaxVersion),
      borrados: [...listadas].filter(clave => !existentes.has(clave) && cuenta(clave)),
    }
  }
}

/**
 * Makes a shallow copy, so the stored record keeps its internal fields.
 */
const sin = <Registro extends object, Campo extends string>(registro: Registro, ...campos: Campo[]) =>
  Object.fromEntries(Object.entries(registro).filter(([campo]) => !campos.includes(campo as Campo))) as Omit<
    Registro,
    Campo
  >

function maestros(datos: Datos, consulta: Consulta) {
  // Master rows have no version of their own. All get this one, so a list is sent whole or not at
  // all.
  const version = datos.sincronizacionContratos.versionMaestros
  const grupos = objectEntries(datos.maestrosContratos).map(([lista, filas]) => {
    const { nuevos, borrados } = diferencias(datos, consulta)(
      MasterData[lista],
      filas.map(fila => ({ ...fila, version })),
      fila => ('id' in fila ? fila.id : fila.code),
    )
    // Options are lifted out of their rows into one flat list, attached below only to the
    // DataComplementary entry.
    const DataComplementaryList = nuevos.flatMap(fila => ('values' in fila && fila.values) || [])
    const NewData = nuevos.map(fila => sin(fila, 'version', 'values'))
    return [
      lista,
      { NewData, RemoveData: borrados, ...(lista === 'DataComplementary' && { DataComplementaryList }) },
    ]
  })
  return { MaxVersion: `${datos.sincronizacionContratos.version}`, ...Object.fromEntries(grupos) }
}

function entidades(datos: Datos, consulta: Consulta): EntityChanges {
  const de = diferencias(datos, consulta)
  const proveedores = de(MasterData.Farmers, datos.proveedores, ({ Codigo }) => Codigo)
  const fincas = de(MasterData.Fields, datos.fincas, ({ Codigo }) => Codigo)
  const cultivos = de(MasterData.Crops, datos.cultivosDeFinca, ({ code }) => code)
  const contratos = de(MasterData.Contracts, datos.contratosCompra, ({ id_external }) => id_external)
  // Lines carry no version and travel with their contract, so a changed contract sends all its
  // lines.
  const lineas = contratos.nuevos.flatMap(contrato => contrato.lineas)
  // Removed keys are text, which suits codes. Contract ids are turned back into numbers further
  // down.
  const porCodigo = (codigos: string[]) => codigos.map(Codigo => ({ Codigo }))

  return {
    MaxVersion: `${datos.sincronizacionContratos.version}`,
    Farmers: {
      NewData: proveedores.nuevos.map(proveedor => sin(proveedor, 'version', 'dcs')),
      RemoveData: porCodigo(proveedores.borrados),
      DataComplementary: proveedores.nuevos.flatMap(({ Codigo, dcs }) =>
        dcs.map(dc => ({ ...dc, farmer: Codigo })),
      ),
    },
    Fields: {
      NewData: fincas.nuevos.map(finca => sin(finca, 'version', 'dcs')),
      RemoveData: porCodigo(fincas.borrados),
      DataComplementary: fincas.nuevos.flatMap(({ Codigo, dcs }) =>
        dcs.map(dc => ({ ...dc, field: Codigo })),
      ),
    },
    Crops: {
      NewData: cultivos.nuevos.map(cultivo => sin(cultivo, 'version', 'dcs')),
      RemoveData: porCodigo(cultivos.borrados),
      DataComplementary: cultivos.nuevos.flatMap(({ code, dcs }) => dcs.map(dc => ({ ...dc, crop: code }))),
    },
    Contracts: {
      NewData: contratos.nuevos.map(contrato => sin(contrato, 'version', 'proveedor', 'lineas')),
      RemoveData: contratos.borrados.map(Id => ({ Id: Number(Id) })),
      NewDataLines: lineas.map(linea => sin(linea, 'dcs')),
      DataComplementary: lineas.flatMap(({ id_external, dcs }) =>
        dcs.map(dc => ({ ...dc, line: id_external })),
      ),
    },
  }
}

/** The kinds that the request lists tell which of the two downloads it is. */
export const descargar = (datos: Datos, consulta: Consulta) =>
  MasterData.Farmers in consulta.Versions ? entidades(datos, consulta) : maestros(datos, consulta)
