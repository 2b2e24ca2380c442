export type CameraOrientation = 'landscape' | 'portrait'

interface SettingProperty<Value = unknown> {
  defaultValue: Value
  resetOnLogout?: boolean
}

/** A category of settings. Each one has the type of its default. */
export function defineConfig<Values>(settings: { [Key in keyof Values]: SettingProperty<Values[Key]> }) {
  const filled = Object.entries<SettingProperty>(settings).map(([key, property]) => [
    key,
    { resetOnLogout: false, ...property },
  ])
  return {
    properties: Object.fromEntries(filled) as {
      [Key in keyof Values]: Required<SettingProperty<Values[Key]>>
    },
  }
}
