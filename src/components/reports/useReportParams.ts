import type { ImpresoAplicacion, ParametroImpreso } from '@tillora/common/informes'
import { reactive, toRaw } from 'vue'
import { GivenUp, useErpCall } from '@/composables/useErpCall'
import { useFieldErrors } from '@/composables/useFieldErrors'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { t } from '@/js/i18n'
import { UnreadableReply } from '@/js/services/api'
import { ReportService } from '@/js/services/reports/ReportService'
import { GetConfigOfExpecialParam, hasEditor, readText, textOf } from './reportParams'

/** A text that is no value, for as long as its parameter lives: it must not come back as another number. */
const refusedTexts = new WeakMap<ParametroImpreso, string>()

/** Edits the report's own parameters. A value changes only when the user changes its field. */
export function useReportParams(report: ImpresoAplicacion) {
  const erp = useErpCall()
  const { stack } = usePage()
  const fields = (report.Parametros ?? []).filter(hasEditor).map(param =>
    reactive({
      param,
      text: refusedTexts.get(toRaw(param)) ?? textOf(param),
      picker: GetConfigOfExpecialParam(param.Nombre),
      /** How many values the device knows for it, once they are loaded. */
      choices: undefined as number | undefined,
    }),
  )
  type Field = (typeof fields)[number]

  /** Without any values nobody could choose one. */
  const isRequired = ({ param, choices }: Field) => param.SolicitarSiempre && choices !== 0

  const ruleOf = (field: Field) => () => {
    if (field.text) return readText(field.param, field.text).error
    return isRequired(field) && t('reports.required')
  }
  const errors = useFieldErrors(Object.fromEntries(fields.map(field => [field.param.Id, ruleOf(field)])))

  function ParamChanged(field: Field, text: string) {
    field.text = text
    const { value } = readText(field.param, text)
    if (value === undefined) return refusedTexts.set(toRaw(field.param), text)
    refusedTexts.delete(toRaw(field.param))
    field.param.Valor = value
  }

  const tellMissing = () =>
    BkNotification.Alert('Existen parámetros requeridos por completar', 'Información requerida')

  async function run() {
    const reply = await ReportService.executeReport(report)
    if (reply?.valor && !reply.tag) throw new UnreadableReply('The report has no document')
    return { ...reply }
  }

  async function SendParameters() {
    if (!errors.check({ tellMissing })) return
    const reply = await erp.read(run, {
      latest: 'report',
      // Who goes back wants to change something: it would open over that.
      cancellable: true,
      onCancelled: () => erp.forget('report'),
      // Who waits no longer for a slow report knows it, and nothing has gone wrong.
      tellFailure: error =>
        error instanceof GivenUp || BkNotification.Alert('Ocurrio un error al ejecutar el informe'),
    })
    if (!reply) return
    if (reply.valor)
      await stack.open('/display-report/', { reportTitle: report.Nombre, pdf: reply.tag?.FDFDataBase64 })
    else
      await BkNotification.Alert(
        reply.mensaje || 'No se han encontrado datos para los criterios proporcionados',
      )
  }

  return { fields, errors, isRequired, ParamChanged, SendParameters }
}
