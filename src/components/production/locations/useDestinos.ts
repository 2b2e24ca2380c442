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
export function useDestinos(
  lecturas: Ref<Lectura[]>,
  isMultiple: () => boolean,
  isMoving: (pale: Lectura) => boolean,
) {
  const ubicacionDestino = shallowRef<Ubicacion | null>(null)
  /** Pallets that keep their own. */
  const apart = shallowReactive(new Map<Lectura, Ubicacion>())
  /** The place chosen last, with the pallets read for it before it. With none it comes first, and they follow. */
  let latest: { destino: Ubicacion; pales: Lectura[]; codes: string[]; comesFirst: boolean } | undefined
  /** Of the pallets read since then. One may still be searched for when its place is read. */
  let codes: string[] = []

  async function chooseDestino(next: Ubicacion | null) {
    // These were confirmed for the place before, whatever becomes of their move.
    if (next && latest)
      for (const pale of lecturas.value.filter(isMoving))
        if (!apart.has(pale)) apart.set(pale, latest.destino)
    const pales = lecturas.value.filter(pale => !apart.has(pale))
    const own = pales.filter(
      pale =>
        latest?.pales.includes(pale) ||
        latest?.codes.some(codigo => codigo === pale.NumeroSerie || codigo === pale.CodigoBarrasPale),
    )
    const cameFirst = latest?.comesFirst && !own.length
    const earlier = cameFirst ? pales : own
    if (!next) {
      if (latest) latest = { ...latest, pales: earlier, comesFirst: false }
      return void (ubicacionDestino.value = null)
    }
    const isReadSince = codes.length || cameFirst || earlier.length < pales.length
    const read = codes
    codes = []
    if (latest && latest.destino.Id !== next.Id && earlier.length && isReadSince && isMultiple()) {
      const { destino } = latest
      const pressed = await askDialog({
        title: t('production.locations.otherPlace.title', { place: next.Nombre }),
        text: t('production.locations.otherPlace.text', { move: describeMove(earlier, destino) }),
        buttons: [
          { text: t('production.locations.otherPlace.all') },
          { text: t('production.locations.otherPlace.each'), look: 'main' },
        ],
      })
      // The back key leaves each where it was meant to go.
      if (pressed !== 0) for (const pale of earlier) apart.set(pale, destino)
    }
    const rest = lecturas.value.filter(pale => !apart.has(pale))
    latest = { destino: next, pales: rest, codes: read, comesFirst: !rest.length }
    ubicacionDestino.value = { ...next } // Another choice than the one before, also of the same place.
  }

  return {
    ubicacionDestino,
    chooseDestino,
    notePale: (codigo: string) => void codes.push(codigo),
    /** The next pallets and places have nothing to do with those read so far. */
    noteConfirm: () => void (codes = []),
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
