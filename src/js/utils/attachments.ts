/*
 * Tells an attachment's kind, address and description, whether it is linked by path or carried as
 * base64 in `Archivo`. A linked path takes precedence over the content.
 */
import type { DatoAdjunto } from '@tillora/common/traceability/datosEntidad'
import { getFileExtensionFromBase64Content, mimeTypeOf } from './file'

export function extensionOf({ RutaImagenVinculada, Archivo }: DatoAdjunto) {
  if (RutaImagenVinculada) return /\.([^.]+)$/.exec(RutaImagenVinculada)?.[1]?.toLowerCase()
  return getFileExtensionFromBase64Content(Archivo ?? '')
}

/** A linked file lies below the ERP's web root, which is the server URL without its last segment. */
function linkedUrl(path: string, serverUrl: string) {
  const segments = path.split('wwwroot')[1]?.split(/[\\/]/).filter(Boolean)
  if (!segments?.length) return
  const root = serverUrl.replace(/(?<!:\/|:)\/[^/]*$/, '').replace(/\/+$/, '')
  return [root, ...segments.map(encodeURIComponent)].join('/')
}

export function urlOf(attachment: DatoAdjunto, serverUrl: string) {
  if (attachment.RutaImagenVinculada) return linkedUrl(attachment.RutaImagenVinculada, serverUrl)
  const mimeType = mimeTypeOf(extensionOf(attachment))
  // An unknown kind gives undefined, not a data URL without a type.
  return mimeType && `data:${mimeType};base64,${attachment.Archivo}`
}

export const isAttachmentPDF = (attachment: DatoAdjunto) => extensionOf(attachment) === 'pdf'

export const getAttachmentDescription = (attachment: DatoAdjunto, docNumber?: number) =>
  attachment.Texto || `${isAttachmentPDF(attachment) ? 'PDF adjunto' : 'Imagen'} ${docNumber ?? ''}`.trim()
