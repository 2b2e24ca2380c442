/*
 * Takes dumped goods back off the line. The lists show what each dump still has, and the two
 * recovery routes check the point, the partida and the quantities before handing over to
 * recuperar. That returns the goods to stock, lowers the dump and writes a recovery row, three
 * changes that must agree for the queue to add up.
 */
import type { ElementoRecuperar } from '@tillora/common/traceability/volcado'
import type { Datos } from '../../data'
import { poner } from '../../packing/almacen'
import { articuloDe, paleDe, palePor, partidaDe, porId, redondear, siguienteId } from '../../packing/buscar'
import { ahora } from '../../packing/fechas'
import { anadirMercancias } from '../../packing/mercancias'
import { comoUnidadParaVolcar } from '../../packing/respuestasVolcado'
import { UBICACIONES } from '../../packing/seeds/ubicaciones'
import type { Volcado } from '../../packing/tipos'
import { aceptada, below, get, rechazar } from '../../route'
import {
  comoRecuperable,
  comprobarVolcadorDeLinea,
  lineaDelVolcador,
  VOLCADO,
  volcadoDe,
  volcadosEn,
} from './entradas'

function comprobar(volcado: Volcado, envases: number, kilos: number) {
  // The condition is written as a negation so that NaN is refused too; a test for zero or less
  // would let it through.
  if (!(envases > 0 && kilos > 0)) rechazar('Los envases y los kilos deben ser mayores que cero.')
  // Each quantity has its own limit, and taking exactly what is left is allowed.
  if (envases > volcado.envases || kilos > volcado.kilos)
    rechazar(`De este volcado solo quedan ${volcado.envases} envases y ${volcado.kilos} kg.`)
}

/** The goods go back onto their pallet; those that came without one, loose to the reception. */
export function recuperar(datos: Datos, volcado: Volcado, envases: number, kilos: number) {
  // This must stay first, before any stock is touched, because nothing below checks the quantities
  // again.
  comprobar(volcado, envases, kilos)
  const Partida = partidaDe(datos, volcado.idPartida)
  const Producto = Partida.Articulo!
  // A pallet that is not found, as with idPale 0, sends the goods loose to the reception.
  const pale = porId(datos.pales, volcado.idPale)
  const Envase = articuloDe(datos, volcado.idEnvase, 'Envase')
  if (pale) anadirMercancias(datos, pale, [{ Producto, Envase, Partida, envases, kilos }])
  else
    poner(
      datos,
      { Articulo: Producto, Partida, Cantidad: kilos, CantidadEnvases: envases },
      UBICACIONES.recepcion,
    )

  // The same amounts leave the dump here and enter the recovery row below; entradasDe adds them
  // together to get the dump as made. Changing one without the other would falsify the queue.
  volcado.envases -= envases
  volcado.kilos = redondear(volcado.kilos - kilos)
  // Where the line makes lotes, the recovery is dated at the start of its dump; elsewhere it gets
  // the present time.
  const Fecha = lineaDelVolcador(datos, volcado.idPuntoVolcado).GenerarLotesEnVolcado
    ? volcado.FechaInicio
    : ahora()
  datos.recuperaciones.push({ Id: siguienteId(datos), idVolcado: volcado.Id, envases, kilos, Fecha })
}

function volcadoEn(datos: Datos, idPunto: number, id: number, idPartida: number) {
  const volcado = volcadoDe(datos, id)
  // The dump's id would be enough to find it, but a request whose point or partida doesn't match
  // is refused.
  if (volcado.idPuntoVolcado !== idPunto || volcado.idPartida !== idPartida)
    rechazar('El volcado no es de esa partida y ese punto.')
  return volcado
}

/** Dumps of which nothing is left come last. */
const recuperablesEn = (datos: Datos, idPunto: number) =>
  volcadosEn(datos, idPunto)
    .sort((a, b) => Math.sign(b.envases) - Math.sign(a.envases))
    .map(volcado => comoRecuperable(datos, volcado))

export const rutasRecuperacion = below(VOLCADO, [
  get('/ElementosRecuperablesDeUnaPartida', ({ datos, numero, query: { numeroSerie } }) =>
    aceptada(
      recuperablesEn(datos, numero('idPuntoVolcado')).filter(
        fila => fila.IdPartida === numero('idPartida') && (!numeroSerie || fila.NumeroSerie === numeroSerie),
      ),
    ),
  ),

  get('/ElementosRecuperablesArticuloNumeroSerie', ({ datos, numero }) =>
    aceptada(
      recuperablesEn(datos, numero('idPuntoVolcado')).filter(
        fila => fila.IdUnidadLogistica === numero('idNumeroSerie'),
      ),
    ),
  ),

  get('/DatosPartidasOrigenDeUnaUnidadLogistica', ({ datos, numero }) =>
    aceptada(comoUnidadParaVolcar(datos, paleDe(datos, numero('idUnidadLogistica')))),
  ),

  get('/RecuperarMercanciaVolcada', ({ datos, numero }) => {
    // The point must belong to the line named in the request before the dump is looked at.
    comprobarVolcadorDeLinea(datos, numero('idPuntoVolcado'), numero('idLineaProduccion'))
    const volcado = volcadoEn(datos, numero('idPuntoVolcado'), numero('idColaVolcado'), numero('idPartida'))
    recuperar(datos, volcado, numero('numeroDeCajasRecuperar'), numero('cantidadKilosRecuperar'))
    return aceptada()
  }),

  get('/RecuperarMercanciaVolcadaArticuloNumeroSerie', ({ datos, numero, query }) => {
    comprobarVolcadorDeLinea(datos, numero('idPuntoVolcado'), numero('idLineaProduccion'))
    const pale = palePor(datos, 'NumeroSerie', query.numeroSerie)
    const elementos: ElementoRecuperar[] = JSON.parse(query.listObjEstructuraRecuperacion ?? '[]')
    // The whole list is worked out and checked before the first recovery is made, so a wrong dump
    // or pallet in a later row stops the request while the store is still unchanged.
    const tomas = elementos.map(
      ({ IdColaVolcadoRecuperar, IdPartidaRecuperar, CantidadCajasRecuperar: envases }) => {
        const volcado = volcadoEn(datos, numero('idPuntoVolcado'), IdColaVolcadoRecuperar, IdPartidaRecuperar)
        if (volcado.idPale !== pale.Id) rechazar('El volcado es de otro palé.')
        // This has to precede the division below, which would otherwise divide by zero.
        if (!volcado.envases) rechazar('De este volcado no queda nada en la línea.')
        // Only envases are sent, so the kilos follow in proportion: 10 out of 40 envases with 800
        // kg gives 800 * 10 / 40 = 200 kg.
        const kilos = redondear((volcado.kilos * envases) / volcado.envases)
        comprobar(volcado, envases, kilos)
        return { volcado, envases, kilos }
      },
    )
    // recuperar checks again, against what the dump holds at that moment.
    for (const { volcado, envases, kilos } of tomas) recuperar(datos, volcado, envases, kilos)
    // The pallet is read after the loop, so the answer includes the goods just returned.
    return aceptada(comoUnidadParaVolcar(datos, pale))
  }),

  get('/ImprimirRecuperacionVolcadoUL', ({ datos, numero }) => {
    // Printing only adds a row to etiquetas.
    datos.etiquetas.push({ idPale: paleDe(datos, numero('idUnidadLogistica')).Id })
    return aceptada()
  }),
])
