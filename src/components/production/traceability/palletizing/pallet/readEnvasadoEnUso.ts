import type { EnvasadoEnUso } from '@/components/common/packaging/envasadoEnUso'
import { isStillEnCurso } from '@/components/production/traceability/readPaleEnCurso'
import type { ErpSteps, ReadOptions } from '@/composables/useErpCall'
import { readPlanned, readUnplanned } from '../readWork'
import { envasadoOf, isInProgress, type PaleEnCurso } from '../work'

/** By the call that drew its card. */
async function readEnvasado(
  steps: ErpSteps,
  { entry, punto, pedido, reopened }: PaleEnCurso,
  options: ReadOptions,
): Promise<EnvasadoEnUso | undefined> {
  const isPlanned = pedido && !reopened
  const work = await (isPlanned ? readPlanned : readUnplanned)(steps, punto.Id, options, entry)
  const enCurso = work?.pedidos.find(isInProgress)
  return work && { envasado: enCurso ? envasadoOf(enCurso) : (work.withoutPedido?.envasado ?? null) }
}

/** How the pallet on show is packed now. Undefined, and the user has been told, when another one has taken its place. */
export async function readEnvasadoEnUso(steps: ErpSteps, pale: PaleEnCurso, options: ReadOptions) {
  const reading = readEnvasado(steps, pale, { ...options, preloader: false })
  return (await isStillEnCurso(steps, pale.punto.Id, pale.entry, options)) ? reading : undefined
}
