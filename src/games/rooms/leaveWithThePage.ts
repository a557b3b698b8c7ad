import { readStored } from '@/core/storage'

/**
 * Leaves a game's queue when the page is closed. `queue` is its whole address. Returns a function
 * that ends this. It uses plain `fetch`, as only a keep-alive request outlives the page.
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
