import { TipoComponentePersonalizacion } from '@tillora/common/personalizacion'
import { cargaDe } from '@tillora/common/respuesta'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { logError } from '@/js/utils/log'
import { callObtenerOperacionesPersonalizadasEntidadMultiple } from './personalizaciones'

const elementsOf = (frm: string | null) =>
  useAppConfigStore()
    .getPersonalizacionesFormularios.filter(({ Formulario }) => Formulario === frm)
    .flatMap(({ ElementosPersonalizados }) => ElementosPersonalizados ?? [])

export const ExistePersonalizacion = (frm: string | null, component: string) =>
  elementsOf(frm).some(({ ComponentesDeAplicacion }) => ComponentesDeAplicacion?.includes(component))

export const ExistePersonalizacionFlag = (frm: string, flag: string) =>
  elementsOf(frm).some(
    ({ TipoComponente, Valor }) => TipoComponente === TipoComponentePersonalizacion.Flag && Valor === flag,
  )

/** One request for all the entities of a list. Null when it fails: the list does without them. */
export async function ObtenerOperacionesPersonalizadasEntidadMultiple(
  entidades: { Id: number }[],
  TipoEntidad: number,
  Formulario: string,
  ComponenteDeAplicacion: string,
) {
  try {
    const reply = await callObtenerOperacionesPersonalizadasEntidadMultiple(
      entidades.map(({ Id }) => ({ TipoEntidad, ComponenteDeAplicacion, Formulario, Entidad: { Id } })),
    )
    return reply.Valor ? cargaDe(reply) : null
  } catch (error) {
    logError(error)
    return null
  }
}
