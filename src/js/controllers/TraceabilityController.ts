/*
 * Fills the traceability store with the master data that its screens need: quantities, container
 * articles, locations, production lines and the user's default line. Each load is built by
 * `loader`, which asks the ERP, opens the reply and writes one field.
 * `CargarDatosNecesariosTrazabilidad` runs them side by side through `loadPart`, which skips parts
 * already there, and gives one message if any of them reports a failure.
 */
import { cargaDe, type Respuesta } from '@tillora/common/respuesta'
import type { LineaProduccion } from '@tillora/common/traceability/linea'
import { watchSession } from '@/js/common/session'
import { callObtenerArticulosDeTipoEnvase } from '@/js/services/traceability/articulos'
import {
  callObtenerLineaPorDefectoDefinidaDelUsuario,
  callObtenerLineasDeProduccion,
} from '@/js/services/traceability/lineas'
import { callObtenerTodasLasCantidadesNormalizadasPorEnvaseYProducto } from '@/js/services/traceability/paletizado/envasado'
import { callObtenerUbicaciones } from '@/js/services/traceability/ubicaciones'
import type { ConfigurationPart } from '@/js/stores/configuration'
import { masterList } from '@/js/stores/masterLists'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { logError } from '@/js/utils/log'
import { loadPart } from './loadPart'
import { tellIncompleteConfiguration } from './tellIncompleteConfiguration'

type State = ReturnType<typeof useTraceabilityStore>['$state']

/** A load that is refused or fails leaves its field as it was. Gives false when a failure leaves it empty. */
function loader<Field extends keyof State & ConfigurationPart, Payload>(
  field: Field,
  call: () => Promise<Respuesta<Payload>>,
  open: (reply: Respuesta<Payload>) => State[Field],
) {
  async function load() {
    // Taken before the request, so that a reply for a user who has since signed out is not stored.
    const isSameSession = watchSession()
    try {
      const reply = await call()
      // A refused reply is not opened, so its text need not be readable.
      const value = reply.Valor && open(reply)
      // An empty list is truthy and replaces the old one; null or a refusal does not.
      if (value && isSameSession()) useTraceabilityStore().$state[field] = value
      // True after a refusal too: the ERP has answered, so `loadPart` does not ask again in this
      // session.
      return true
    } catch (error) {
      logError(error)
      // After a logout nobody needs the message. Otherwise older data in the field is good enough
      // to go on with, and the part counts as loaded.
      return !isSameSession() || !!useTraceabilityStore().$state[field]
    }
  }
  // The field's name doubles as the part's name for `loadPart`.
  return Object.assign(load, { field })
}

const listOf = <Row>(reply: Respuesta<Row[]>) => masterList(cargaDe(reply))

/** A line with an integration device works only with the points marked for it. */
export const withPuntosInUse = (linea: LineaProduccion): LineaProduccion =>
  linea.DispositivoBaseDatos
    ? {
        ...linea,
        PuntosDePaletizado: linea.PuntosDePaletizado?.filter(punto => punto.UsoEnIntegracion) ?? [],
      }
    : linea

/**
 * The loads differ in what they make of an empty payload: the container articles become an empty
 * list, while the others leave their field as it was. In the list of lines, one without points is
 * passed on unfiltered, so its null survives.
 */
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
        cargaDe(reply)?.map(linea => (linea.PuntosDePaletizado ? withPuntosInUse(linea) : linea)) ?? null,
      ),
  ),
  ObtenerLineaPorDefectoDefinidaDelUsuarioAutentificado: loader(
    'lineasDeProduccionDelUsuarioDefinidaEnERP',
    callObtenerLineaPorDefectoDefinidaDelUsuario,
    reply => {
      // Null when the user has no default line, which leaves the field untouched.
      const linea = cargaDe(reply)
      return linea && withPuntosInUse(linea)
    },
  ),
}

/**
 * No user waits for these loads: a screen opened at once may still find the fields empty. A failure is told:
 * without the weights a container counts as one kilo.
 */
async function CargarDatosNecesariosTrazabilidad() {
  // The loads catch their own errors, so one that fails does not cut the others short.
  const outcomes = await Promise.all(Object.values(loaders).map(load => loadPart(load.field, load)))
  if (outcomes.includes(false)) tellIncompleteConfiguration()
}

/**
 * A load called from here by its own name bypasses `loadPart` and asks the ERP every time.
 */
export const TraceabilityController = {
  Initialize: CargarDatosNecesariosTrazabilidad,
  CargarDatosNecesariosTrazabilidad,
  ...loaders,
}
