import type { Entidad } from '@tillora/common/entidad'
import { callLineWorkersToDate } from '@/js/services/production/lines'

/** All of them are on that line, whether or not the ERP repeats it. `at` is "YYYY-MM-DD HH:mm:ss". */
export const callWorkersOn = async (linea: Entidad, at: string) =>
  (await callLineWorkersToDate(linea.Id, at)).map(entry => ({
    ...entry,
    LineaProduccion: entry.LineaProduccion ?? linea,
  }))
