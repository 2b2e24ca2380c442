import type { ColaVolcado } from '@tillora/common/traceability/volcado'

/** What has gone onto the line in one dump. */
export interface Dumped {
  idUnidad: number
  envases: number
}

/** Its entries in the point's queue: the newest of that pallet, as many as hold just these containers. Else none. */
export function lastDumpIn(cola: ColaVolcado[], { idUnidad, envases }: Dumped) {
  const own = cola
    .filter(({ IdUnidadLogistica, CantidadEnvases }) => IdUnidadLogistica === idUnidad && CantidadEnvases > 0)
    .sort((a, b) => b.Id - a.Id)
  const envasesIn = (entries: ColaVolcado[]) =>
    entries.reduce((total, { CantidadEnvases }) => total + CantidadEnvases, 0)
  const count = own.findIndex((_, i) => envasesIn(own.slice(0, i + 1)) === envases) + 1
  return own.slice(0, count)
}
