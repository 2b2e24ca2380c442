import { getInitialConfig } from './initialConfig'
import { SendEmailContractPurchase } from './operations'
import { syncEntitiesData, type OnProgress } from './sync/downloadEntities'
import { syncMasterData } from './sync/downloadMasterData'
import { inTurn } from './sync/inTurn'
import { stopWaiting, watchRun } from './sync/patience'

async function handleLoginResult(onProgress?: OnProgress) {
  const isWanted = watchRun()
  await getInitialConfig()
  await inTurn(async () => {
    if (isWanted()) await syncMasterData()
    if (isWanted()) await syncEntitiesData(onProgress)
  })
}

export const ApiContracts = {
  /** The whole download, after a sign-in. It fails only when the database cannot be read. */
  contractsSincronizacion: handleLoginResult,
  stopWaiting,
  SendEmailContractPurchase,
}
