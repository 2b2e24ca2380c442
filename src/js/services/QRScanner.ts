import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { confirm } from '@/js/common/feedback/confirm'
import { cameraScanner as camera } from '@/js/device/cameraScanner'
import eventBus from '@/js/event-bus'
import { t } from '@/js/i18n'
import { logError } from '@/js/utils/log'

type OnScan = (text: string) => void

/** A label held in front of the camera is read many times a second. */
const REPEAT_MS = 3000

let lastText = ''
let lastScanTime = 0
let usingFrontCamera = false
/** Every answer of the camera is tied to its opening: after a release it must not show or deliver. */
let opening: symbol | undefined

const showThroughApp = (on: boolean) => document.documentElement.classList.toggle('camera-showing', on)

async function emitCameraConfig(mine = opening) {
  const status = await camera.status()
  if (mine && mine === opening) eventBus.emit('openingScanner', status)
}

function giveUp(error: unknown, text: string) {
  logError(error)
  destroyScanner()
  BkNotification.Alert(text)
}

function deliver(text: string, onScan: OnScan) {
  const now = Date.now()
  if (text === lastText && now - lastScanTime < REPEAT_MS) return
  lastText = text
  lastScanTime = now
  onScan(text)
}

async function scan(onScan: OnScan, mine: symbol) {
  try {
    while (mine === opening) {
      const text = await camera.scan()
      if (mine === opening) deliver(text, onScan)
    }
  } catch (error) {
    if (mine === opening) giveUp(error, error instanceof Error ? error.message : String(error))
  }
}

async function showScanner(mine: symbol) {
  await camera.show()
  if (mine === opening && usingFrontCamera) await camera.useCamera('front').catch(logError)
  if (mine !== opening) return
  showThroughApp(true)
  await emitCameraConfig(mine)
}

async function askForPermission() {
  const text = t('codeScanner.info.pleaseGrantPermissionsToUseCamera')
  if (!camera.openSettings) return BkNotification.Alert(text)
  if (await confirm({ text })) camera.openSettings()
}

/** Reads until `destroyScanner`. A failure is told here, and ends in `closingScanner` like a release. */
async function prepareScanner(onScan: OnScan) {
  if (opening) destroyScanner()
  const mine = (opening = Symbol('camera'))
  try {
    const access = await camera.prepare()
    if (mine !== opening) return void (opening || camera.release())
    if (access === 'authorized') {
      void scan(onScan, mine)
      return await showScanner(mine)
    }
    destroyScanner()
    if (access === 'denied') await askForPermission()
    else if (access === 'absent') BkNotification.Toast(t('codeScanner.info.noCamera'), 3000)
    else BkNotification.Alert('An error occurred. Please try again.')
  } catch (error) {
    if (mine === opening) giveUp(error, t('errorPermissionCamera'))
  }
}

function destroyScanner() {
  opening = undefined
  showThroughApp(false)
  eventBus.emit('closingScanner')
  camera.release()
}

async function toggleCamera() {
  const wasFront = usingFrontCamera
  usingFrontCamera = !wasFront
  await camera.useCamera(wasFront ? 'back' : 'front').catch((error: unknown) => {
    logError(error)
    usingFrontCamera = wasFront
  })
  await emitCameraConfig()
}

const toggleFlash = (enable: boolean) => void camera.setLight(enable).catch(logError)

/** The camera as a code reader: one opening at a time, and one memory of the last code for the whole app. */
export const QRScanner = { prepareScanner, destroyScanner, toggleCamera, toggleFlash }
