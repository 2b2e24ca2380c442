export interface Connectivity {
  isOnline(): boolean
  /** Gives the function that ends it. */
  watch(listener: (isOnline: boolean) => void): () => void
}

/** Android's web view reports the network as a browser does, given the permission ACCESS_NETWORK_STATE. */
export const connectivity: Connectivity = {
  isOnline: () => navigator.onLine,
  watch(listener) {
    const events = ['online', 'offline']
    const tell = ({ type }: Event) => listener(type === 'online')
    for (const event of events) window.addEventListener(event, tell)
    return () => events.forEach(event => window.removeEventListener(event, tell))
  },
}
