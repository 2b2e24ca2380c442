import type { CapacitorConfig } from '@capacitor/cli'

export default {
  appId: 'com.brenvik.tillora',
  appName: 'TilloraApp',
  webDir: 'dist-android',
  // A debug build would write every call of a plugin to the device's log, passwords and tokens included.
  loggingBehavior: 'none',
  android: {
    // The app is served as https://localhost, the ERP's pictures mostly by plain HTTP.
    allowMixedContent: true,
    // An older one shows a white page or loses styles. The build has the same target.
    minWebViewVersion: 111,
  },
  server: { errorPath: 'update-web-view.html' },
  plugins: {
    // `fetch` reaches the ERP's packages and documents, which allow no other origin.
    CapacitorHttp: { enabled: true },
    // The app hides it much sooner, unless it fails to start.
    SplashScreen: { launchShowDuration: 10_000 },
    StatusBar: { overlaysWebView: false, style: 'DARK', backgroundColor: '#12402f' },
  },
} satisfies CapacitorConfig
