/*
 * Shows the lobby's poster and switches it between a button that starts the search and one that
 * cancels it. The hook's `since` decides: null means that no search is running, and a timestamp
 * means that one is. `Searching` turns that timestamp into elapsed seconds.
 */
import { Zap } from 'lucide-react'
import { useNow } from '@/core/dates/countdown'
import { Button } from '@/ui/Button'
import { Spinner } from '@/ui/Spinner'
import { MarkSign } from './MarkSign'
import { useQuickMatch } from './useQuickMatch'

/** The lobby's poster, with a search for any rival. */
export function QuickMatch({ activeCode }: { activeCode: string | undefined }) {
  const { since, start, cancel } = useQuickMatch(activeCode)
  return (
    <div className="grid min-h-44 content-center justify-items-center gap-2 rounded-card border border-line bg-linear-to-br from-special/25 to-panel to-70% p-4">
      <div className="flex">
        <MarkSign mark="X" className="size-14 -rotate-12" />
        <MarkSign mark="O" className="size-14" />
      </div>
      {since === null ? (
        <Button icon={<Zap />} onClick={start}>
          Buscar Partida Rápida
        </Button>
      ) : (
        <Button key="cancel" look="quiet" onClick={cancel}>
          Cancelar
        </Button>
      )}
      <p role="status" className="flex items-center gap-2 text-soft">
        {since === null ? '1v1 por 1 🔥 • vs Bexo por 1 💰' : <Searching since={since} />}
      </p>
    </div>
  )
}

function Searching({ since }: { since: number }) {
  // Derived from the current time instead of counted up, so a late render loses nothing: 3400 ms
  // after `since` gives 3. The maximum covers a `useNow` value slightly older than `since`, which
  // would floor to -1.
  const seconds = Math.max(0, Math.floor((useNow(250) - since) / 1000))
  return (
    <>
      <Spinner className="size-4 text-accent" />
      <b className="text-ink">Buscando partida...</b>
      <span aria-live="off">{seconds}s / 10s</span>
    </>
  )
}
