/*
 * Closes a repair job: it values the hours, finishes the job with a delivery note, and then takes
 * signatures and records mailings. The order is kept by the job itself: FinishPart wants the
 * estado valorado, and the delivery note routes want the albaran that FinishPart creates. Reports
 * can be asked for at any time as PDF text in base64, though the one for the delivery note also
 * needs that albaran.
 */
import dayjs from 'dayjs'
import type { Datos } from '../../data'
import { pdf } from '../../files/pdf'
import { clienteDe, siguienteId, sumar } from '../../packing/buscar'
import { ahora } from '../../packing/fechas'
import { aceptada, get, post, rechazar } from '../../route'
import { abiertas, maquinaDe, parteAbierto, parteDe, SERIE } from './partes'
import { DESPLAZAMIENTO, HORAS } from './seeds'
import type { Consumo, Intervencion, ParteReparacion } from './tipos'

/**
 * One shape for the bodies of all the posts here. Each route reads only the fields it needs, so
 * the others may be absent from a request.
 */
interface Cierre {
  idParteProduccion: number
  conDesplazamiento: boolean
  valorado: boolean
  idAlbaran: number
  firma: string
  correos: string[]
  modificados: boolean
}

/** In quarters of an hour, and one that was begun counts. */
function horasDe(intervenciones: Intervencion[]) {
  // The last argument asks for fractions of a minute, so started minutes are not cut off before
  // rounding.
  const minutos = sumar(intervenciones, ({ inicio, fin }) => dayjs(fin).diff(inicio, 'minute', true))
  // The sum is rounded, not each intervention: 31 minutes make 3 quarters, or 0.75, and three
  // visits of 5 minutes make 0.25. The least charged is one quarter.
  return Math.max(1, Math.ceil(minutos / 15)) / 4
}

function informe(datos: Datos, parte: ParteReparacion, titulo: string, firma: string | null) {
  const { NumeroSerie, InfoProducto } = maquinaDe(datos, parte)
  const lineas = [
    `Parte ${SERIE}/${parte.Numero}`,
    clienteDe(datos, parte.idCliente).Nombre,
    `${InfoProducto.Nombre} ${NumeroSerie}`,
    parte.observacionesOrden,
    parte.observacionesParte,
    ...parte.consumos.map(({ Cantidad, Articulo }) => `${Cantidad} x ${Articulo.Nombre}`),
    firma ? 'Firmado por el cliente' : 'Sin firmar',
  ]
  return { Valor: true, Mensaje: pdf(titulo, lineas).toString('base64') }
}

/**
 * Delivery notes have no list of their own and are found through their job. The result is the
 * stored object, so signing or adding a mailing to it stays.
 */
const albaranDe = (datos: Datos, id: number) =>
  datos.partesReparacion.find(({ albaran }) => albaran?.Id === id)?.albaran ??
  rechazar('El albarán no existe.')

/**
 * Looks only at how the text begins. It must be the bare base64 of the image, since a data: prefix
 * would be refused.
 */
const firmaDe = ({ firma }: Cierre) =>
  firma?.startsWith('/9j/') ? firma : rechazar('La firma no es una imagen JPEG.')

export const rutasCierre = [
  post<Cierre>('/GenerateRealHoursConsumptions', ({ datos, body }) => {
    const parte = parteAbierto(datos, body.idParteProduccion)
    // An open intervention has no end to count hours to.
    if (abiertas(parte).length) rechazar('Hay intervenciones abiertas en el parte.')

    // Has to be read before the loop and before the count is updated below. Equal counts mean that
    // no intervention was added since the last valuation.
    const estaAlDia = parte.intervencionesValoradas === parte.intervenciones.length
    for (const [tipo, Articulo] of [
      ['trabajo', HORAS],
      ['trayecto', DESPLAZAMIENTO],
    ] as const) {
      const intervenciones = parte.intervenciones.filter(fila => fila.tipo === tipo)
      // Work is charged whenever there is some; travel only if the request asks for it too.
      const seCobra = intervenciones.length > 0 && (tipo === 'trabajo' || body.conDesplazamiento)
      const esSuyo = (consumo: Consumo) => consumo.Articulo.Id === Articulo.Id
      // What somebody has corrected since the last valuation stays.
      if (estaAlDia && seCobra && parte.consumos.some(esSuyo)) continue
      // The old line goes even when nothing replaces it, so valuing again without travel removes
      // the travel charge.
      parte.consumos = parte.consumos.filter(consumo => !esSuyo(consumo))
      if (!seCobra) continue
      parte.consumos.push({
        Id: siguienteId(datos),
        Almacen: null,
        Articulo,
        Cantidad: horasDe(intervenciones),
        Observaciones: '',
        Precio: 0,
        Id_ParteProduccion: parte.Id,
      })
    }
    // Remembered so that the next valuation can tell whether it has new interventions to count.
    parte.intervencionesValoradas = parte.intervenciones.length
    parte.estado = 'valorado'
    return aceptada()
  }),

  post<Cierre>('/FinishPart', ({ datos, body: { idParteProduccion, valorado } }) => {
    const parte = parteAbierto(datos, idParteProduccion)
    // Starting another intervention sets the estado back to enCurso, so the job has to be valued
    // again before it can be finished.
    if (parte.estado !== 'valorado') rechazar('El parte no está valorado.')
    parte.estado = 'finalizado'
    // From here on parteAbierto refuses the job, which blocks new interventions, articles and
    // valuations.
    parte.FechaFin = ahora()
    parte.albaran = { Id: siguienteId(datos), valorado, firma: null, envios: [] }
    return { ...aceptada(), RequiereFirmaCliente: parte.requiereFirma }
  }),

  get('/GetRepairsReport', ({ datos, numero }) => {
    const parte = parteDe(datos, numero('idParteProduccion'))
    return informe(datos, parte, 'Parte de reparación', parte.firma)
  }),

  get('/GetRepairsDeliveryNoteReport', ({ datos, numero, query }) => {
    const parte = parteDe(datos, numero('idParteProduccion'))
    const { Id, firma } = parte.albaran ?? rechazar('El parte no tiene albarán.')
    const correos = ['compras', 'taller'].map(buzon => `${buzon}@cliente${parte.idCliente}.example`)
    return {
      ...informe(datos, parte, `Albarán ${Id}`, firma),
      Codigo: `${Id}`,
      CorreosElectronicos: query.obtenerCorreos === 'true' ? [...correos, ''] : null,
    }
  }),

  post<Cierre>('/SignPart', ({ datos, body }) => {
    // Uses parteDe, so a job can be signed after it is finished as well as before.
    parteDe(datos, body.idParteProduccion).firma = firmaDe(body)
    return aceptada()
  }),

  post<Cierre>('/SignDeliveryNote', ({ datos, body }) => {
    albaranDe(datos, body.idAlbaran).firma = firmaDe(body)
    return aceptada()
  }),

  post<Cierre>('/SendDeliveryNoteEmail', ({ datos, body: { idAlbaran, correos, modificados } }) => {
    // All addresses are checked before the mailing is recorded, so one bad address refuses the
    // whole request.
    for (const correo of correos)
      if (!/^\S+@\S+$/.test(correo)) rechazar(`"${correo}" no es una dirección de correo.`)
    // Only noted on the delivery note; no message is sent from here.
    albaranDe(datos, idAlbaran).envios.push({ correos, modificados })
    return aceptada()
  }),
]
