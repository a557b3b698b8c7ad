/*
 * Shows the participants hook's title, note and lists in a column that stays in view beside the
 * board.
 */
import { X } from 'lucide-react'
import { IconButton } from '@/ui/IconButton'
import { type ParticipantsOf, useParticipants } from '../participants/useParticipants'

/** The requests beside the whole board, on desktops. */
export function RequestsPanel({ onClose, ...raffle }: ParticipantsOf & { onClose: () => void }) {
  // Everything except onClose goes on to the hook, which thus gets the raffle's code and mode and
  // whether the viewer is the host.
  const { title, note, lists } = useParticipants(raffle)
  // The height is capped at the viewport less the top bar, the dock and 2rem, so a long list
  // scrolls inside the column.
  return (
    <aside
      aria-label={title}
      className="sticky top-[calc(var(--bar-top)+1rem)] grid max-h-[calc(100dvh-var(--bar-top)-var(--dock)-2rem)] w-88 shrink-0 grid-cols-1 gap-3 overflow-y-auto"
    >
      <div className="flex items-center justify-between gap-3 pl-1">
        <div>
          <h2 className="text-section">{title}</h2>
          <p className="text-note text-soft">{note}</p>
        </div>
        <IconButton isPlain label="Cerrar" icon={<X />} onClick={onClose} />
      </div>
      {lists}
    </aside>
  )
}
