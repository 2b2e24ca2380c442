import type { ErpCall, ErpSteps } from '@/composables/useErpCall'

/** An operation whose end counts here also when the screen waits for it no longer. Undefined when it could not begin. */
export async function toItsEnd<Result>(
  { operation }: Pick<ErpCall, 'operation'>,
  work: (steps: ErpSteps) => Promise<Result>,
  options: { what: string | null; subject?: Parameters<ErpCall['operation']>[1]['subject'] },
) {
  let running: Promise<Result> | undefined
  await operation(steps => (running = work(steps)), options)
  return running
}
