import { useSyncExternalStore } from 'react'
import { tabArea } from '@/core/session/privateDraft'
import { readStored, writeStored } from '@/core/storage'
import { createListeners } from '@/ui/listeners'

const texts = new Map<string, string>()
const { watch, tell } = createListeners()

/**
 * A message that is being written. It waits in this browser tab, or inside an application on the
 * device, until its conversation is opened again, and is emptied there too when it was sent before
 * the chat was closed.
 */
export function useUnsentText(key: string) {
  const text = useSyncExternalStore(watch, () => texts.get(key) ?? readStored(key, tabArea()) ?? '')
  const write = (next: string) => {
    texts.set(key, next)
    writeStored(key, next || null, tabArea())
    tell()
  }
  return [text, write] as const
}
