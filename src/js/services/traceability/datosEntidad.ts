/*
 * Reads the attached data and the complementary data of an entity, named by its id and its type.
 * The two reads belong to different API modules, hence the two resources.
 */
import type { Respuesta } from '@tillora/common/respuesta'
import type { DatoAdjunto, DatoComplementario } from '@tillora/common/traceability/datosEntidad'
import { ApiModule, resource } from '@/js/services/api'

const comun = resource(ApiModule.Common)
const global = resource(ApiModule.Global)

export const callObtenerDatosAdjuntosEntidadSeleccionada = (idEntidad: number, tipoEntidad: string) =>
  comun.get<Respuesta<DatoAdjunto[]>>('/DatosAdjuntosEntidad', { idEntidad, tipoEntidad })

/**
 * The flag has no default, so leaving it out passes undefined.
 */
export const callObtenerDatosComplementariosEntidadSeleccionada = (
  idEntidad: number,
  tipoEntidad: string,
  cargarListaValoresParaSeleccion?: boolean,
) =>
  global.get<Respuesta<DatoComplementario[]>>('/DatosComplementariosEntidad', {
    idEntidad,
    tipoEntidad,
    cargarListaValoresParaSeleccion,
  })
