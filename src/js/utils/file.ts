/** The kinds of file that the app knows, by their leading bytes. The first match holds. */
export const FILE_EXTENSIONS = [
  { extension: 'jpg', signature: 'FFD8FF', mimeType: 'image/jpeg' },
  { extension: 'jpeg', signature: 'FFD8FF', mimeType: 'image/jpeg' },
  { extension: 'pdf', signature: '255044462D', mimeType: 'application/pdf' },
  { extension: 'png', signature: '89504E470D0A1A0A', mimeType: 'image/png' },
]

export const mimeTypeOf = (extension?: string) =>
  FILE_EXTENSIONS.find(kind => kind.extension === extension)?.mimeType

export function getFileExtensionFromBase64Content(base64Content: string) {
  const start = /^[A-Za-z0-9+/]{2,12}/.exec(base64Content)?.[0] ?? ''
  // One character beyond a group of four holds no whole byte, and would not decode.
  const bytes = atob(start.length % 4 === 1 ? start.slice(0, -1) : start)
  const hex = [...bytes].map(byte => byte.charCodeAt(0).toString(16).padStart(2, '0')).join('')
  return FILE_EXTENSIONS.find(({ signature }) => hex.startsWith(signature.toLowerCase()))?.extension
}

/** Throws for what is no base64 text. */
export function convertBase64ToArrayBuffer(base64String: string) {
  if (typeof base64String !== 'string') throw new TypeError('base64String must be a string')
  return Uint8Array.from(atob(base64String), byte => byte.charCodeAt(0)).buffer
}
