/*
 * Answers which custom operations a form shows for an entity, and records the buttons that are
 * run. A lookup filters the stored rows by form, component and entity, then ties a button to the
 * entity asked about. Running an action appends to accionesEjecutadas, which the next lookup reads
 * to mark that button as used. The customisation rows themselves stay as they were, so the used
 * state is worked out again on each query.
 */
import {
  TipoComponentePersonalizacion as Tipo,
  type ConsultaPersonalizacionApp,
  type FormularioPersonalizable,
  type OperacionesDeEntidad,
  type OperacionPersonalizada,
} from '@tillora/common/personalizacion'
import dayjs from 'dayjs'
import type { Datos } from '../../data'
import type { Accion } from './seeds/personalizaciones'
import { aceptada, below, get, post, rechazar } from '../../route'

/**
 * The type is tested first because the cast to Accion holds for buttons; other components give
 * null.
 */
const codigoDe = (operacion: OperacionPersonalizada) =>
  operacion.TipoComponente === Tipo.Boton ? (operacion.AccionEjecucion as Accion).Codigo : null

/** A button's action names its entity. Once it has run, the button looks inactive and says when. */
function paraEntidad(
  datos: Datos,
  operacion: OperacionPersonalizada,
  IdEntidad: number,
): OperacionPersonalizada[] {
  if (operacion.TipoComponente !== Tipo.Boton) return [operacion]
  const Codigo = codigoDe(operacion)
  const boton = { ...operacion, AccionEjecucion: { Codigo, IdEntidad } }
  // Runs are appended in order, so findLast gives the latest one when a button has run several
  // times for the same entity.
  const ultima = datos.accionesEjecutadas.findLast(
    accion => accion.Codigo === Codigo && accion.IdEntidad === IdEntidad,
  )
  if (!ultima) return [boton]
  const Valor = [{ NombreColumna: 'Fecha del aviso', Valor: ultima.fecha }]
  // After CALIDAD has run for entity 189 this gives two operations: the button with Valor 0, and
  // an "Aviso" holding the date of that run.
  return [
    { ...boton, Valor: 0 },
    { TipoComponente: Tipo.Concatenacion, Nombre: 'Aviso', Valor },
  ]
}

/**
 * A row without idsEntidad passes for any entity, because ?? turns the undefined into true,
 * whereas an empty list would match none. It needs flatMap since a used button yields two
 * operations.
 */
const operacionesDe = (
  datos: Datos,
  { Formulario, ComponenteDeAplicacion, Entidad }: ConsultaPersonalizacionApp,
) =>
  datos.personalizaciones
    .filter(fila => fila.Formulario === Formulario && fila.Componentes.includes(ComponenteDeAplicacion))
    .filter(({ idsEntidad }) => idsEntidad?.includes(Entidad.Id) ?? true)
    .flatMap(({ operacion }) => paraEntidad(datos, operacion, Entidad.Id))

export const rutasPersonalizaciones = below('/api/apps/personalizaciones', [
  get('/ObtenerOperacionesPersonalizadas', ({ datos }) =>
    aceptada<FormularioPersonalizable[]>(
      datos.personalizaciones.map(({ Formulario, Componentes, operacion }) => ({
        Formulario,
        ElementosPersonalizados: [
          {
            TipoComponente: operacion.TipoComponente,
            Valor: operacion.TipoComponente === Tipo.Flag ? operacion.Valor : undefined,
            ComponentesDeAplicacion: Componentes,
          },
        ],
      })),
    ),
  ),

  post<ConsultaPersonalizacionApp>('/ObtenerOperacionesPersonalizadasEntidad', ({ datos, body }) =>
    aceptada(operacionesDe(datos, body)),
  ),

  post<ConsultaPersonalizacionApp[]>('/ObtenerOperacionesPersonalizadasEntidadMultiple', ({ datos, body }) =>
    aceptada<OperacionesDeEntidad[]>(
      body.flatMap(consulta =>
        operacionesDe(datos, consulta).map(operacion => ({
          Entidad: consulta.Entidad,
          OperacionesPersonalizadas: [operacion],
        })),
      ),
    ),
  ),

  post<Accion>('/EjecutarAccionPersonalizada', ({ datos, body, url }) => {
    // Checked before the push, so an unknown code leaves no entry behind.
    if (!datos.personalizaciones.some(({ operacion }) => codigoDe(operacion) === body.Codigo))
      rechazar('La acción no existe.')
    const parametros = url.searchParams.getAll('parametrosJSON[]')
    // Codigo and IdEntidad come in with the body; paraEntidad later compares both to find this
    // run.
    datos.accionesEjecutadas.push({ ...body, parametros, fecha: dayjs().format('YYYY-MM-DDTHH:mm:ss') })
    return aceptada()
  }),
])
