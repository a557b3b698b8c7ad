const QUIET_MS = 300
const LONGEST_WAIT_MS = 2000

/**
 * Reads a room again after events, one read at a time: on a slow connection, a read that each event
 * began anew would never end. `isOnlySeen`: on a hidden page it waits until the page is shown.
 */
export function createRefresher(read: () => Promise<unknown>, { isOnlySeen = false } = {}) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let dueBy: number | undefined
  let isReading = false
  let isWantedAgain = false

  const cancel = () => {
    clearTimeout(timer)
    if (isOnlySeen) document.removeEventListener('visibilitychange', nowOrOnceSeen)
    dueBy = undefined
    isWantedAgain = false
  }
  const now = () => {
    cancel()
    if (isReading) return void (isWantedAgain = true)
    isReading = true
    void read().finally(() => {
      isReading = false
      if (isWantedAgain) now()
    })
  }
  const nowOrOnceSeen = () => {
    if (!isOnlySeen || document.visibilityState !== 'hidden') return now()
    document.addEventListener('visibilitychange', nowOrOnceSeen)
  }
  /** Reads after a burst of events, and during an unbroken stream of them every two seconds. */
  const soon = () => {
    dueBy ??= Date.now() + LONGEST_WAIT_MS
    clearTimeout(timer)
    timer = setTimeout(nowOrOnceSeen, Math.min(QUIET_MS, dueBy - Date.now()))
  }
  return { now, soon, cancel }
}
export type Refresher = ReturnType<typeof createRefresher>
