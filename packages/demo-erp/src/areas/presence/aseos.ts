/*
 * Runs the queue for toilet breaks on a production line. A request begins as pedida, becomes fuera
 * when authorised and terminada when revoked, and its row stays in salidasAseo. On leaving, the
 * worker's clocking in force, if there is one, is marked fueraDeLinea. Authorising looks only
 * among those waiting and revoking only among those out, so neither step can be taken out of turn.
 */
import type { PeticionSalidaAseos } from '@tillora/common/production/presencia'
import type { Trabajador } from '@tillora/common/sujetos'
import { lineaDe, porId, siguienteId } from '../../packing/buscar'
import { below, get, lowerCase, post, rechazar, valida, type Peticion } from '../../route'
import { marcajeEnVigor, trabajadorDe } from './marcajes'

export interface SalidaAseo {
  Id: number
  idLinea: number
  idTrabajador: number
  estado: 'pedida' | 'fuera' | 'terminada'
  NumeroAseo: PeticionSalidaAseos['NumeroAseo']
}
type Estado = SalidaAseo['estado']

const salidas = ({ datos, numero }: Peticion, estado: Estado) =>
  datos.salidasAseo.filter(
    salida => salida.idLinea === numero('idLineaProduccion') && salida.estado === estado,
  )

const salidaDelTrabajador = (peticion: Peticion, estado: Estado) =>
  salidas(peticion, estado).find(({ idTrabajador }) => idTrabajador === peticion.numero('idTrabajador'))

const listar = (estado: Estado) => (peticion: Peticion) => {
  const filas = salidas(peticion, estado).map(({ Id, idTrabajador, NumeroAseo }): PeticionSalidaAseos => ({
    Id,
    Trabajador: trabajadorDe(peticion.datos, idTrabajador),
    NumeroAseo,
  }))
  // An empty list is answered as an empty text, not as [].
  return valida(filas.length ? filas : '')
}

export const rutasAseos = below('/api/Produccion', [
  get('/ObtenerTrabajadoresFueraDeLinea', listar('fuera')),
  get('/ObtenerTrabajadoresEnColaParaSalidaDeLinea', listar('pedida')),

  post<Trabajador[]>('/PeticionSalidaDeTrabajadorDeLineaParaAseos', peticion => {
    const { datos, body, numero } = peticion
    const linea = lineaDe(datos, numero('idLineaProduccion'))
    if (!linea.ZonasAutorizadasAseos?.length) rechazar('La línea no tiene zonas de aseo.')
    // Someone already waiting or out on this line gets no second request, while a finished one
    // does not stand in the way. The Set below drops workers sent twice in one body.
    const abiertas = [...salidas(peticion, 'pedida'), ...salidas(peticion, 'fuera')]
    for (const idTrabajador of new Set(body.map(({ Id }) => Id)))
      if (!abiertas.some(salida => salida.idTrabajador === idTrabajador))
        datos.salidasAseo.push({
          Id: siguienteId(datos),
          idLinea: linea.Id,
          idTrabajador,
          estado: 'pedida',
          NumeroAseo: '',
        })
    return valida()
  }),

  post('/AutorizarSalidaDeTrabajadorDeLineaParaAseos', peticion => {
    const salida = salidaDelTrabajador(peticion, 'pedida') ?? rechazar('El trabajador no está en la cola.')
    // A line without a maximum counts as 0, so nobody may leave it. With a maximum of 2, the
    // request is granted at 1 out and refused at 2.
    const maximo = lineaDe(peticion.datos, salida.idLinea).TrabajadoresFueraLineaAutorizados ?? 0
    if (salidas(peticion, 'fuera').length >= maximo)
      rechazar(`Ya hay ${maximo} trabajadores fuera de la línea.`)
    salida.estado = 'fuera'
    const marcaje = marcajeEnVigor(peticion.datos, salida.idTrabajador)
    if (marcaje) marcaje.fueraDeLinea = true
    return valida()
  }),

  post('/RevocarSalidaDeTrabajadorDeLineaParaAseos', peticion => {
    const salida =
      salidaDelTrabajador(peticion, 'fuera') ?? rechazar('El trabajador no está fuera de la línea.')
    salida.estado = 'terminada'
    // Clears the mark from all clockings of the worker, since the one marked on leaving may no
    // longer be the one in force.
    for (const marcaje of peticion.datos.marcajes)
      if (marcaje.idTrabajador === salida.idTrabajador) delete marcaje.fueraDeLinea
    return valida()
  }),

  post<PeticionSalidaAseos[]>('/PeticionesSalidaAseos', ({ datos, body }) => {
    // Only NumeroAseo is copied from the body, so the state and the worker of a request cannot be
    // changed this way.
    for (const { Id, NumeroAseo } of body)
      Object.assign(porId(datos.salidasAseo, Id) ?? rechazar('La petición ya no existe.'), { NumeroAseo })
    return valida()
  }),
]).map(lowerCase)
