import type { EntityChanges } from '@tillora/common/contracts/entities'
import { t } from '@/js/i18n'
import { Database } from '@/js/repositories/contracts/Database'
import { keysIn } from '@/js/repositories/contracts/masterDataRepository'
import { isPending, SyncStatus } from '@/js/repositories/contracts/rows'
import { companyOf, identifierOf } from './kinds'

/**
 * The office may have registered a new farmer too, and the ERP may take no second one with his DNI. Then his record
 * there holds, and the fields of the one entered here go to it.
 */
export const joinFarmers = ({ NewData, RemoveData }: EntityChanges['Farmers']) =>
  Database.transaction('rw', ['farmers', 'fields'], async () => {
    const { farmers, fields } = Database
    const unsent = (await farmers.where('code').equals('').toArray()).filter(identifierOf)
    if (!unsent.length) return
    const come = new Set(keysIn(NewData, 'Codigo').map(String))
    const gone = new Set(keysIn(RemoveData, 'Codigo').map(String))
    // The ERP may have deleted one who is only kept on show, unless he has come again.
    const registered = await farmers
      .where('code')
      .above('')
      .and(({ code, sync_status }) => (sync_status === SyncStatus.Kept ? come.has(code) : !gone.has(code)))
      .toArray()

    for (const farmer of unsent) {
      const same = registered.filter(other => identifierOf(other) === identifierOf(farmer))
      // A supplier may be entered for another company: only the ERP knows whether it takes him.
      const isRefused = farmer.sync_error_msg && !farmer.unanswered
      const known =
        same.find(other => companyOf(other) === companyOf(farmer)) ?? (isRefused ? same[0] : undefined)
      if (!known) continue
      await fields
        .where('farmer')
        .equals(farmer.id)
        .modify({ farmer: known.id, farmers: same.map(({ id }) => id) })
      await farmers.delete(farmer.id)
      if (!isPending(known))
        await farmers.update(known.id, {
          sync_status: SyncStatus.Kept,
          sync_error_msg: t('contracts.sync.farmerWasInErp', { name: farmer.name, code: known.code }),
        })
    }
  })
