import type { GrupoImpresos, ImpresoAplicacion, ParametroImpreso } from '@tillora/common/informes'
import type { RespuestaValidacion } from '@tillora/common/respuesta'
import { ApiModule, asList, resource } from '@/js/services/api'

const { get, post } = resource(ApiModule.Reports)

export const ReportService = {
  getReportsGroup: (nombreAPP: string) =>
    asList(get<GrupoImpresos[] | null>('/ObtenerImpresosNegocioDisponibles/', { nombreAPP })),

  executeReport(report: ImpresoAplicacion, parametros?: ParametroImpreso[] | null) {
    if (parametros) report.Parametros = parametros
    return post<RespuestaValidacion<{ FDFDataBase64?: string }> | null>(
      '/EjecutarImpresoAplicacion/',
      undefined,
      report,
    )
  },
}
