/*
 * Assembles the expeditions area from its routes, procedures, seeds, parameters and menu entry.
 * The four route lists share one base path, so their own paths are relative to it. The records
 * declared here are the ones those routes read and change.
 */
import type { Area } from '../../area'
import { below } from '../../route'
import { rutasConsultas } from './consultas'
import { procedimientosDocumentos, rutasDocumentos } from './documentos'
import { rutasOrdenes } from './ordenes'
import { rutasPales } from './pales'
import { sembrarCargas, sembrarMuchasCargas } from './seeds'
import type { Albaran, Carga } from './tipos'

/**
 * Loads and delivery notes start empty and the seed functions are handed to the area separately;
 * the docks are fixed here.
 */
export const records = () => ({
  ordenesCarga: [] as Carga[],
  albaranesVenta: [] as Albaran[],
  muelles: [
    { Id: 1, Codigo: 'MN', Nombre: 'Muelle norte' },
    { Id: 2, Codigo: 'MS', Nombre: 'Muelle sur' },
  ],
})

/**
 * Parameter values are strings, so a switch is written as 'true' and not as a boolean.
 */
export const area: Area = {
  block: 46,
  seed: sembrarCargas,
  seedLarge: sembrarMuchasCargas,
  routes: below('/api/Comercializacion/Expediciones', [
    ...rutasConsultas,
    ...rutasOrdenes,
    ...rutasPales,
    ...rutasDocumentos,
  ]),
  procedures: procedimientosDocumentos,
  parameters: {
    IntroduccionManualCBLecturaPalesExpeciones: 'true',
    PaisTipoExpedicionNacional: 'ES',
    PermitirGenerarOrdenesCargaSinPedidoEnMovilidad: 'true',
    PermitirMoverPalesReservadosEnOrdenCarga: 'true',
  },
  menu: [
    {
      lugar: 300,
      Id: 6623,
      modulo: 7548,
      Formulario: '/commercialisation/expedition/frmExpedition',
      nombres: ['Expediciones', 'Expeditions', 'Expéditions'],
    },
  ],
}
