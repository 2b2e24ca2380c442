/*
 * Sends the contract requests to the ERP. The two that fetch data go through `answerOf`, so a
 * silent one is given up, while the mail is sent without that limit. When a request fails,
 * `detailOf` finds the reason in the error.
 */
import type { Versions } from '@tillora/common/contracts/masterData'
import { isRecord } from '@tillora/common/objects'
import type { Respuesta } from '@tillora/common/respuesta'
import { mapContractToERP } from '@/js/mappers/contracts/contract'
import type { ContractWithField } from '@/js/repositories/contracts/rows'
import { ApiModule, request, resource } from '@/js/services/api'
import type { Once } from '../once'
import { answerOf } from './sync/patience'

const contracts = resource(ApiModule.PurchaseContracts)

export const callInitialConfig = () =>
  answerOf(() => contracts.post<Respuesta<unknown, Record<string, unknown>>>('/ObtenerConfiguracionInicial/'))

/**
 * Each piece of the reply that arrives calls `heard` and restarts the wait, so a long download is
 * not given up while it moves.
 */
export const getMasterData = <Changes>(Versions: Versions, MaxVersion: string) =>
  answerOf(heard =>
    request<Respuesta<unknown, Changes>>({
      method: 'POST',
      url: `${ApiModule.PurchaseContracts}/SincronizarMaestros`,
      data: { MaxVersion, Versions },
      onDownloadProgress: heard,
    }),
  )

export const SendEmailContractPurchase = (contract: ContractWithField) =>
  contracts.post<Once<Respuesta>>('/EnviarContratoCompraCorrreo', {}, mapContractToERP(contract))

/** What the ERP said along with an error status. */
export function detailOf(error: unknown) {
  const body = (error as { response?: { data?: unknown } } | undefined)?.response?.data
  // An empty `Mensaje` falls through to `detail`.
  const text = isRecord(body) && (body.Mensaje || body.detail)
  return typeof text === 'string' ? text : undefined
}
