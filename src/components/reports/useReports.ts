/*
 * Loads the report groups when the component is mounted and flattens them into one row per report,
 * each with its group's name and code. The list is undefined until the read has answered; on
 * failure the user is told and the page is left.
 */
import type { GrupoImpresos } from '@tillora/common/informes'
import { onMounted, shallowRef } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { ReportService } from '@/js/services/reports/ReportService'

const NOT_LOADED =
  'No es posible obtener los informes disponibles. Esta acción requiere de conexión con el servidor'

const rowsOf = (groups: GrupoImpresos[]) =>
  groups.flatMap(({ Nombre: groupName, Codigo: groupCode, ImpresosAplicacion }) =>
    ImpresosAplicacion.map(report => ({ name: report.Nombre, groupName, groupCode, report })),
  )

/** The rows hold the ERP's own records, so a report keeps its values for as long as the list lives. */
export function useReports() {
  const erp = useErpCall()
  const { leave } = usePage()
  const reportList = shallowRef<ReturnType<typeof rowsOf>>()

  function giveUp() {
    // Neither call is awaited, so leaving does not wait for the alert to be closed.
    void BkNotification.Alert(NOT_LOADED)
    void leave()
  }

  onMounted(async () => {
    const load = async () => rowsOf(await ReportService.getReportsGroup('Contratos'))
    reportList.value = await erp.read(load, { preloader: false, tellFailure: giveUp })
  })

  return { reportList }
}
