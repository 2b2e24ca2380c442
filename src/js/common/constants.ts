/** The version in package.json. */
export const APP_VERSION: string = import.meta.env.APP_VERSION
export const MIN_ERP_VERSION = '5024.23'
export const BUILD_TIMESTAMP = '202411191702'

/** The name under which the ERP knows this app. */
export const APPLICATION_NAME = 'APPTillora'

export const CONTRACTS_DATABASE = 'Contratos'

export const IS_DEVELOPMENT = import.meta.env.MODE === 'development'
/** Every build but the one for the device. */
export const IS_WEB = import.meta.env.VITE_IS_WEB !== 'false'
export const GOOGLE_MAPS_API_KEY: string = import.meta.env.VITE_GOOGLE_MAPS_API_KEY ?? ''

/** A fixed address, without a hash: it is stored in the setting "App.Logo" and must outlive an update. */
export const LOGO_BRENVIK = '/logo_brenvik_tillora.svg'
