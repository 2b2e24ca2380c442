/*
 * Makes a browser page behave as if it ran inside Capacitor's Android shell. The real bridge
 * script runs in the page and its messages go through an exposed function to fake plugins in the
 * test process, whose results return by callback id. HTTP calls to the made-up LAN address are
 * sent to the test ERP from there. The caller can read the stored secrets and the recorded calls,
 * and can raise plugin events. Call it before the page is opened, as its script only runs on later
 * loads.
 */
import type { Page } from '@playwright/test'
import { readFileSync } from 'node:fs'

const BRIDGE = 'node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js'

/** An address that the browser cannot reach by itself. */
export const ERP_ON_LAN = 'http://erp.invalid'

export const ANDROID_AGENT =
  'Mozilla/5.0 (Linux; Android 13; wv) AppleWebKit/537.36 (KHTML, like Gecko) Version/4.0 Chrome/120.0.0.0 Safari/537.36'

type Options = Record<string, string> & { headers: Record<string, string> }
interface Call {
  callbackId: string
  pluginId: string
  methodName: string
  options: Options
}

/** Capacitor's real bridge in the page, and fakes of the plugins behind it. */
export async function androidShell(page: Page, erpUrl: string) {
  const calls: Call[] = []
  const secrets = new Map<string | undefined, string | undefined>()
  const nothing = () => ({})
  // The fetch runs in the test process, where the unreachable address can be swapped for the real
  // one.
  const toErp = (url = '', init?: RequestInit) => fetch(url.replace(ERP_ON_LAN, erpUrl), init)

  const plugins: Record<string, Record<string, (options: Options) => unknown>> = {
    App: {},
    Keyboard: {},
    SplashScreen: { hide: nothing },
    StatusBar: { setOverlaysWebView: nothing, setStyle: nothing },
    ScreenOrientation: { lock: nothing, unlock: nothing },
    Filesystem: { writeFile: nothing },
    UpdateInstaller: { install: () => Promise.reject(new Error('The package was not installed')) },
    CapacitorNfc: { getStatus: () => ({ status: 'NFC_OK' }), startScanning: nothing },
    SecureStorage: {
      internalGetItem: ({ prefixedKey }) => ({ data: secrets.get(prefixedKey) ?? null }),
      // The void drops the Map that set() returns, so the answer carries no data.
      internalSetItem: ({ prefixedKey, data }) => void secrets.set(prefixedKey, data),
      internalRemoveItem: ({ prefixedKey }) => ({ success: secrets.delete(prefixedKey) }),
    },
    CapacitorHttp: {
      async request({ url, method, headers, data }) {
        const reply = await toErp(url, { method, headers, body: data })
        // A reply that is not JSON throws here, and reaches the page as a failed call.
        return { status: reply.status, headers: Object.fromEntries(reply.headers), data: await reply.json() }
      },
    },
  }

  await page.exposeFunction('callPlugin', async (call: Call) => {
    // Recorded before anything else, so failed calls and listeners can be found later as well.
    calls.push(call)
    const { callbackId, pluginId, methodName, options } = call
    // A listener gets no immediate answer. Its callback id stays in the list, and emit() uses it
    // for each event.
    if (methodName === 'addListener') return
    try {
      return { callbackId, success: true, data: await plugins[pluginId]![methodName]!(options) }
    } catch (error) {
      // A plugin method missing from the table ends here too, as calling it throws. The page gets
      // a rejected call and the test goes on.
      return { callbackId, success: false, error: { message: String(error) } }
    }
  })
  await page.route('**/_capacitor_http_interceptor_*', async route => {
    // The intercepted address carries the real one in its "u" parameter. Neither method nor
    // headers are passed on, so this is a plain GET.
    const reply = await toErp(new URL(route.request().url()).searchParams.get('u')!)
    await route.fulfill({ status: reply.status, body: Buffer.from(await reply.arrayBuffer()) })
  })

  // The bridge builds its plugin methods from this list. Those marked "promise" return one, while
  // addListener works by callback.
  const headers = Object.entries(plugins).map(([name, methods]) => ({
    name,
    methods: [{ name: 'addListener' }, ...Object.keys(methods).map(name => ({ name, rtype: 'promise' }))],
  }))
  // The order matters: the bridge script finds these globals when it runs, and the StatusBar entry
  // needs the nativePromise that the script adds. An empty result, as for addListener, is not
  // handed back.
  await page.addInitScript(`
    window.Capacitor = { Plugins: {}, PluginHeaders: ${JSON.stringify(headers)} }
    window.WEBVIEW_SERVER_URL = location.origin
    window.CapacitorHttpAndroidInterface = { isEnabled: () => true }
    window.androidBridge = {
      postMessage: call => callPlugin(JSON.parse(call)).then(result => result && Capacitor.fromNative(result)),
    }
    ${readFileSync(BRIDGE, 'utf8')}
    // The shell puts each plugin there. The UI kit looks for this one.
    Capacitor.Plugins.StatusBar = new Proxy({}, {
      get: (_, method) => options => Capacitor.nativePromise('StatusBar', method, options),
    })`)

  const called = (plugin: string, method: string) =>
    calls.filter(({ pluginId, methodName }) => pluginId === plugin && methodName === method)

  return {
    secrets,
    called: (plugin: string, method: string) => called(plugin, method).map(({ options }) => options),
    async emit(plugin: string, eventName: string, data: object) {
      // Takes the latest listener, since after a reload the earlier ids belong to a page that is
      // gone. Without any listener for the event this throws.
      const { callbackId } = called(plugin, 'addListener').findLast(
        ({ options }) => options.eventName === eventName,
      )!
      await page.evaluate(`Capacitor.fromNative(${JSON.stringify({ callbackId, success: true, data })})`)
    },
  }
}
