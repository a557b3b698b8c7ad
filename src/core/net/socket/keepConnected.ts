import type { Socket } from 'socket.io-client'

const NEXT_ROUND_MS = 30_000

/**
 * Keeps a socket trying: every 30 s, and at once when the network or the page is back. By itself it
 * stops for good after its last attempt, after a refusal, or when the back end disconnects it.
 */
export function keepConnected(socket: Socket, signal: AbortSignal): void {
  let nextRound: ReturnType<typeof setTimeout> | undefined

  const beginRound = () => {
    clearTimeout(nextRound)
    // Disconnecting skips the pause between two attempts, for which `connect` alone would wait.
    if (!socket.connected) socket.disconnect().connect()
  }
  const beginIfVisible = () => {
    if (document.visibilityState !== 'hidden') beginRound()
  }
  const planRound = () => {
    clearTimeout(nextRound)
    if (!signal.aborted) nextRound = setTimeout(beginIfVisible, NEXT_ROUND_MS)
  }
  const planIfResting = () => {
    if (!socket.active) planRound()
  }

  socket.io.on('reconnect_failed', planRound)
  socket.on('connect_error', planIfResting)
  socket.on('disconnect', planIfResting)
  window.addEventListener('online', beginRound, { signal })
  document.addEventListener('visibilitychange', beginIfVisible, { signal })
  signal.addEventListener('abort', () => {
    clearTimeout(nextRound)
    socket.io.off('reconnect_failed', planRound)
  })
}
