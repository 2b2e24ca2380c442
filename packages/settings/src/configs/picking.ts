/*
 * Device settings for picking. Box reading repeats four options of palletizing with the same
 * defaults but under its own keys, so the two are set independently.
 */
import { defineConfig, type CameraOrientation } from '../defineConfig'

export const picking = defineConfig({
  'Picking.LecturaCajas.LecturaContinuaCodigosBarras': { defaultValue: false },
  'Picking.LecturaCajas.LecturaContinuaCodigosBarrasManual': { defaultValue: false },
  'Picking.LecturaCajas.UtilizarFlash': { defaultValue: true },
  'Picking.LecturaCajas.OrientacionCamaraLecturaCodigos': { defaultValue: 'portrait' as CameraOrientation },
  'Picking.LecturaCajas.LecturaEnTraspaso': { defaultValue: false },
  'Picking.ReplanificarCantidadPaleTraspasadoOReprocesadoAutomaticamente': { defaultValue: false },
})
