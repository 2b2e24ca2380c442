import { askIfDone, type Open } from '@/composables/useErpCall'
import { t } from '@/js/i18n'
import { isSameUser, useAppConfigStore } from '@/js/stores/appConfig'
import type { Finish } from './ledger/ledger'
import { totalsOf } from './ledger/mercancia'

/** Only the operator can tell whether the pallet came out, and whether the goods added since are on it. */
export async function askAboutFinish<Sent extends Pick<Finish, 'mercancia'>>(earlier: Open<Sent>, now: Sent) {
  if (earlier.stage === 'done') {
    // For its own user the reply has already taken the goods off, whatever page was open.
    const isSettled = isSameUser(earlier.user, useAppConfigStore().userLoginData?.UserName)
    return isSettled ? { send: now } : askIfDone(earlier, now)
  }

  const { envases } = totalsOf(earlier.sent.mercancia)
  const other =
    totalsOf(now.mercancia).envases > envases
      ? { text: t('production.multipoint.unconfirmed.sendEarlier', { envases }), send: earlier.sent }
      : { text: t('common.unconfirmed.isAnother'), send: now }
  return askIfDone(earlier, now, [other])
}
