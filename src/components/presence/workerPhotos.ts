import { findRecord } from '@tillora/common/entidad'
import type { Trabajador } from '@tillora/common/sujetos'
import type { ErpCall } from '@/composables/useErpCall'
import { callGetPhotosProfileSubjects } from '@/js/services/presence/workers'

/** One request for all the rows; the photos go to those that are there when it is answered. */
export async function loadPhotos(erp: ErpCall, rows: () => { Trabajador: Trabajador }[]) {
  const sujetos = () => rows().map(({ Trabajador }) => Trabajador.Sujeto)
  if (!sujetos().length) return
  const withPhotos = await erp.read(() => callGetPhotosProfileSubjects(sujetos()), { background: true })
  for (const sujeto of sujetos()) {
    const found = findRecord(withPhotos, sujeto)
    if (found) sujeto.ImagenPerfil = found.ImagenPerfil
  }
}
