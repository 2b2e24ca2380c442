import { cargaDe, type Respuesta } from '@tillora/common/respuesta'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import { watchSession } from '@/js/common/session'
import { UnreadableReply } from '@/js/services/api'
import { callObtenerArticulosDeTipoEnvase } from '@/js/services/traceability/articulos'
import {
  callObtenerLineaPorDefectoDefinidaDelUsuario,
  callObtenerLineasDeProduccion,
} from '@/js/services/traceability/lineas'
import { callObtenerTodasLasCantidadesNormalizadasPorEnvaseYProducto } from '@/js/services/traceability/paletizado/envasado'
import { callObtenerUbicaciones } from '@/js/services/traceability/ubicaciones'
import { masterList } from '@/js/stores/masterLists'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { logError } from '@/js/utils/log'

type State = ReturnType<typeof useTraceabilityStore>['$state']

/** A load that is refused or fails leaves its field as it was, and tells the user nothing. */
const loader =
  <Field extends keyof State, Payload>(
    field: Field,
    call: () => Promise<Respuesta<Payload>>,
    open: (reply: Respuesta<Payload>) => State[Field],
  ) =>
  async () => {
    const isSameSession = watchSession()
    try {
      const reply = await call()
      if (reply.Valor && isSameSession()) useTraceabilityStore().$state[field] = open(reply)
    } catch (error) {
      logError(error)
    }
  }

function unreadable(): never {
  throw new UnreadableReply('The reply holds no data')
}

const listOf = <Row>(reply: Respuesta<Row[]>) => (reply.Mensaje ? masterList(cargaDe(reply)) : unreadable())

/** A line with an integration device works only with the points marked for it. */
export const withPuntosInUse = (linea: LineaProduccion): LineaProduccion =>
  linea.DispositivoBaseDatos === null
    ? linea
    : {
        ...linea,
        PuntosDePaletizado: linea.PuntosDePaletizado?.filter(punto => punto.UsoEnIntegracion) ?? [],
      }

const loaders = {
  ObtenerTodasLasCantidadesNormalizadasPorEnvaseYProducto: loader(
    'cantidadesNormalizadasPorEnvaseYProducto',
    callObtenerTodasLasCantidadesNormalizadasPorEnvaseYProducto,
    listOf,
  ),
  ObtenerTodasLosArticulosDeTipoEnvaseDisponibles: loader(
    'articulosDeTipoEnvase',
    callObtenerArticulosDeTipoEnvase,
    reply => masterList(cargaDe(reply) ?? []),
  ),
  ObtenerTodasLasUbicacionesDisponibles: loader('ubicacionesAlmacen', callObtenerUbicaciones, listOf),
  ObtenerTodasLasLineasDeProduccionDisponibles: loader(
    'lineasDeProduccion',
    callObtenerLineasDeProduccion,
    reply =>
      masterList(
        (cargaDe(reply) ?? unreadable()).map(linea =>
          linea.PuntosDePaletizado ? withPuntosInUse(linea) : linea,
        ),
      ),
  ),
  ObtenerLineaPorDefectoDefinidaDelUsuarioAutentificado: loader(
    'lineasDeProduccionDelUsuarioDefinidaEnERP',
    callObtenerLineaPorDefectoDefinidaDelUsuario,
    reply => withPuntosInUse(cargaDe(reply) ?? unreadable()),
  ),
}

/** No user waits for these loads: a screen opened at once may still find the fields empty. */
const CargarDatosNecesariosTrazabilidad = () => Promise.all(Object.values(loaders).map(load => load()))

export const TraceabilityController = {
  Initialize: CargarDatosNecesariosTrazabilidad,
  CargarDatosNecesariosTrazabilidad,
  ...loaders,
}
