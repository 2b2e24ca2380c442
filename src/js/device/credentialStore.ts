/*
 * Keeps named secrets in the device's store or, in a browser, encrypted in IndexedDB. There, set
 * makes a key and an iv, encrypts, and puts all three parts in one record, which get reads back
 * and decrypts. Each database call goes through inDatabase, which opens a connection of its own.
 */
import { onDevice } from './onDevice'

/** Keeps secrets out of plain web storage. */
export interface CredentialStore {
  get(name: string): Promise<string | null>
  set(name: string, secret: string): Promise<void>
  remove(name: string): Promise<void>
}

/** No script can read the key itself, only use it on this origin. */
interface Sealed {
  key: CryptoKey
  iv: Uint8Array<ArrayBuffer>
  data: ArrayBuffer
}

const STORE = 'credentials'

const inDatabase = <Result>(mode: IDBTransactionMode, work: (store: IDBObjectStore) => IDBRequest<Result>) =>
  new Promise<Result>((resolve, reject) => {
    const opening = indexedDB.open(STORE)
    // Runs before onsuccess when the database is new. Without the store, the transaction below
    // would throw.
    opening.onupgradeneeded = () => opening.result.createObjectStore(STORE)
    opening.onerror = () => reject(opening.error)
    opening.onsuccess = () => {
      const transaction = opening.result.transaction(STORE, mode)
      const request = work(transaction.objectStore(STORE))
      // Waits for the whole transaction rather than the request, so a write is committed once the
      // promise resolves.
      transaction.oncomplete = () => resolve(request.result)
      transaction.onabort = () => reject(transaction.error)
      // Closing waits for the transaction already begun, so it does not cut the work short.
      opening.result.close()
    }
  })

/** Browsers encrypt only for https and localhost. Elsewhere `set` fails, and a reload signs out. */
const inBrowser: CredentialStore = {
  async get(name) {
    const sealed = await inDatabase<Sealed | undefined>('readonly', store => store.get(name))
    if (!sealed) return null
    const { key, iv, data } = sealed
    return new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, data))
  },
  async set(name, secret) {
    // A new key for each secret means that no iv is used twice with one key. The false forbids its
    // export, yet IndexedDB can store the key object.
    const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
      'encrypt',
      'decrypt',
    ])
    const iv = crypto.getRandomValues(new Uint8Array(12))
    // Encrypts before the database is opened, because a transaction commits by itself when idle
    // and would not last through this await.
    const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(secret))
    await inDatabase('readwrite', store => store.put({ key, iv, data } satisfies Sealed, name))
  },
  remove: name => inDatabase('readwrite', store => store.delete(name)),
}

export const credentialStore = onDevice('credentialStore') ?? inBrowser
