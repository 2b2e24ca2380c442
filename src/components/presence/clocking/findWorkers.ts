import { callWorkerList, callWorkerSearchText } from '@/js/services/presence/workers'

/** A whole number is one worker's, also when it is part of others', who would open a list at each card. */
export async function findWorkers(text: string) {
  if (!text) return callWorkerList()
  const workers = await callWorkerSearchText(text)
  const ofNumber = workers.filter(({ Codigo }) => Codigo === text)
  return ofNumber.length ? ofNumber : workers
}
