export const IS_DEVELOPMENT = import.meta.env.MODE === 'development'
export const IS_WEB = import.meta.env.VITE_IS_WEB === 'true'
