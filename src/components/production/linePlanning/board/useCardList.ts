import { hasCodigo, type Respuesta } from '@tillora/common/respuesta'
import type { PedidoPlanificadoParaPaletizado } from '@tillora/common/traceability/pedido'
import { shallowReactive } from 'vue'
import { alertConnectionFailed, useErpCall } from '@/composables/useErpCall'
import { isUserOccupied } from '@/composables/usePolling'
import { asCard, renewed, type Card } from './boardCards'

const LIST = 'cards'
const NONE_PLANNED = 214

export type CardList = ReturnType<typeof useCardList>

/** One column of the board. `call` takes the id of its line or point. */
export function useCardList(
  call: (id: number) => Promise<Respuesta<PedidoPlanificadoParaPaletizado[]>>,
  withNew = renewed,
) {
  const erp = useErpCall()
  const list = shallowReactive({
    cards: [] as Card[],
    /** Only `loaded` vouches for the cards: after a refusal or a failure the ERP may hold others. */
    state: 'none' as 'none' | 'loading' | 'loaded' | 'refused' | 'failed',
    clear,
    load,
    renew,
  })

  function show(state: typeof list.state, cards: Card[] = []) {
    list.cards = cards
    list.state = state
  }

  function clear() {
    erp.forget(LIST)
    show('none')
  }

  async function load(id?: number) {
    if (!id) return
    list.state = 'loading'
    const pedidos = await erp.readAction(() => call(id), {
      preloader: false,
      latest: LIST,
      onRefused: refusal => show(hasCodigo(refusal, NONE_PLANNED) ? 'loaded' : 'refused'),
      tellFailure(error) {
        alertConnectionFailed(error)
        show('failed')
      },
    })
    if (pedidos !== undefined) show('loaded', pedidos?.map(asCard))
  }

  /** The floor and others go on working, which shows while the user holds nothing of the list. */
  async function renew(id?: number) {
    const { cards } = list
    if (!id || list.state !== 'loaded') return
    const pedidos = await erp.readAction(() => call(id), {
      background: true,
      stillWanted: () => list.cards === cards && list.state === 'loaded' && !isUserOccupied(),
      onRefused: refusal => hasCodigo(refusal, NONE_PLANNED) && show('loaded'),
    })
    if (pedidos) show('loaded', withNew(cards, pedidos))
  }

  return list
}
