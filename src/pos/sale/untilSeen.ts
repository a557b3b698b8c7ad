import { useEffect } from 'react'
import { callFromHidden } from '@/core/device/callFromHidden'
import { like } from '@/core/kept'
import { lastingDraft } from '@/core/session/lastingDraft'
import { tabUserId } from '@/core/session/storedSession'
import type { WireId } from '@/core/wire'
import { toast, UNTIL_SEEN } from '@/ui/overlays/toast'

/** By then it has been eaten, or its customer has gone. */
const LASTS_MS = 2 * 3_600_000

const unseenAt = (storeId: WireId) =>
  lastingDraft(
    `shop:until-seen:${storeId}`,
    like<{ texts: Record<string, string> }>({ texts: {} }),
    LASTS_MS,
    'local',
  )

function note(storeId: WireId, id: string, text: string | null): void {
  const { [id]: _, ...others } = unseenAt(storeId).read()?.texts ?? {}
  const texts = text === null ? others : { ...others, [id]: text }
  unseenAt(storeId).write(Object.keys(texts).length > 0 ? { texts } : null)
}

const show = (storeId: WireId, id: string, text: string) =>
  toast.error(text, { id, ...UNTIL_SEEN, onClose: () => note(storeId, id, null) })

/**
 * What may cost goods stays until somebody has answered it, also when the phone forgets the page: it lies
 * beside a stove or a counter, and goes dark before anybody looks up. There it calls them.
 */
export function sayUntilSeen(storeId: WireId, id: string, text: string): void {
  note(storeId, id, text)
  show(storeId, id, text)
  callFromHidden(tabUserId(), text)
}

export function unsay(storeId: WireId, id: string): void {
  note(storeId, id, null)
  toast.dismiss(id)
}

/** For the screens that say such things. They go with it, and come back: another store has a #21 of its own. */
export function useUnseen(storeId: WireId): void {
  useEffect(() => {
    const unseen = () => Object.entries(unseenAt(storeId).read()?.texts ?? {})
    const showAll = () => unseen().forEach(([id, text]) => show(storeId, id, text))
    showAll()
    // What one tab has said, no other finds new.
    const stop = unseenAt(storeId).follow(showAll)
    return () => {
      stop()
      unseen().forEach(([id]) => toast.dismiss(id))
    }
  }, [storeId])
}
