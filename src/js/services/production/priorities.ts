import type { PrioridadProduccionPorTipoEntidad } from '@tillora/common/production/prioridad'
import { parametrosSP, type Respuesta } from '@tillora/common/respuesta'
import { ApiModule, resource } from '@/js/services/api'
import { callExecuteSPERP } from '@/js/services/procedures'

/** `filter` is "id:" and a priority's id, or "tipo:" and an entity type. */
export const callFetchProductionPriorityEntity = ({ filter = '' } = {}) =>
  callExecuteSPERP<PrioridadProduccionPorTipoEntidad>(
    'APPTILLORA_PrioridadesProduccionPorTipoEntidad',
    parametrosSP({ filtro: filter }),
    'Produccion.PrioridadProduccionPorTipoEntidadJSON',
  )

/** Creates the priority, or updates it when it exists. */
export const callSaveProductionPriorityEntity = (priority: Partial<PrioridadProduccionPorTipoEntidad>) =>
  resource(ApiModule.Production).post<Respuesta>('/SaveProductionPriorityEntity', {}, priority)
