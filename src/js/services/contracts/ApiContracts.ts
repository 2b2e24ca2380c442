import { watchSession } from '@/js/common/session'
import { getInitialConfig } from './initialConfig'
import { SendEmailContractPurchase } from './operations'
import { syncEntitiesData, type OnProgress } from './sync/downloadEntities'
import { syncMasterData } from './sync/downloadMasterData'
import { inTurn } from './sync/inTurn'

async function handleLoginResult(onProgress?: OnProgress) {
  const isSameSession = watchSession()
  await getInitialConfig()
  await inTurn(async () => {
    if (isSameSession()) await syncMasterData()
    if (isSameSession()) await syncEntitiesData(onProgress)
  })
}

export const ApiContracts = {
  /** The whole download, after a sign-in. It fails only when the database cannot be read. */
  contractsSincronizacion: handleLoginResult,
  SendEmailContractPurchase,
}
