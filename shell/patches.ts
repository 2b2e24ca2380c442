export type Patch = [file: string, found: string, replacement: string]

const MANIFEST = 'app/src/main/AndroidManifest.xml'
const STYLES = 'app/src/main/res/values/styles.xml'

/** Android installs only a package whose number is no lower than that of the installed one. */
export function versionCodeOf(version: string) {
  const parts = /^(\d{1,3})\.(\d{1,3})\.(\d{1,3})$/.exec(version)?.slice(1)
  if (!parts) throw new Error(`The version ${version} is not three whole numbers below 1000`)
  return parts.reduce((code, part) => code * 1000 + Number(part), 0)
}

export function patched(text: string, [file, found, replacement]: Patch) {
  const pieces = text.split(found)
  if (pieces.length !== 2)
    throw new Error(`A patch no longer applies: ${file} holds ${pieces.length - 1} times, not once: ${found}`)
  return pieces.join(replacement)
}

const add = (file: string, after: string, ...lines: string[]): Patch => [
  file,
  after,
  [after, ...lines].join('\n        '),
]

export const patchesFor = (version: string): Patch[] => [
  ['app/build.gradle', 'versionCode 1\n', `versionCode ${versionCodeOf(version)}\n`],
  ['app/build.gradle', 'versionName "1.0"', `versionName "${version}"`],
  // Android 8: the icon is a drawing, and the installer asks for its permission by itself.
  ['variables.gradle', 'minSdkVersion = 23', 'minSdkVersion = 26'],
  [MANIFEST, '@mipmap/ic_launcher_round', '@mipmap/ic_launcher'],
  // Work that waits on the device would be sent twice if a second tablet got a copy of it.
  // From Android 12 on, only the rules stop a transfer from device to device.
  [MANIFEST, 'android:allowBackup="true"', 'android:allowBackup="false"'],
  add(MANIFEST, '<application', 'android:dataExtractionRules="@xml/data_extraction_rules"'),
  // The ERP stands in the customer's network, at an address that is typed in later.
  add(MANIFEST, '<application', 'android:usesCleartextTraffic="true"'),
  add(MANIFEST, 'android:name=".MainActivity"', 'android:windowSoftInputMode="adjustResize"'),
  // The plugins for NFC and vibration bring their own.
  add(
    MANIFEST,
    '<uses-permission android:name="android.permission.INTERNET" />',
    '<uses-permission android:name="android.permission.ACCESS_NETWORK_STATE" />',
    '<uses-permission android:name="android.permission.ACCESS_COARSE_LOCATION" />',
    '<uses-permission android:name="android.permission.ACCESS_FINE_LOCATION" />',
    '<uses-permission android:name="android.permission.CAMERA" />',
    '<uses-permission android:name="android.permission.REQUEST_INSTALL_PACKAGES" />',
    '<uses-feature android:name="android.hardware.camera" android:required="false" />',
  ),
  // Android 15 would draw the app under its bars and its keyboard.
  ...['parent="Theme.AppCompat.DayNight.NoActionBar">', 'parent="Theme.SplashScreen">'].map(theme =>
    add(STYLES, theme, '<item name="android:windowOptOutEdgeToEdgeEnforcement">true</item>'),
  ),
  add(
    STYLES,
    'parent="Theme.SplashScreen">',
    '<item name="windowSplashScreenAnimatedIcon">@drawable/logo</item>',
  ),
]
