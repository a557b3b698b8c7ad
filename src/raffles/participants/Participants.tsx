/*
 * Lists a raffle's buyers as rows, in two forms: one with a total, a handle and the first few
 * numbers, the other with all numbers written out. Both draw just what they are given, and a
 * notice takes the place of an empty list.
 */
import { List, ListRow } from '@/ui/lists/List'
import { NoRows } from '@/ui/lists/Loaded'
import type { RaffleParticipant } from '../records'

const NUMBERS_SHOWN = 5

export function Participants({ of, total }: { of: RaffleParticipant[]; total: number }) {
  if (of.length === 0) return <NoRows>Aún no hay participantes</NoRows>
  return (
    <>
      <p className="text-soft">Total: {total} participante(s)</p>
      <List label="Participantes">
        {of.map(({ displayName, display_name, username, telegramUsername, ...one }, place) => {
          const numbers = one.numbers ?? []
          // The Telegram name wins over the username. Without either, the note stays empty instead
          // of showing a bare "@".
          const handle = telegramUsername || username
          // Tells that numbers were cut: a buyer of 7 gets "7 número(s)", the first five and then
          // the dots.
          const more = numbers.length > NUMBERS_SHOWN ? '...' : ''
          return (
            <ListRow
              key={place}
              title={displayName || display_name || username || 'Participante'}
              note={handle && `@${handle}`}
              end={`${numbers.length} número(s)`}
              endNote={numbers.slice(0, NUMBERS_SHOWN).join(', ') + more}
            />
          )
        })}
      </List>
    </>
  )
}

export function ApprovedParticipants({ of }: { of: RaffleParticipant[] }) {
  if (of.length === 0) return <NoRows>Aún no hay participantes aprobados</NoRows>
  return (
    <List label="Participantes aprobados">
      {of.map(({ displayName, display_name, numbers }, place) => (
        <ListRow
          key={place}
          title={displayName || display_name || 'Participante'}
          note={numbers?.join(', ')}
          end={`${numbers?.length ?? 0} número(s)`}
        />
      ))}
    </List>
  )
}
