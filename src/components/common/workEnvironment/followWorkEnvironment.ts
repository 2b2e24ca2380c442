import { useErpReads } from '@/composables/useErpReads'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callGetUserEnvironment } from '@/js/services/shell/signIn'
import { useAppConfigStore } from '@/js/stores/appConfig'
import { joinNames } from '@/js/utils/joinNames'
import { isSamePlace, LEVELS, type Level } from './workEnvironmentLevels'

/**
 * The user may have changed it on another tablet, and the ERP books there. While the place is the same nothing changes
 * here: an auction's sale and the working date are chosen in the app.
 */
export async function followWorkEnvironment() {
  const store = useAppConfigStore()
  const shown = store.userEnviroment
  if (!shown) return
  const before = { ...shown.EntornoDeTrabajo }
  const held = await useErpReads().read(callGetUserEnvironment, { background: true })
  if (!held || isSamePlace(before, held.EntornoDeTrabajo)) return

  const { FechaTrabajo } = before
  if (store.userEnviroment === shown)
    store.userEnviroment = { ...held, EntornoDeTrabajo: { ...held.EntornoDeTrabajo, FechaTrabajo } }
  // Else it has been chosen or read here meanwhile, and this reply may be the older one.
  else if (!isSamePlace(store.userEnviroment?.EntornoDeTrabajo, held.EntornoDeTrabajo)) return

  const changed = LEVELS.filter(level => before[level]?.Id !== held.EntornoDeTrabajo[level]?.Id)
  const nameOf = (level: Level) => {
    const { Nombre, Codigo } = held.EntornoDeTrabajo[level] ?? {}
    return Nombre || Codigo
  }
  // The warehouse may have been taken away.
  const place = joinNames(...changed.map(nameOf)) || nameOf('Centro')
  BkNotification.Alert(t('workEnvironment.info.changedElsewhere', { place }), t('common.workEnvironment'))
}
