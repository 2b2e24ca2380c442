/*
 * Serves the repair part screens of the demo: lists and details, creation of a part, edits to its
 * notes, start date and machine, and the machine queries. Reads shape the stored rows through
 * helpers such as comoFila and comoDetalle, while writes change the rows of `datos` in place and
 * answer with aceptada(). The edits look their part up with parteAbierto, and the detail uses
 * parteDe. Failed checks go to rechazar, which the code counts on not to return.
 */
import type { DatosParteReparacion, Maquina, ParteDeMaquina } from '@tillora/common/reparaciones'
import dayjs from 'dayjs'
import { clienteDe, porId } from '../../packing/buscar'
import { aceptada, get, post, rechazar } from '../../route'
import { comoDetalle, comoFila, maquinaDe, parteAbierto, parteDe, SERIE, tecnicoDe } from './partes'
import { parte } from './seeds'
import type { ParteReparacion } from './tipos'

const EN_DIRECCION = 5

interface Cambio {
  idParteProduccion: number
  observaciones: string
  fechaInicio: string
  idArticulo: number
  numeroSerie: string
}

/**
 * Merges whatever `cambio` returns into the stored part, so a route must return only the fields it
 * means to overwrite. `Cambio` is shared by several paths, and each reads just its own fields
 * besides the part id.
 */
const cambiar = (path: string, cambio: (body: Cambio) => Partial<ParteReparacion>) =>
  post<Cambio>(path, ({ datos, body }) => {
    Object.assign(parteAbierto(datos, body.idParteProduccion), cambio(body))
    return aceptada()
  })

export const rutasPartes = [
  get('/FetchWorkParts', ({ datos, query, numero }) => {
    // Makes the end date inclusive. A fechaFin of 2024-03-05 gives a limit of midnight on the 6th,
    // so a part dated the 5th at 12:00 still passes isAfter.
    const hasta = dayjs(query.fechaFin).add(1, 'day')
    return datos.partesReparacion
      .filter(({ idsTrabajador }) => idsTrabajador.includes(numero('idTrabajador')))
      .filter(({ FechaFin }) => !!FechaFin === (query.finalizados === 'true'))
      .filter(({ Fecha }) => !dayjs(Fecha).isBefore(query.fechaInicio) && hasta.isAfter(Fecha))
      .map(fila => comoFila(datos, fila))
  }),

  get('/FetchWorkPartDetail', ({ datos, numero }) => ({
    Table1: [comoDetalle(datos, parteDe(datos, numero('idParteProduccion')))],
  })),

  post<DatosParteReparacion>('/CreateOrderAndPartForClient', ({ datos, body }) => {
    // Only this place type makes the address compulsory. The initial state does not depend on it:
    // parte() chooses 'calle' or 'taller' by whether an address text arrives.
    const enCliente = body.TipoLugarProduccionParaReparaciones === EN_DIRECCION
    if (enCliente && !body.Direccion) rechazar('Falta la dirección del cliente.')
    const maquina =
      porId(datos.numerosSerie, body.ArticuloNumeroSerie?.Id ?? 0) ?? rechazar('La máquina no existe.')
    // Numbers continue from the highest stored one, and the floor of 5600 makes 5601 the first in
    // an empty list. After the seeded 5609 comes 5610, to which parte() gives the id 56010.
    const nuevo = parte(Math.max(5600, ...datos.partesReparacion.map(({ Numero }) => Numero)) + 1, {
      Fecha: `${body.ParteProduccion.Fecha}T12:00:00`,
      idCliente: clienteDe(datos, body.Cliente?.Id ?? 0).Id,
      direccion: body.Direccion?.Direccion ?? null,
      idMaquina: maquina.Id,
      idsTrabajador: [tecnicoDe(datos, body.Trabajadores?.[0]?.Id ?? 0).Id],
      idsLinea: body.LineaProduccion ? [body.LineaProduccion.Id] : [],
      observacionesOrden: body.ParteProduccion.Descripcion ?? '',
    })
    // A machine without an owner (idCliente 0) takes the customer of this part. One that already
    // has an owner keeps it.
    maquina.idCliente ||= nuevo.idCliente
    datos.partesReparacion.push(nuevo)
    return aceptada()
  }),

  cambiar('/ModifyPartObservations', body => ({ observacionesParte: body.observaciones })),
  cambiar('/ModifyOrderObservations', body => ({ observacionesOrden: body.observaciones })),
  cambiar('/SetPartStartDate', body => ({ FechaInicio: body.fechaInicio })),

  get('/FetchMachinesList', ({ datos }) =>
    datos.numerosSerie.map(({ NumeroSerie, InfoProducto: { Id, Codigo, Nombre }, idAlmacen }): Maquina => ({
      Id_Articulo: Id,
      Codigo,
      Nombre,
      NumeroSerie,
      Id_Almacen: idAlmacen,
      NombreAlmacen: porId(datos.almacenes, idAlmacen)?.Nombre ?? '',
    })),
  ),

  post<Cambio>('/ModifyPartMachine', ({ datos, body }) => {
    // The serial number has to match together with the article, so equal numbers on two products
    // are not confused.
    const maquina = datos.numerosSerie.find(
      ({ NumeroSerie, InfoProducto }) =>
        NumeroSerie === body.numeroSerie && InfoProducto.Id === body.idArticulo,
    )
    // The part is looked up before the machine is checked, and a rejection leaves the old
    // idMaquina in place.
    parteAbierto(datos, body.idParteProduccion).idMaquina = maquina?.Id ?? rechazar('La máquina no existe.')
    return aceptada()
  }),

  get('/FetchMachineHistory', ({ datos, query, numero }) =>
    datos.partesReparacion
      .filter(fila => {
        // The history holds finished parts only, since a null FechaFin drops the row.
        const { NumeroSerie, InfoProducto } = maquinaDe(datos, fila)
        return fila.FechaFin && NumeroSerie === query.numeroSerie && InfoProducto.Id === numero('idArticulo')
      })
      .map((fila): ParteDeMaquina => ({
        idParte: fila.Id,
        serieParte: `${SERIE}/${fila.Numero}`,
        fechaParte: fila.Fecha,
        observacionesOrden: fila.observacionesOrden,
      })),
  ),
]
