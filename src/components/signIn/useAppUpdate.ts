/*
 * Asks the server whether there is a newer version of the app, and on request downloads its
 * package and starts the installer. A check leaves its result in two refs, and the download takes
 * its path from the offer kept there, so it does nothing until a check has found one. A failed
 * check is only recorded in `lastCheck`, while a failed download raises an alert.
 */
import type { ConfiguracionDistribucionAPP } from '@tillora/common/distribucion'
import { ref } from 'vue'
import { useErpReads } from '@/composables/useErpReads'
import { GivenUp } from '@/js/common/erp/failures'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { files } from '@/js/device/files'
import { installer } from '@/js/device/installer'
import { t } from '@/js/i18n'
import type { callCheckAppUpdate } from '@/js/services/shell/app'

export interface AppUpdateProps {
  appName: string
  appVersion: string
  minErpVersion: string
  newVersionEndpoint: typeof callCheckAppUpdate
  baseApiDownloadUrl: string
  preloaderDialogMessage?: string
}

export interface UpdateCheck {
  date: Date
  /**
   * False when the check failed or its reply was unclear; an offer found earlier then stays.
   */
  isAnswered: boolean
}

/** Undefined when the path names no plain file: it comes from the server, and the name goes to the disk. */
export function packageAt(base: string, path: string) {
  const address = `${base.replace(/\/+$/, '')}/${path.replace(/^[/\\]+/, '')}`
  // Query and fragment go first, since a slash inside them would count as a folder:
  // `p.apk?from=a/b#c` gives `p.apk`.
  const fileName =
    address
      .replace(/[?#].*/s, '')
      .split('/')
      .at(-1) ?? ''
  // Refuses an empty name, `.`, `..` and any name with a backslash, which the split at `/` leaves
  // in.
  return /^\.{0,2}$|\\/.test(fileName) ? undefined : { address, fileName }
}

async function downloadAndInstall(address: string, fileName: string) {
  const reply = await fetch(address)
  // `fetch` does not reject on an HTTP error, so without this an error page would be written as
  // the package.
  if (!reply.ok) throw new Error(`The package answers ${reply.status}`)
  await files.write(fileName, await reply.blob())
  await installer.install(fileName)
}

const showInstallationAlertError = () =>
  BkNotification.Alert(t('appUpdate.info.errorDownloadingNewVersion'), t('common.warning'))

export function useAppUpdate(props: AppUpdateProps) {
  const { read, readReply } = useErpReads()
  const newAppVersionData = ref<ConfiguracionDistribucionAPP>()
  const lastCheck = ref<UpdateCheck>()

  async function checkNewAvailableAppVersion(inBackground: boolean) {
    const reply = await readReply(() => props.newVersionEndpoint(props.appName, props.appVersion), {
      background: inBackground,
      preloader: props.preloaderDialogMessage ?? t('appUpdate.info.checkingNewUpdates'),
      tellFailure() {}, // The popup says so.
    })
    // An offer needs a true `Valor` and a version. Only an exact `false` means that there is
    // nothing new; any other reply, or none, counts as unanswered.
    const offer = reply?.Valor && reply.Tag?.VersionApp ? reply.Tag : undefined
    const isAnswered = !!offer || reply?.Valor === false
    if (isAnswered) newAppVersionData.value = offer
    lastCheck.value = { date: new Date(), isAnswered }
  }

  /** Back takes only the preloader away, and a second package would be installed over the first. */
  let isDownloading = false
  async function handleDownload() {
    if (isDownloading) return BkNotification.Toast(t('common.stillWaiting'))
    const offered = packageAt(props.baseApiDownloadUrl, newAppVersionData.value?.RutaDescarga ?? '')
    if (!offered) return
    isDownloading = true
    // Started outside `read`, so that the promise can be followed to its real end, where the flag
    // is cleared, even when the user has stopped waiting.
    const installed = downloadAndInstall(offered.address, offered.fileName)
    // Its own end tells, also when nobody has waited for it.
    installed.catch(showInstallationAlertError).finally(() => (isDownloading = false))
    await read(() => installed, {
      preloader: t('appUpdate.info.downloadingNewVersion'),
      // Speaks only when the waiting was given up; a download that failed has its alert already.
      tellFailure: error => error instanceof GivenUp && BkNotification.Toast(t('common.stillWaiting')),
    })
  }

  return { newAppVersionData, lastCheck, checkNewAvailableAppVersion, handleDownload }
}
