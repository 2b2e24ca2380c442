/*
 * Answers with the definitions for the entity's type, joined by code to the values stored for that
 * entity. An entity with no stored values still gets its definitions, with null as Valor.
 */
import type { DatoComplementario } from '@tillora/common/traceability/datosEntidad'
import { aceptada, get, type Peticion } from '../route'

const esDe =
  ({ query, numero }: Peticion) =>
  ({ tipoEntidad, idEntidad }: { tipoEntidad: string; idEntidad: number }) =>
    tipoEntidad === query.tipoEntidad && idEntidad === numero('idEntidad')

export const rutasDatosEntidad = [
  get('/api/Global/DatosComplementariosEntidad', peticion => {
    const { datos, query } = peticion
    const valores = datos.valoresComplementarios.find(esDe(peticion))?.porCodigo
    // The list of choices is taken out of the row and put back just for the exact text 'true'.
    return aceptada<DatoComplementario[]>(
      datos.definicionesComplementarias
        .filter(({ tipoEntidad }) => tipoEntidad === query.tipoEntidad)
        .map(({ tipoEntidad, ListaValoresParaSeleccion, ...dato }) => ({
          ...dato,
          Valor: valores?.[dato.Codigo] ?? null,
          ...(query.cargarListaValoresParaSeleccion === 'true' && { ListaValoresParaSeleccion }),
        })),
    )
  }),
]
