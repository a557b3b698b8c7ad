/*
 * Draws the top row of a lobby: on the left the way back, the title, an optional note and
 * `WhoseBalance`, on the right the lobby's own buttons. The row wraps when both sides don't fit.
 */
import { ArrowLeft } from 'lucide-react'
import type { ReactNode } from 'react'
import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'
import { WhoseBalance } from '@/core/money/WhoseBalance'
import { IconButton } from '@/ui/IconButton'

/** A lobby's title with a link back to the games. Its children are buttons. */
export function LobbyHeader({
  title,
  note,
  children,
}: {
  title: ReactNode
  note?: ReactNode
  children?: ReactNode
}) {
  // The arrow goes to the games page and not one step back in the history, so it also works in a
  // lobby opened from a link.
  const navigate = useNavigate()
  return (
    <header className="flex flex-wrap items-center justify-between gap-3">
      <div className="flex min-w-0 items-center gap-3">
        <IconButton
          label="Volver"
          icon={<ArrowLeft />}
          onClick={() => void navigate(paths.games)}
        />
        <div className="min-w-0">
          <h1 className="flex items-center gap-2 text-title">{title}</h1>
          {note && <p className="text-note text-soft">{note}</p>}
          <WhoseBalance />
        </div>
      </div>
      {children && <div className="flex flex-wrap items-center gap-2">{children}</div>}
    </header>
  )
}
