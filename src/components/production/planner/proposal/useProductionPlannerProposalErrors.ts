/*
 * Flattens the messages of the planifications that a proposal could not place into one reactive
 * list, and prepares their titles and texts for display. Each message keeps the id of its
 * planification, by which it is filtered and its order is looked up again.
 */
import type { MensajePropuesta, Planification } from '@tillora/common/production/planificador'
import { computed } from 'vue'
import { useProductionPlannerStore } from '@/js/stores/productionPlanner'
import { getPlanificationTitle } from '../plannerFormatters'

interface ProposalError {
  error: MensajePropuesta
  planificationId: number
}

/** Why the last proposal left orders unplaced. */
export function useProductionPlannerProposalErrors() {
  const store = useProductionPlannerStore()

  const errors = computed(() =>
    store.failedProposedPlanifications.flatMap(
      ({ Id, MensajesInformacion }): ProposalError[] =>
        MensajesInformacion?.map(error => ({ error, planificationId: Id })) ?? [],
    ),
  )

  // Looks the planification up again in the store on each call. An error without a title of its
  // own gets the title of the order alone.
  function getErrorHeaderTitle({ error, planificationId }: ProposalError) {
    const failed = store.failedProposedPlanifications.find(({ Id }) => Id === planificationId)
    const order = getPlanificationTitle(failed)
    return order && error.Titulo ? `${order} - ${error.Titulo}` : order
  }

  // Without a production part the sale line alone decides; with one, the part must be the same
  // too.
  const isPlanificationInFailedProposedPlanifications = ({
    LineaPedidoVenta: line,
    ParteProduccionPrevistoSalida: part,
  }: Planification) =>
    store.failedProposedPlanifications.some(
      failed =>
        failed.LineaPedidoVenta?.Id === line?.Id &&
        (!part || failed.ParteProduccionPrevistoSalida?.Id === part.Id),
    )

  return {
    errors,
    getErrorsByPlanificationId: (id: number) => errors.value.filter(error => error.planificationId === id),
    getErrorHeaderTitle,
    getErrorText: ({ error }: ProposalError) => error.TextoMensaje ?? '',
    isPlanificationInFailedProposedPlanifications,
  }
}
