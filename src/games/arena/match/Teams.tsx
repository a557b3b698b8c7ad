/*
 * Draws one team's column in a room, with a fixed number of places whether or not they are taken.
 * TeamPanel narrows the players to its team and looks up a seat for each place, and ArenaSlotCard
 * draws that seat, or an empty place if there is none.
 */
import { Check } from 'lucide-react'
import { sameId } from '@/core/wire'
import { cx } from '@/ui/cx'
import type { ArenaSeat, Team } from '../matchRecords'
import { shownName } from './names'
import { TEAM_COLOURS } from './palette'

/**
 * Typed by Team, so another team doesn't compile until it has a name here.
 */
const NAMES: Record<Team, string> = { 1: 'Equipo Azul', 2: 'Equipo Rojo' }

function ArenaSlotCard({ seat, isOwn }: { seat?: ArenaSeat; isOwn: boolean }) {
  if (!seat) {
    return (
      <li className="grid min-h-14 place-items-center rounded-field border border-dashed sideways:min-h-11 border-line text-note text-faint">
        Vacio
      </li>
    )
  }
  // A bot is named after its slot, so the one in slot 0 is "Bot 0". For a person, an empty
  // display_name falls through to the username just as a missing one does.
  const { is_bot, slot, display_name, username, character_id, is_ready } = seat
  return (
    <li
      className={cx(
        'flex min-h-14 items-center gap-2 rounded-field border p-2 sideways:min-h-11 sideways:py-0',
        isOwn ? 'border-accent bg-accent/10' : 'border-line bg-panel',
      )}
    >
      <span className="grid size-8 shrink-0 place-items-center rounded-full bg-raised text-note font-bold">
        {is_bot ? 'IA' : (display_name ?? '').charAt(0).toUpperCase()}
      </span>
      <span className="min-w-0 grow">
        <span className="block truncate font-semibold">
          {is_bot ? `Bot ${slot}` : display_name || username}
        </span>
        <span className="block truncate text-note text-soft">{shownName(character_id)}</span>
      </span>
      {is_ready && <Check role="img" aria-label="Listo" className="size-5 shrink-0 text-good" />}
    </li>
  )
}

export function TeamPanel({
  team,
  size,
  players,
  userId,
}: {
  team: Team
  size: number
  players: ArenaSeat[]
  userId: string | undefined
}) {
  // Slots are numbered within a team, so the other team's seats must go first, or a rival in the
  // same slot could be found instead.
  const seats = players.filter((seat) => seat.team === team)
  return (
    <section className="grid min-w-0 content-start gap-2">
      <h2 className="border-b-2 pb-1 text-section" style={{ borderColor: TEAM_COLOURS[team] }}>
        {NAMES[team]}
      </h2>
      <ul className="grid gap-2 sideways:gap-1">
        {Array.from({ length: size }, (_, slot) => {
          // Places count from 0: a size of 3 looks for slots 0, 1 and 2. A seat with a slot beyond
          // those isn't drawn, and of two seats in one slot the first is shown.
          const seat = seats.find((one) => one.slot === slot)
          return <ArenaSlotCard key={slot} seat={seat} isOwn={sameId(seat?.user_id, userId)} />
        })}
      </ul>
    </section>
  )
}
