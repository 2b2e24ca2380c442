/*
 * Settings of the information bar. The bar starts off while its four items start on, and the order
 * list names those items by ids of its own.
 */
import { defineConfig } from '../defineConfig'

export const informationBar = defineConfig({
  'BarraInformacion.MostrarBarra': { defaultValue: false },
  'BarraInformacion.MostrarNombreUsuario': { defaultValue: true },
  'BarraInformacion.MostrarRuta': { defaultValue: true },
  'BarraInformacion.MostrarCentro': { defaultValue: true },
  'BarraInformacion.MostrarVersionApp': { defaultValue: true },
  'BarraInformacion.OrdenElementos': { defaultValue: ['username', 'route', 'center', 'appVersion'] },
})
