import { useSyncExternalStore } from 'react'
import { tabArea } from '@/core/session/privateDraft'
import { readStored, writeStored } from '@/core/storage'
import { createListeners } from '@/ui/listeners'

const texts = new Map<string, string>()
const { watch, tell } = createListeners()

/**
 * A message that is being written. It is kept until its conversation is opened again, in this tab,
 * or on the device inside an application. Sending empties it, even if the chat was closed meanwhile.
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
