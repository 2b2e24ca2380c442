import { groupBy } from '@tillora/common/objects'
import type { Ubicacion } from '@tillora/common/traceability/ubicacion'
import { shallowReactive, shallowRef, type Ref } from 'vue'
import { askDialog } from '@/js/common/feedback/BKNotificationSupport'
import { t } from '@/js/i18n'
import { nameOf, type Lectura } from './lecturas'

export const describeMove = (pales: Lectura[], destino: Ubicacion) =>
  `${pales.map(nameOf).join(', ')} → ${destino.Nombre}`

/**
 * One destination holds for all pallets. When a second one is read after further pallets, "Confirm" was forgotten in
 * between, or the place was wrong: only the operator knows.
 */
export function useDestinos(lecturas: Ref<Lectura[]>, isMultiple: () => boolean) {
  const ubicacionDestino = shallowRef<Ubicacion | null>(null)
  /** Pallets that keep their own. */
  const apart = shallowReactive(new Map<Lectura, Ubicacion>())
  /** The place chosen last, with the pallets read for it: before it, or else after it. */
  let latest: { destino: Ubicacion; pales: Lectura[]; comesFirst: boolean } | undefined

  async function chooseDestino(next: Ubicacion | null) {
    const pales = lecturas.value.filter(pale => !apart.has(pale))
    const earlier = pales.filter(pale => latest?.comesFirst || latest?.pales.includes(pale))
    if (!next) {
      if (latest) latest = { ...latest, pales: earlier, comesFirst: false }
      return void (ubicacionDestino.value = null)
    }
    const isReadSince = latest?.comesFirst || earlier.length < pales.length
    if (latest && latest.destino.Id !== next.Id && earlier.length && isReadSince && isMultiple()) {
      const pressed = await askDialog({
        title: t('production.locations.otherPlace.title', { place: next.Nombre }),
        text: t('production.locations.otherPlace.text', { move: describeMove(earlier, latest.destino) }),
        buttons: [
          { text: t('production.locations.otherPlace.all') },
          { text: t('production.locations.otherPlace.each'), look: 'main' },
        ],
      })
      // The back key leaves each where it was meant to go.
      if (pressed !== 0) for (const pale of earlier) apart.set(pale, latest.destino)
    }
    const own = lecturas.value.filter(pale => !apart.has(pale))
    latest = { destino: next, pales: own, comesFirst: !own.length }
    ubicacionDestino.value = next
  }

  return {
    ubicacionDestino,
    chooseDestino,
    /** Where a pallet goes when not to the destination on show. */
    ownDestino: (pale: Lectura) => apart.get(pale),
    /** One move for each place. */
    movesTo: <Pale extends Lectura>(destino: Ubicacion, pales: Pale[]) =>
      [...groupBy(pales, pale => apart.get(pale) ?? destino)].map(([destino, pales]) => ({ destino, pales })),
    /** Once all pallets have gone: the next ones have nothing to do with them. */
    forgetDestinos() {
      apart.clear()
      latest = undefined
    },
  }
}
