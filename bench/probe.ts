/** Runs inside the page, before its own scripts. All times are the page's own, from its navigation on. */
export function createProbe() {
  const longTasks: PerformanceEntry[] = []
  new PerformanceObserver(list => longTasks.push(...list.getEntries())).observe({ type: 'longtask' })

  const painted = () =>
    new Promise<number>(resolve => requestAnimationFrame(() => setTimeout(() => resolve(performance.now()))))

  const present = (selectors: string[]) =>
    new Promise<void>(resolve => {
      const observer = new MutationObserver(look)
      function look() {
        if (!selectors.every(selector => document.querySelector(selector))) return
        observer.disconnect()
        resolve()
      }
      observer.observe(document, { childList: true, subtree: true, attributeFilter: ['aria-busy'] })
      look()
    })

  /** When the user did it, however long the page then let it wait. */
  const next = (type: string, key?: string) =>
    new Promise<number>(resolve =>
      addEventListener(
        type,
        function hear(event) {
          if (key && (event as KeyboardEvent).key !== key) return
          removeEventListener(type, hear, true)
          resolve(event.timeStamp)
        },
        true,
      ),
    )

  /** When the next request of this operation went onto the network. */
  const sent = (operation: string) =>
    new Promise<number>(resolve =>
      new PerformanceObserver((list, observer) => {
        const request = list.getEntries().find(({ name }) => name.includes(operation))
        if (!request) return
        observer.disconnect()
        resolve((request as PerformanceResourceTiming).requestStart)
      }).observe({ type: 'resource' }),
    )

  const blockingTime = () => longTasks.reduce((sum, { duration }) => sum + duration - 50, 0)

  return { painted, present, next, sent, blockingTime }
}

declare global {
  interface Window {
    probe: ReturnType<typeof createProbe>
  }
}
