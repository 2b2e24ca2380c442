import { TipoDocumento } from '@tillora/common/enums'
import { useSettingRef } from '@tillora/settings'
import { watchSession } from '@/js/common/session'
import { callUsuarioLineaProduccionXUsuario } from '@/js/services/traceability/procedimientos/maestros'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { masterList } from '@/js/stores/masterLists'
import { useTraceabilityStore } from '@/js/stores/traceability'
import { logError } from '@/js/utils/log'
import { loadPart } from './loadPart'
import { tellIncompleteConfiguration } from './tellIncompleteConfiguration'

const DOCUMENT_CODE_LENGTH = 13
const DOCUMENT_PREFIXES = [
  ['10009', TipoDocumento.ALBARAN_COMPRA],
  ['10010', TipoDocumento.PEDIDO_VENTA],
  ['10011', TipoDocumento.LISTA_UBICACION],
  ['10012', TipoDocumento.LISTA_UBICACION_PREPARACION],
  ['100040', TipoDocumento.PARTE_PRODUCCION],
] as const

const prefixOf = (code: string | null | undefined) =>
  code?.length === DOCUMENT_CODE_LENGTH
    ? DOCUMENT_PREFIXES.find(([prefix]) => code.startsWith(prefix))
    : undefined

/** The ERP's default line and dump point, where it has them, replace those chosen on the device. */
async function LoadUserProductionLineConfiguration() {
  const isSameSession = watchSession()
  const rows = await callUsuarioLineaProduccionXUsuario(useAppConfigStore().userLoginData?.UserName ?? '')
  if (!isSameSession()) return false
  useTraceabilityStore().usuarioLineasProduccion = masterList(rows)

  const byDefault = rows.find(({ LineaPorDefecto }) => LineaPorDefecto)
  if (!byDefault) return true
  useSettingRef('Volcado.LineaProduccionEstablecidaPorDefecto').value = byDefault.LineaProduccion ?? null
  useSettingRef('Volcado.PuntoVolcadoEstablecidoPorDefecto').value = byDefault.PuntoVolcadoDefecto ?? null
  return true
}

/** No user waits for it. A failed load leaves everything as it was, and is told when that is no lines at all. */
async function Initialize() {
  const isSameSession = watchSession()
  try {
    await loadPart('usuarioLineasProduccion', LoadUserProductionLineConfiguration)
  } catch (error) {
    logError(error)
    if (isSameSession() && !useTraceabilityStore().usuarioLineasProduccion) tellIncompleteConfiguration()
  }
}

export const CommonController = {
  Initialize,

  LoadUserProductionLineConfiguration,

  DeterminateBarCodeType: (code: string | null | undefined) => prefixOf(code)?.[1] ?? TipoDocumento.ND,

  /** Six digits as they stand, zeros included, or seven where the id needs them. Null when it is no document's code. */
  DocumentIdOf(code: string) {
    const id = code.slice(prefixOf(code)?.[0].length ?? code.length, -1)
    return /^\d+$/.test(id) ? id.replace(/^0(?=\d{6})/, '') : null
  },
}
