/*
 * Shows the stages of finding a match: the choice of a team size, the wait in the queue, and the
 * offer that players accept or decline. Each component draws what it is given and reports clicks
 * through callbacks; the search and the offer themselves are held by the caller. The clocks are
 * worked out from a start or end time instead of being counted up, so a late render or a new mount
 * still shows the right time.
 */
import { useNow, useTimeLeft } from '@/core/dates/countdown'
import { Button } from '@/ui/Button'
import { ProgressBar } from '@/ui/ProgressBar'
import { Spinner } from '@/ui/Spinner'
import type { TeamSizeName } from '../matchRecords'
import { BATTLE_LIGHT } from './palette'
import { TeamsPicture } from './TeamsPicture'
import type { Matchmaking, ShownOffer } from './useMatchmaking'

/**
 * The mode is what the caller receives, and the size only picks the picture. TeamsPicture has
 * places and a view for 1, 3 and 5 alone, so a queue of another size needs entries there first, or
 * its drawing throws.
 */
const QUEUES: { mode: TeamSizeName; name: string; size: number }[] = [
  { mode: '1v1', name: 'Duelo', size: 1 },
  { mode: '3v3', name: 'Escuadron', size: 3 },
  { mode: '5v5', name: 'Guerra', size: 5 },
]

export const QueueButtons = ({ onStart }: { onStart: (mode: TeamSizeName) => void }) => (
  <div className="grid grid-cols-3 gap-3">
    {QUEUES.map(({ mode, name, size }) => (
      <button
        key={mode}
        type="button"
        onClick={() => onStart(mode)}
        style={{ background: BATTLE_LIGHT }}
        className="grid min-w-0 justify-items-center rounded-card border border-line p-3 pb-4 text-white transition-[filter,scale] duration-150 hover:brightness-125 active:scale-[0.98]"
      >
        <TeamsPicture size={size} className="mb-1 w-full max-w-40" />
        <span className="text-title">{mode}</span>
        <span className="text-note font-semibold">{name}</span>
      </button>
    ))}
  </div>
)

/**
 * A component of its own, so that each tick of the clock renders this text again and not the whole
 * panel around it.
 */
function TimeInQueue({ since }: { since: number }) {
  // The floor of 0 covers a start that lies ahead of this clock. Without it, half a second ahead
  // would give -1 seconds and show as "-1:-1".
  const seconds = Math.max(0, Math.floor((useNow(250) - since) / 1000))
  // 125 seconds give "2:05". Minutes don't roll over into hours, so 3725 seconds give "62:05".
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`
}

export function Searching({
  search: { mode, since, isAgain },
  onCancel,
}: {
  /**
   * Never null here: the caller must render this only while a search is on.
   */
  search: NonNullable<Matchmaking['search']>
  onCancel: () => void
}) {
  return (
    <div
      style={{ background: BATTLE_LIGHT }}
      className="grid justify-items-center gap-2 rounded-card border border-line p-5 text-center text-white"
    >
      <Spinner className="size-16 text-accent" />
      <p role="status" className="mt-2 text-section">
        Buscando partida {mode}...
      </p>
      {isAgain && <p>Un rival no aceptó la partida. Seguimos buscando.</p>}
      <p>
        Tiempo en cola:{' '}
        <b>
          <TimeInQueue since={since} />
        </b>
      </p>
      <Button look="quiet" isWide className="mt-3 max-w-sm" onClick={onCancel}>
        Cancelar busqueda
      </Button>
    </div>
  )
}

/** A match that was found, and waits for its players to accept it. */
export function Offer({
  offer: { mode, players, timeoutSeconds, endsAt, accepted },
  onAccept,
  onDecline,
}: {
  offer: ShownOffer
  onAccept: () => void
  onDecline: () => void
}) {
  // Rounded up, so the last 200 ms still show as 1s and 0 means that the time is over. The bar
  // uses the same whole seconds and moves in steps: with a timeout of 20 and 4.2 seconds left, it
  // shows 5s and 25%. Accepting is disabled at exactly 0, which counts on the time left not going
  // on below it; declining stays possible.
  const secondsLeft = Math.ceil(useTimeLeft(endsAt) / 1000)
  return (
    <div className="grid justify-items-center gap-1 rounded-card border-2 border-accent bg-panel p-5 text-center sideways:p-2">
      <span aria-hidden className="text-figure sideways:hidden">
        ⚔️
      </span>
      <h2 role="alert" className="text-title">
        Partida encontrada!
      </h2>
      <p className="text-soft">
        Modo: <b className="text-ink">{mode}</b> · {players} jugadores
      </p>
      <p className="mt-2 text-figure">{secondsLeft}s</p>
      <div className="w-full max-w-md">
        <ProgressBar label="Tiempo para aceptar" percent={(100 * secondsLeft) / timeoutSeconds} />
      </div>
      <p className="text-soft">
        <b className="text-ink">
          {accepted}/{players}
        </b>{' '}
        jugadores listos
      </p>
      <div className="mt-3 flex w-full max-w-md gap-3">
        <Button look="quiet" onClick={onDecline}>
          Rechazar
        </Button>
        <Button className="grow" disabled={secondsLeft === 0} onClick={onAccept}>
          Aceptar
        </Button>
      </div>
    </div>
  )
}
