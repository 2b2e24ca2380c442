/*
 * Loads the attachments of one entity and opens them: pictures go into an album, PDFs to the
 * report page. Loading and clearing share a turn counter that decides whether a reply may still
 * touch the state. A picture is looked up in the loaded list, so opening one needs a load first.
 */
import type { DatoAdjunto } from '@tillora/common/traceability/datosEntidad'
import { useSettingRef } from '@tillora/settings'
import { ref, shallowRef } from 'vue'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { usePage } from '@/js/common/pageStack'
import { callObtenerDatosAdjuntosEntidadSeleccionada } from '@/js/services/traceability/datosEntidad'
import { extensionOf, getAttachmentDescription, isAttachmentPDF, urlOf } from '@/js/utils/attachments'
import { mimeTypeOf } from '@/js/utils/file'
import pdfIcon from '@/static/images/icon-pdf.svg'
import { useErpCall } from './useErpCall'

/** What `UCPhotoBrowser` shows. */
export interface Album {
  photos: { url: string; caption: string }[]
  start: number
}

const tellNotLoaded = () => BkNotification.Failure('No se han podido cargar los datos adjuntos')

export function useEntityAttachmentsData() {
  const erp = useErpCall()
  const { stack } = usePage()
  const serverUrl = useSettingRef('App.URLWebService')
  const attachments = shallowRef<DatoAdjunto[]>([])
  const isLoadingData = ref(false)
  const album = shallowRef<Album>()
  let turn = 0

  const addressOf = (attachment: DatoAdjunto) => urlOf(attachment, serverUrl.value || location.origin)

  /** Undefined when a later load has taken its place. */
  async function loadAttachmentsData(entityId: number, entityType: string) {
    const myTurn = ++turn
    const stillWanted = () => myTurn === turn
    isLoadingData.value = true
    const loaded = await erp.readAction(
      () => callObtenerDatosAdjuntosEntidadSeleccionada(entityId, entityType),
      { preloader: false, stillWanted, onRefused: tellNotLoaded, tellFailure: tellNotLoaded },
    )
    // Leave the flag alone here: `isLoadingData` now belongs to the later load, or
    // `clearAttachments` has already reset it.
    if (!stillWanted()) return
    isLoadingData.value = false
    // `undefined` is a read that failed or was refused, and keeps the list as it is; `null` is an
    // empty payload and empties it.
    if (loaded !== undefined) attachments.value = loaded ?? []
    return loaded !== undefined
  }

  function clearAttachments() {
    // Makes a load that is still under way stale, so its reply cannot fill the list again.
    turn++
    attachments.value = []
    isLoadingData.value = false
  }

  function openPicture(attachment: DatoAdjunto) {
    // `start` counts within this filtered list. With a PDF, picture A and picture B loaded,
    // opening B gives 1, not 2.
    const pictures = attachments.value.filter(other => !isAttachmentPDF(other) && addressOf(other))
    const start = pictures.findIndex(({ Id }) => Id === attachment.Id)
    if (start < 0) return BkNotification.Toast('No se ha podido obtener la URL de la imagen')
    album.value = {
      photos: pictures.map(picture => ({ url: addressOf(picture)!, caption: picture.Texto ?? '' })),
      start,
    }
  }

  async function openPdf(attachment: DatoAdjunto, onOpened?: () => void) {
    const pdf = addressOf(attachment)
    if (!pdf) return BkNotification.Toast('No se ha podido obtener la URL del archivo PDF')
    await stack.open('/display-report/', { reportTitle: attachment.Texto || 'Documento Adjunto', pdf })
    onOpened?.()
  }

  function openAttachment(attachment: DatoAdjunto, openPdfCallback?: () => void) {
    const extension = extensionOf(attachment)
    // The order matters: without an extension there is nothing to look up, and what is neither
    // unknown nor a PDF is opened as a picture.
    if (!extension) BkNotification.Toast('Este tipo de archivo no está soportado')
    else if (!mimeTypeOf(extension))
      BkNotification.Toast(
        `No se ha configurado el MIME type para la extensión ".${extension}". Por favor, contacte al administrador`,
      )
    else if (extension === 'pdf') void openPdf(attachment, openPdfCallback)
    else openPicture(attachment)
  }

  function getAttachmentPreview(attachment: DatoAdjunto) {
    if (extensionOf(attachment)) return isAttachmentPDF(attachment) ? pdfIcon : addressOf(attachment)
  }

  return {
    attachments,
    isLoadingData,
    album,
    loadAttachmentsData,
    clearAttachments,
    openAttachment,
    getAttachmentPreview,
    getAttachmentDescription,
    isAttachmentPDF,
  }
}
