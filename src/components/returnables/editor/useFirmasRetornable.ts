/*
 * Keeps two layers of signature pictures for the order or movement in the editor: those the ERP
 * has stored and those drawn on this page. `load` fills the first and `take` adds to the second,
 * while `toShow` and `toSign` lay the drawn ones over the stored ones for the pads. `toSend`
 * merges both into the list that `save` posts, except that an order's stored signatures stay out
 * of it. Before a movement is stored, `areKnown` has to succeed.
 */
import type { Imagen } from '@tillora/common/sales/firma'
import { computed, shallowRef } from 'vue'
import {
  alertConnectionFailed,
  reasonOf,
  toastConnectionFailed,
  type ErpCall,
  type ErpSteps,
} from '@/composables/useErpCall'
import { BkNotification } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { callGetMovementSign, callSaveMovementSign } from '@/js/services/returnables/movements'
import { idMovimientoOf } from './lineasRetornables'
import type { HeldRetornable } from './useRetornable'

export const FIRMANTES = [
  { role: '#ReceptorMercancia', label: 'common.receivedBy' },
  { role: '#CargadorMercancia', label: 'common.loadedBy' },
]

/** Data URLs by role. Undefined for a pad that the signer has wiped. */
export type Pictures = Record<string, string | undefined>

/**
 * A data URL such as "data:image/png;base64,AAAA" gives "AAAA"; text without a comma comes back
 * whole.
 */
const contentOf = (picture: string) => picture.split(',')[1] ?? picture
const pictureOf = ({ Archivo }: Imagen) =>
  !Archivo || Archivo.startsWith('data:') ? Archivo : `data:image/jpeg;base64,${Archivo}`

export type FirmasRetornable = ReturnType<typeof useFirmasRetornable>

export function useFirmasRetornable({ erp, record, hasChange, isOrder, isNewMovement }: HeldRetornable) {
  /** The ERP's signatures, undefined until it has told them. */
  const stored = shallowRef<Imagen[]>()
  /** Drawn on this page. */
  const signed = shallowRef<Pictures>({})

  /** An order's signatures belong to an earlier delivery, and are only shown. */
  const own = () => (isOrder ? [] : (stored.value ?? []))

  async function load({ readReply }: Pick<ErpCall, 'readReply'> = erp, tellFailure = toastConnectionFailed) {
    const held = record.value
    if (!held) return
    const id = isNewMovement ? 0 : idMovimientoOf(held)
    // An empty list means that there are known to be none, which `areKnown` accepts, unlike
    // undefined. No call is made for a record without a number or for one that brought its
    // pictures along.
    if (!id || held.Imagenes?.length) return void (stored.value = held.Imagenes ?? [])
    const reply = await readReply(() => callGetMovementSign(id), { preloader: false, tellFailure })
    // Without a reply `stored` keeps its value, so after a failed first load it is still undefined
    // and the next `areKnown` tries again.
    if (reply)
      stored.value = (reply.Tag ?? []).filter(({ Nombre }) => FIRMANTES.some(({ role }) => role === Nombre))
  }

  /** Storing replaces a movement, signatures and all: they have to be known first. */
  async function areKnown(steps: ErpSteps) {
    if (!isOrder && !stored.value) await load(steps, alertConnectionFailed)
    return isOrder || !!stored.value
  }

  const picturesWith = (imagenes: Imagen[]): Pictures =>
    Object.fromEntries(
      FIRMANTES.map(({ role }) => {
        // If a role occurs twice the last one counts, as it does in the map of `toSend`.
        const imagen = imagenes.findLast(({ Nombre }) => Nombre === role)
        // A wiped pad is undefined in `signed`, so the stored picture shows again.
        return [role, signed.value[role] ?? (imagen && pictureOf(imagen))]
      }),
    )

  // Drawing over a stored signature keeps its Id and other fields and replaces only `Archivo`; a
  // role without one starts from `blank` with Id 0. A wiped pad is skipped, so it removes nothing
  // that is stored.
  const toSend = computed(() => {
    const byRole = new Map(own().map(imagen => [imagen.Nombre, imagen]))
    for (const [Nombre, Archivo] of Object.entries(signed.value)) {
      const blank = { Id: 0, Nombre, Texto: '', RutaImagenVinculada: '', Formato: '' }
      if (Archivo) byRole.set(Nombre, { ...(byRole.get(Nombre) ?? blank), Archivo })
    }
    return [...byRole.values()].map(imagen => ({
      ...imagen,
      Archivo: imagen.Archivo && contentOf(imagen.Archivo),
    }))
  })

  function take(drawn: Pictures) {
    // An untouched pad gives undefined, which equals the missing key in `signed`, so confirming
    // empty pads does not mark the record as changed.
    if (Object.entries(drawn).every(([role, picture]) => picture === signed.value[role])) return
    signed.value = { ...signed.value, ...drawn }
    hasChange.value = true
  }

  const save = (steps: ErpSteps, idMovimiento: number) =>
    steps.writeAction(() => callSaveMovementSign(toSend.value, idMovimiento), {
      what: t('returnables.signature.of', { movement: idMovimiento }),
      preloader: t('common.saving'), // The page takes no more taps.
      onRefused: refusal =>
        BkNotification.Failure([t('returnables.signature.refused'), reasonOf(refusal)].join('. ')),
      tellFailure: () => BkNotification.Failure(t('returnables.signature.failed')),
    })

  return {
    load,
    areKnown,
    take,
    save,
    toSend,
    isSigned: () => Object.values(signed.value).some(Boolean),
    toShow: () => picturesWith(stored.value ?? []),
    /** For the movement that has just been stored. */
    toSign: () => picturesWith(own()),
  }
}
