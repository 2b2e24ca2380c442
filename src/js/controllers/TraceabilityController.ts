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
  <Field extends keyof State, Carga>(
    field: Field,
    call: () => Promise<Respuesta<Carga>>,
    open: (respuesta: Respuesta<Carga>) => State[Field],
  ) =>
  async () => {
    const isSameSession = watchSession()
    try {
      const respuesta = await call()
      if (respuesta.Valor && isSameSession()) useTraceabilityStore().$state[field] = open(respuesta)
    } catch (error) {
      logError(error)
    }
  }

function unreadable(): never {
  throw new UnreadableReply('The reply holds no data')
}

const listOf = <Row>(respuesta: Respuesta<Row[]>) =>
  respuesta.Mensaje ? masterList(cargaDe(respuesta)) : unreadable()

/** A line with an integration device works only with the points marked for it. */
export const conPuntosEnUso = (linea: LineaProduccion): LineaProduccion =>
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
    respuesta => masterList(cargaDe(respuesta) ?? []),
  ),
  ObtenerTodasLasUbicacionesDisponibles: loader('ubicacionesAlmacen', callObtenerUbicaciones, listOf),
  ObtenerTodasLasLineasDeProduccionDisponibles: loader(
    'lineasDeProduccion',
    callObtenerLineasDeProduccion,
    respuesta =>
      masterList(
        (cargaDe(respuesta) ?? unreadable()).map(linea =>
          linea.PuntosDePaletizado ? conPuntosEnUso(linea) : linea,
        ),
      ),
  ),
  ObtenerLineaPorDefectoDefinidaDelUsuarioAutentificado: loader(
    'lineasDeProduccionDelUsuarioDefinidaEnERP',
    callObtenerLineaPorDefectoDefinidaDelUsuario,
    respuesta => conPuntosEnUso(cargaDe(respuesta) ?? unreadable()),
  ),
}

/** No user waits for these loads: a screen opened at once may still find the fields empty. */
const CargarDatosNecesariosTrazabilidad = () => Promise.all(Object.values(loaders).map(load => load()))

export const TraceabilityController = {
  Initialize: CargarDatosNecesariosTrazabilidad,
  CargarDatosNecesariosTrazabilidad,
  ...loaders,
}
