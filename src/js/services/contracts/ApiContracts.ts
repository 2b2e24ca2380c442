import { watchSession } from '@/js/common/session'
import { getInitialConfig } from './initialConfig'
import { SendEmailContractPurchase } from './operations'
import { syncEntitiesData, type DownloadOptions } from './sync/downloadEntities'
import { syncMasterData } from './sync/downloadMasterData'
import { inTurn } from './sync/inTurn'

async function handleLoginResult(onProgress?: DownloadOptions['onProgress']) {
  const isSameSession = watchSession()
  await getInitialConfig()
  await inTurn(async () => {
    if (isSameSession()) await syncMasterData()
    if (isSameSession()) await syncEntitiesData({ isSignIn: true, onProgress })
  })
}

export const ApiContracts = {
  /** The whole download, after a sign-in. It fails only when the database cannot be read. */
  contractsSincronizacion: handleLoginResult,
  SendEmailContractPurchase,
}
