import type { Respuesta } from '@tillora/common/respuesta'
import type { LineaProduccion, PuntoPaletizado } from '@tillora/common/traceability/linea'
import { nextTick, ref, shallowRef } from 'vue'
import { toastConnectionFailed, toastRefusal, useErpCall } from '@/composables/useErpCall'

type Request<Row> = () => Promise<Respuesta<Row[]>>

export interface PartidasSource<Row> {
  /** Null while there is no line or point to ask for. */
  request: () => Request<Row> | null
  sort?: (rows: Row[]) => Row[]
  onLoaded?: (rows: Row[]) => void
  /** Rows that are shown go when the ERP does not answer. Default: they stay. */
  clearsOnFailure?: boolean
  /** Told of the start and the end of every request. */
  emit?: (event: 'inicioCargaDatos' | 'finCargaDatos') => void
}

type Query<Row> = (id: number, finishedCount: number) => Promise<Respuesta<Row[]>>

/** The point's batches while one is selected, else the line's. */
export const ofPuntoOrLinea =
  <Row>(ofPunto: Query<Row>, ofLinea: Query<Row>) =>
  (punto: PuntoPaletizado | null | undefined, linea: LineaProduccion | null | undefined, cantidad: number) =>
    linea ? () => (punto ? ofPunto(punto.Id, cantidad) : ofLinea(linea.Id, cantidad)) : null

/** A list of dumped batches, of a panel or of its popup. A failed load leaves it as it was. */
export function usePartidasList<Row>({
  request,
  sort,
  onLoaded,
  clearsOnFailure,
  emit,
}: PartidasSource<Row>) {
  const { readAction } = useErpCall()
  /** Null until the ERP has answered. */
  const rows = shallowRef<Row[] | null>(null)
  const isLoading = ref(false)
  /** There is nothing to show: the host says so. */
  const hasFailed = ref(false)
  let lastLoad: Promise<void>
  let lastTurn = 0

  function show(loaded: Row[]) {
    hasFailed.value = false
    rows.value = sort ? sort(loaded) : loaded
    onLoaded?.(rows.value)
  }

  async function fetchRows(background: boolean) {
    const turn = ++lastTurn
    const isNewest = () => turn === lastTurn
    await nextTick() // A host may ask in the very step in which it changes the point.
    const send = request()
    if (!send || !isNewest()) return
    emit?.('inicioCargaDatos')
    const received = await readAction(send, {
      preloader: false,
      background,
      stillWanted: isNewest,
      tellFailure() {
        if (clearsOnFailure) rows.value = null
        hasFailed.value = !rows.value
        if (rows.value) toastConnectionFailed()
      },
      onRefused(refusal) {
        if (!rows.value) show([]) // The ERP may also refuse because there is none.
        if (!background) toastRefusal(refusal)
      },
    })
    if (received !== undefined) show(received ?? [])
    emit?.('finCargaDatos')
  }

  /** A load that another overtakes ends with that one. */
  async function load({ mostrarPrecarga = true, background = false } = {}) {
    isLoading.value = mostrarPrecarga && !background
    lastLoad = fetchRows(background)
    let loading
    do {
      loading = lastLoad
      await loading
    } while (loading !== lastLoad)
    isLoading.value = false
  }

  function clear() {
    lastTurn++ // A reply that is under way is for the list before.
    rows.value = null
    hasFailed.value = false
  }

  return { rows, isLoading, hasFailed, load, clear }
}
