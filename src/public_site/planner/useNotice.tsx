import { useState } from 'react'
import { TOAST_MS } from '@/ui/overlays/toast'
import { useTimeout } from '@/ui/useTimeout'

/** A short message at the bottom of the planner. A new one replaces the last. */
export function useNotice() {
  // An object, so that the same text restarts the time when it is said again.
  const [said, setSaid] = useState<{ text: string } | null>(null)
  useTimeout(said && TOAST_MS, () => setSaid(null), said)

  const notice = (
    <div
      role="status"
      className="pointer-events-none fixed inset-x-4 bottom-[calc(var(--bar-bottom)+4.5rem)] z-30 flex justify-center"
    >
      {said && (
        <p className="animate-appear rounded-full bg-ink px-5 py-2.5 font-semibold text-base shadow-2xl">
          {said.text}
        </p>
      )}
    </div>
  )
  return { notice, say: (text: string) => setSaid({ text }) }
}
