/*
 * Device settings for palletizing, grouped by the second part of the key: the active pallet, the
 * end of a pallet, and the reading of pallets, boxes and activity records. Each kind of reading
 * has its own flash and camera orientation, so changing one leaves the others as they are. Pallets
 * start in landscape, the other two in portrait, and only those two have the continuous reading
 * options. The casts limit an orientation to the two known words.
 */
import { defineConfig, type CameraOrientation } from '../defineConfig'

export const palletizing = defineConfig({
  'Paletizado.PaleActivo.MostrarInformacion': { defaultValue: false },
  'Paletizado.PaleActivo.MostrarNumeroSerie': { defaultValue: true },
  'Paletizado.PaleActivo.MostrarProducto': { defaultValue: true },
  'Paletizado.PaleActivo.MostrarEnvase': { defaultValue: true },
  'Paletizado.PaleActivo.MostrarPale': { defaultValue: true },
  'Paletizado.PaleActivo.MostrarEnvasesPorPale': { defaultValue: true },
  'Paletizado.FinPale.ImprimirEtiqueta': { defaultValue: true },
  'Paletizado.FinPale.Pesaje': { defaultValue: false },
  'Paletizado.LecturaPale.UtilizarFlash': { defaultValue: true },
  'Paletizado.LecturaPale.OrientacionCamaraLecturaCodigos': {
    defaultValue: 'landscape' as CameraOrientation,
  },
  'Paletizado.LecturaCajas.LecturaContinuaCodigosBarras': { defaultValue: false },
  'Paletizado.LecturaCajas.LecturaContinuaCodigosBarrasManual': { defaultValue: false },
  'Paletizado.LecturaCajas.UtilizarFlash': { defaultValue: true },
  'Paletizado.LecturaCajas.OrientacionCamaraLecturaCodigos': {
    defaultValue: 'portrait' as CameraOrientation,
  },
  'Paletizado.LecturaRegistroActividad.LecturaContinuaCodigosBarras': { defaultValue: false },
  'Paletizado.LecturaRegistroActividad.LecturaContinuaCodigosBarrasManual': { defaultValue: false },
  'Paletizado.LecturaRegistroActividad.UtilizarFlash': { defaultValue: true },
  'Paletizado.LecturaRegistroActividad.OrientacionCamaraLecturaCodigos': {
    defaultValue: 'portrait' as CameraOrientation,
  },
})
