/*
 * Loads the customised forms of the signed-in user into the app's configuration store.
 * `Initialize` goes through `loadPart`, which skips a part that is already there or on its way;
 * the inner function always asks the ERP.
 */
import { cargaDe } from '@tillora/common/respuesta'
import { watchSession } from '@/js/common/session'
import { callObtenerOperacionesPersonalizadas } from '@/js/services/personalizaciones'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { logError } from '@/js/utils/log'
import { loadPart } from './loadPart'

/** Never fails: the app works without customisations until they come. */
async function CargarPersonalizacionesFormularios() {
  const isSameSession = watchSession()
  // Null stands for a refusal, undefined for a failure that was logged. The last line relies on
  // the difference.
  const formularios = await callObtenerOperacionesPersonalizadas()
    .then(reply => (reply.Valor ? cargaDe(reply) : null))
    .catch(logError)
  if (isSameSession())
    useAppConfigStore().personalizacionesFormularios = Array.isArray(formularios) ? formularios : null
  // A refusal counts as an answer and is not asked for again in this session. After a failure the
  // part stays missing, so a later call tries once more.
  return formularios !== undefined
}

export const CustomizationsController = {
  Initialize: () => loadPart('customizations', CargarPersonalizacionesFormularios),
  CargarPersonalizacionesFormularios,
}
