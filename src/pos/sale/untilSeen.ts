import { useEffect } from 'react'
import { callFromHidden } from '@/core/device/callFromHidden'
import { like } from '@/core/kept'
import { tabUserId } from '@/core/session/storedSession'
import { timedDraft } from '@/core/session/timedDraft'
import type { WireId } from '@/core/wire'
import { toast, UNTIL_SEEN } from '@/ui/overlays/toast'

/** Messages last two hours: by then the food is eaten, or its customer gone. */
const LASTS_MS = 2 * 3_600_000

const unseenAt = (storeId: WireId) =>
  timedDraft(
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
 * Shows a message until somebody has answered it, also after a reload. It is for news that may
 * cost goods: the phone lies dark beside a stove or a counter, so it also calls the staff.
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

/**
 * For screens that show such messages. The messages leave with the screen and come back with
 * it: another store has its own #21.
 */
export function useUnseen(storeId: WireId): void {
  useEffect(() => {
    const unseen = () => Object.entries(unseenAt(storeId).read()?.texts ?? {})
    const showAll = () => unseen().forEach(([id, text]) => show(storeId, id, text))
    showAll()
    // A message that another tab has noted is shown here, too.
    const stop = unseenAt(storeId).follow(showAll)
    return () => {
      stop()
      unseen().forEach(([id]) => toast.dismiss(id))
    }
  }, [storeId])
}
