/** Calls everybody who has called `watch` with each `tell`: for a `useSyncExternalStore`. */
export function createListeners() {
  const listeners = new Set<() => void>()
  return {
    watch: (listener: () => void): (() => void) => {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    tell: (): void => {
      for (const listener of listeners) listener()
    },
  }
}
