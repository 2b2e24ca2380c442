import {
  cargaDe,
  verdictOf,
  type Envelope,
  type Respuesta,
  type RespuestaValidacion,
  type Verdict,
} from '@tillora/common/respuesta'
import { getCurrentScope, onScopeDispose } from 'vue'
import { attempt, type Call, type ReadOptions } from '@/js/common/erp/attempt'
import { alertRefusal, noneOrThrow } from '@/js/common/erp/failures'
import { UnreadableReply } from '@/js/services/api'

export interface Refusable<Reply> {
  /** `Valor` false: in place of the alert with `Mensaje`. A write for which nobody waits is told by name instead. */
  onRefused?: (respuesta: Reply) => unknown
}

export type Judged<Reply> = Verdict<Reply> & Pick<Respuesta, 'Valor' | 'Mensaje'>

export function judge<Reply extends Envelope>(reply: Reply) {
  const verdict = verdictOf(reply)
  if (!verdict) throw new UnreadableReply('The reply has no Valor')
  return verdict as Judged<Reply>
}

/** `read` is for plain replies: lists, stored procedures. */
export function readsBy(
  read: <Reply>(call: Call<Reply>, options?: ReadOptions) => Promise<Reply | undefined>,
) {
  /** For an envelope: gives what its `Mensaje` holds, or the `tag` of a lower-case one; null when that is empty. */
  async function readAction<Carga>(
    call: Call<Respuesta<Carga> | RespuestaValidacion<Carga>>,
    options: ReadOptions &
      Refusable<Respuesta> & { /** A refusal says that there is none. */ mayBeNone?: boolean } = {},
  ) {
    const { mayBeNone, onRefused = options.background ? undefined : alertRefusal } = options
    const opened = await read(async () => {
      const reply = await call().catch(noneOrThrow<Respuesta<Carga>>)
      const respuesta: Respuesta = judge(reply)
      if (!respuesta.Valor) return { refusal: respuesta }
      return { carga: 'Valor' in reply ? cargaDe(reply) : (reply.tag ?? null) }
    }, options)
    if (opened?.refusal && mayBeNone) return null
    if (opened?.refusal) onRefused?.(opened.refusal)
    return opened?.carga
  }

  /** For an envelope that is a verdict, or has its payload elsewhere: gives it whole, refused or not. */
  const readReply = <Reply extends Envelope>(call: Call<Reply>, options?: ReadOptions) =>
    read(async () => judge(await call().catch(noneOrThrow<Reply>)), options)

  return { read, readAction, readReply }
}

/**
 * The reads of one screen: under the preloader, late replies dropped and no failure left untold. Each gives undefined
 * when there is nothing to go on with. `useErpCall` has them too, and writes.
 */
export function useErpReads() {
  const newest = new Map<string, symbol>()
  let failedAt = 0
  let isLeft = false
  if (getCurrentScope()) onScopeDispose(() => (isLeft = true))

  /** Gives whether a reply is still the newest of its subject. */
  function takeTurn({ latest, stillWanted = () => true }: ReadOptions) {
    const turn = Symbol()
    if (latest) newest.set(latest, turn)
    return () => (!latest || newest.get(latest) === turn) && stillWanted()
  }

  async function read<Reply>(call: Call<Reply>, options: ReadOptions = {}) {
    const isNewest = takeTurn(options)
    const isWanted = () => !isLeft && isNewest()
    const outcome = await attempt(call, options, isWanted)
    if (!outcome && isWanted()) failedAt = Date.now()
    return outcome?.reply
  }

  return {
    ...readsBy(read),
    takeTurn,
    failedAt: () => failedAt,
    /** Drops the reply that is under way for this `latest`. */
    forget: (latest: string) => void newest.delete(latest),
  }
}
