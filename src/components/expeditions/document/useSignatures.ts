import type { OrdenCarga } from '@tillora/common/sales/expedicion'
import type { Imagen } from '@tillora/common/sales/firma'
import { nextTick, reactive, watch, type Ref } from 'vue'
import { byAlert, type ErpCall, type ErpSteps, type ReadOptions } from '@/composables/useErpCall'
import { isUnanswered } from '@/js/common/erp/taps'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callGuardarFirmasOrdenCarga, callObtenerFirmasOrdenCarga } from '@/js/services/expeditions/documents'
import type { Text } from '../expeditionKind'
import { numberOf } from '../ordenCarga'

export const CARGADOR = '#CargadorMercancia'
export const RECEPTOR = '#ReceptorMercancia'
const ROLES = [CARGADOR, RECEPTOR]

const contentOf = (dataUrl: string) => dataUrl.slice(dataUrl.indexOf(',') + 1)

/** Everything here is by role, and every picture a data URL. */
export function useSignatures(
  erp: ErpCall,
  orden: OrdenCarga,
  isOpen: Ref<boolean>,
  text: Text,
  isBeingSigned: (role: string) => boolean,
) {
  const what = `${t('commercialization.common.signatures')} ${numberOf(orden)}`
  const stored = new Map<string, Imagen>()
  /** Signed and not saved yet. No load replaces these. */
  const drawn = new Map<string, string>()
  const shown = reactive(new Map<string, string>())
  const told = byAlert(text('common.warning'))

  const pictureOf = (role: string) => drawn.get(role) ?? stored.get(role)?.Archivo

  async function showPictures() {
    shown.clear() // A pad shows a picture only when it changes.
    await nextTick()
    for (const role of ROLES) shown.set(role, pictureOf(role) ?? '')
  }
  watch(isOpen, open => open || showPictures())

  /** Gives whether the ERP has answered. */
  async function loadStored({ readReply }: Pick<ErpCall, 'readReply'>, options: ReadOptions) {
    const reply = await readReply(() => callObtenerFirmasOrdenCarga(orden.Id), options)
    for (const firma of (reply?.Valor && reply.Tag) || []) stored.set(firma.Nombre, firma)
    return !!reply
  }

  async function load() {
    const options = { latest: 'firmas', preloader: false, tellFailure: told.tellFailure } as const
    if (!(await loadStored(erp, options))) return
    if (!isOpen.value) return showPictures()
    for (const role of ROLES)
      if (!shown.get(role) && !drawn.has(role) && !isBeingSigned(role)) shown.set(role, pictureOf(role) ?? '')
  }

  /** Whether the ERP has them all. It gets the one that is not signed here too, as another tablet may have left it. */
  async function send(steps: ErpSteps) {
    const preloader = text('commercialization.common.savingSignatures')
    if (!(await loadStored(steps, { preloader }))) return false
    const firmas = ROLES.flatMap(Nombre => {
      const Archivo = pictureOf(Nombre)
      return Archivo ? { Id: 0, Nombre, ...stored.get(Nombre), Archivo } : []
    })
    const sent = firmas.map(firma => ({ ...firma, Archivo: contentOf(firma.Archivo) }))
    const done = await steps.write(() => callGuardarFirmasOrdenCarga(sent, orden.Id), {
      ...told,
      what,
      preloader,
    })
    if (!done) return false
    for (const firma of firmas) keep(firma)
    void load() // The next save needs the ids that the ERP has given.
    return true
  }

  async function accept() {
    const areSigned = ROLES.some(pictureOf)
    if (areSigned && !(await erp.operation(send, { what }))) return
    if (areSigned) BkNotification.Toast(t('commercialization.info.signaturesSaved'))
    isOpen.value = false
  }

  function keep(firma: Imagen) {
    stored.set(firma.Nombre, firma)
    if (drawn.get(firma.Nombre) === firma.Archivo) drawn.delete(firma.Nombre)
  }

  const sign = (role: string, picture: string) => void drawn.set(role, picture)
  const clear = (role: string) => void drawn.delete(role)

  const hasUnsaved = () => drawn.size > 0
  /** What was signed before the popup was closed without accepting. */
  const saveUnsaved = async (steps: ErpSteps) => !hasUnsaved() || send(steps)

  const isSent = () => isUnanswered(what)

  return { shown, load, accept, sign, clear, hasUnsaved, isSent, saveUnsaved }
}
