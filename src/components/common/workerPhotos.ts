import type { Sujeto, Trabajador } from '@tillora/common/sujetos'
import { shallowReactive } from 'vue'
import type { ErpCall } from '@/composables/useErpCall'
import { callGetPhotosProfileSubjects } from '@/js/services/presence/workers'

/** Apart from the workers, who go back to the ERP whole: on a weak connection a line's photos take half a minute. */
export const photos = shallowReactive(new Map<number, Sujeto['ImagenPerfil']>())

let underWay: Promise<unknown> | undefined

/**
 * One request for all whose photo is not here yet, and the next one only after it: a browser has few connections, and
 * with slow photos on all of them the next tap would wait.
 */
export async function loadPhotos(erp: ErpCall, rows: () => { Trabajador: Trabajador }[]) {
  while (underWay) await underWay
  const missing = rows()
    .map(({ Trabajador }) => Trabajador.Sujeto)
    .filter(({ Id }) => !photos.has(Id))
  if (!missing.length) return
  const request = erp.read(() => callGetPhotosProfileSubjects(missing), { background: true })
  underWay = request
  const loaded = await request
  underWay = undefined
  for (const { Id, ImagenPerfil } of loaded ?? []) photos.set(Id, ImagenPerfil)
}
