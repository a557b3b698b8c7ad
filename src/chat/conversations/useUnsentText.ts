import { useSyncExternalStore } from 'react'
import { tabArea } from '@/core/session/privateDraft'
import { readStored, writeStored } from '@/core/storage'

const texts = new Map<string, string>()
const listeners = new Set<() => void>()
const subscribe = (listener: () => void) => {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/**
 * A message that is being written. It waits in this browser tab, or inside an application on the
 * device, until its conversation is opened again, and is emptied there too when it was sent before
 * the chat was closed.
 */
export function useUnsentText(key: string) {
  const text = useSyncExternalStore(
    subscribe,
    () => texts.get(key) ?? readStored(key, tabArea()) ?? '',
  )
  const write = (next: string) => {
    texts.set(key, next)
    writeStored(key, next || null, tabArea())
    for (const listener of listeners) listener()
  }
  return [text, write] as const
}
