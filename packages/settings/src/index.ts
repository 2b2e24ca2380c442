import { ref } from 'vue'

const settingsValues = { 'App.URLWebService': ref<string | null>(null) }

export const useSettingRef = (key: keyof typeof settingsValues) => settingsValues[key]
