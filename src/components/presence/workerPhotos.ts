import type { Sujeto, Trabajador } from '@tillora/common/sujetos'
import { shallowReactive } from 'vue'
import type { ErpCall } from '@/composables/useErpCall'
import { callGetPhotosProfileSubjects } from '@/js/services/presence/workers'

/** Apart from the workers, who go back to the ERP whole: on a weak connection a line's photos take half a minute. */
export const photos = shallowReactive(new Map<number, Sujeto['ImagenPerfil']>())

/** One request for all whose photo is not here yet. */
export async function loadPhotos(erp: ErpCall, rows: { Trabajador: Trabajador }[]) {
  const missing = rows.map(({ Trabajador }) => Trabajador.Sujeto).filter(({ Id }) => !photos.has(Id))
  if (!missing.length) return
  const loaded = await erp.read(() => callGetPhotosProfileSubjects(missing), { background: true })
  for (const { Id, ImagenPerfil } of loaded ?? []) photos.set(Id, ImagenPerfil)
}
