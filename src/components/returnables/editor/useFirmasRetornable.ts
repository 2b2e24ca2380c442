import type { Imagen } from '@tillora/common/sales/firma'
import { computed, shallowRef } from 'vue'
import { alertConnectionFailed, toastConnectionFailed, useErpCall } from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callGetMovementSign, callSaveMovementSign } from '@/js/services/returnables/movements'
import { idMovimientoOf } from './lineasRetornables'
import type { HeldRetornable } from './useRetornable'

export const FIRMANTES = [
  { role: '#ReceptorMercancia', label: 'common.receivedBy' },
  { role: '#CargadorMercancia', label: 'common.loadedBy' },
]

/** Data URLs by role. */
export type Pictures = Record<string, string | undefined>

const contentOf = (picture: string) => picture.split(',')[1] ?? picture
const pictureOf = ({ Archivo }: Imagen) =>
  !Archivo || Archivo.startsWith('data:') ? Archivo : `data:image/jpeg;base64,${Archivo}`

export type FirmasRetornable = ReturnType<typeof useFirmasRetornable>

export function useFirmasRetornable({ erp, record, hasChange, isOrder, isNewMovement }: HeldRetornable) {
  /** Its own, since a movement's signatures may follow when the page has long gone on. */
  const signing = useErpCall()
  /** Undefined until the ERP has told them. */
  const stored = shallowRef<Imagen[]>()
  /** On the pads, and of these the ones that were confirmed. */
  const signed = shallowRef<Pictures>({})
  const confirmed = shallowRef<Pictures>()

  /** An order's belong to an earlier delivery, and are only shown. */
  const own = () => (isOrder ? [] : (stored.value ?? []))

  async function load(tellFailure = toastConnectionFailed) {
    const held = record.value
    if (!held) return
    const id = isNewMovement ? 0 : idMovimientoOf(held)
    if (!id || held.Imagenes?.length) return void (stored.value = held.Imagenes ?? [])
    const reply = await erp.readReply(() => callGetMovementSign(id), { preloader: false, tellFailure })
    if (reply)
      stored.value = (reply.Tag ?? []).filter(({ Nombre }) => FIRMANTES.some(({ role }) => role === Nombre))
  }

  /** Storing replaces a movement, signatures and all: they have to be known first. */
  async function areKnown() {
    if (!isOrder && !stored.value) await load(alertConnectionFailed)
    return isOrder || !!stored.value
  }

  const picturesWith = (imagenes: Imagen[]): Pictures =>
    Object.fromEntries(
      FIRMANTES.map(({ role }) => {
        const imagen = imagenes.findLast(({ Nombre }) => Nombre === role)
        return [role, signed.value[role] ?? (imagen && pictureOf(imagen))]
      }),
    )

  const toSend = computed(() => {
    const byRole = new Map(own().map(imagen => [imagen.Nombre, imagen]))
    for (const [Nombre, Archivo] of Object.entries(confirmed.value ?? {})) {
      const blank = { Id: 0, Nombre, Texto: '', RutaImagenVinculada: '', Formato: '' }
      if (Archivo) byRole.set(Nombre, { ...(byRole.get(Nombre) ?? blank), Archivo })
    }
    return [...byRole.values()].map(imagen => ({
      ...imagen,
      Archivo: imagen.Archivo && contentOf(imagen.Archivo),
    }))
  })

  /** Without a picture the signer has wiped the pad. A confirmed one follows its pad, which is what shows. */
  function sign(role: string, picture?: string) {
    signed.value = { ...signed.value, [role]: picture }
    if (confirmed.value?.[role]) confirmed.value = { ...confirmed.value, [role]: picture }
  }

  function confirm() {
    confirmed.value = signed.value
    hasChange.value = true
  }

  /** The next movement is signed anew. */
  function clear() {
    stored.value = []
    signed.value = {}
    confirmed.value = undefined
  }

  const save = (idMovimiento: number) =>
    signing.writeAction(() => callSaveMovementSign(toSend.value, idMovimiento), {
      subject: `movimientoRetornable:${idMovimiento}`,
      preloader: false,
      onRefused: () => BkNotification.Failure(t('returnables.signature.refused')),
      tellFailure: () => BkNotification.Failure(t('returnables.signature.failed')),
      reload: () => {},
    })

  return {
    load,
    areKnown,
    sign,
    confirm,
    clear,
    save,
    toSend,
    isCaptured: () => !!confirmed.value && toSend.value.length > 0,
    toShow: () => picturesWith(stored.value ?? []),
    /** For the movement that has just been stored. */
    toSign: () => picturesWith(own()),
  }
}
