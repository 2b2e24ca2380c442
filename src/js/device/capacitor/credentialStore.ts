import { SecureStorage } from '@aparajita/capacitor-secure-storage'
import type { CredentialStore } from '../credentialStore'

/** Encrypted with a key that never leaves Android's key store. */
export const credentialStore: CredentialStore = {
  get: name => SecureStorage.getItem(name),
  set: (name, secret) => SecureStorage.setItem(name, secret),
  remove: name => SecureStorage.removeItem(name),
}
