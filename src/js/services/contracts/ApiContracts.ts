import { useContractsStore } from '@/js/stores/contracts'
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

/** Asks again for what has not come since the sign-in. */
const downloadMissing = () =>
  inTurn(async () => {
    const { missing } = useContractsStore()
    const isWanted = watchRun()
    if (missing.includes('configuration')) await getInitialConfig(false)
    if (isWanted() && missing.includes('masterData')) await syncMasterData()
    if (isWanted() && missing.includes('entities')) await syncEntitiesData()
  })

export const ApiContracts = {
  /** The whole download, after a sign-in. It fails only when the database cannot be read. */
  contractsSincronizacion: handleLoginResult,
  downloadMissing,
  stopWaiting,
  SendEmailContractPurchase,
}
