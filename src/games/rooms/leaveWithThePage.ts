import { readStored } from '@/core/storage'

/**
 * Leaves a game's queue, named by its whole address, when the page is closed, until the result is
 * called. Only a plain keep-alive request outlives a page.
 */
export function leaveWithThePage(queue: string): () => void {
  const leave = () => {
    const token = readStored('token')
    fetch(`${queue}/leave`, {
      method: 'POST',
      keepalive: true,
      headers: {
        'Content-Type': 'application/json',
        ...(token && { Authorization: `Bearer ${token}` }),
      },
      body: '{}',
    }).catch(() => null)
  }
  window.addEventListener('pagehide', leave)
  return () => window.removeEventListener('pagehide', leave)
}
