import type { ImpresoAplicacion } from '@tillora/common/informes'
import { reactive } from 'vue'
import { useErpCall } from '@/composables/useErpCall'
import { useFieldErrors } from '@/composables/useFieldErrors'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { UnreadableReply } from '@/js/services/api'
import { ReportService } from '@/js/services/reports/ReportService'
import { GetConfigOfExpecialParam, hasEditor, readText, textOf } from './reportParams'

/** Edits the report's own parameters. A value changes only when the user changes its field. */
export function useReportParams(report: ImpresoAplicacion) {
  const erp = useErpCall()
  const { stack } = usePage()
  const fields = (report.Parametros ?? [])
    .filter(hasEditor)
    .map(param => reactive({ param, text: textOf(param), picker: GetConfigOfExpecialParam(param.Nombre) }))
  type Field = (typeof fields)[number]

  const ruleOf = (field: Field) => () =>
    field.text
      ? readText(field.param, field.text).error
      : field.param.SolicitarSiempre && t('reports.required')
  const errors = useFieldErrors(Object.fromEntries(fields.map(field => [field.param.Id, ruleOf(field)])))

  function ParamChanged(field: Field, text: string) {
    field.text = text
    field.param.Valor = readText(field.param, text).value ?? field.param.Valor
  }

  const ValidateForm = () => errors.check({ toast: false })

  async function run() {
    const reply = await ReportService.executeReport(report)
    if (reply?.valor && !reply.tag) throw new UnreadableReply('The report has no document')
    return { ...reply }
  }

  async function SendParameters() {
    if (!ValidateForm())
      return BkNotification.Alert('Existen parámetros requeridos por completar', 'Información requerida')
    const reply = await erp.read(run, {
      latest: 'report',
      tellFailure: () => BkNotification.Alert('Ocurrio un error al ejecutar el informe'),
    })
    if (!reply) return
    if (reply.valor)
      await stack.open('/display-report/', { reportTitle: report.Nombre, pdf: reply.tag?.FDFDataBase64 })
    else
      await BkNotification.Alert(
        reply.mensaje || 'No se han encontrado datos para los criterios proporcionados',
      )
  }

  return { fields, errors, ParamChanged, SendParameters }
}
