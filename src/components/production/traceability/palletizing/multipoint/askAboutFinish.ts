import { askIfDone, type Open } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { isSameUser, useAppConfigStore } from '@/js/stores/appConfig'
import type { Finish } from './ledger/ledger'
import { clavesOf, totalsOf } from './ledger/mercancia'

/** Only the operator can tell whether the pallet came out, and whether the goods added since are on it. */
export async function askAboutFinish<Sent extends Pick<Finish, 'mercancia'>, Answer>(
  earlier: Open<Sent>,
  now: Sent,
  askAsUsual: () => Promise<Answer>,
) {
  // For its own user the reply has already taken the goods off, whatever page was open.
  if (earlier.stage === 'done' && isSameUser(earlier.user, useAppConfigStore().userLoginData?.UserName))
    return { send: now }

  const claves = clavesOf(now.mercancia)
  const { envases } = totalsOf(earlier.sent.mercancia)
  const hasGrown =
    totalsOf(now.mercancia).envases > envases &&
    clavesOf(earlier.sent.mercancia).every(clave => claves.includes(clave))
  if (earlier.stage === 'done' || !hasGrown) return askAsUsual()
  const text = t('production.multipoint.unconfirmed.sendEarlier', { envases })
  return askIfDone(earlier, now, [{ text, send: earlier.sent }])
}
