/*
 * Draws one row for each player of the `room` it is given, with the cards bought and whether the
 * player is ready, and gives the host a button to remove others. A removal goes out through `send`
 * and changes nothing here: the row disappears only when a `room` without that player is passed
 * in.
 */
import { X } from 'lucide-react'
import { isNativeShell } from '@/core/environment'
import { useSocket } from '@/core/net/socket'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { Badge } from '@/ui/Badge'
import { Section } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { toast } from '@/ui/overlays/toast'
import type { BingoRoom, BingoRoomPlayer } from '../bingoRecords'
import { useIntents } from './useBingoRoom'

/** The players who wait in a room. The host can remove the others. */
export function Players({ room }: { room: BingoRoom }) {
  const { max_players, host_id } = room
  // A room may come without its players. The list is then empty, and the title reads "Jugadores
  // (0/-)" if `max_players` is missing as well.
  const players = room.players ?? []
  const userId = useAuth().user?.id
  const { connected } = useSocket()
  const send = useIntents(room.code)
  const kick = ({ user_id, username }: BingoRoomPlayer) => {
    // In the native shell this test is false at once, so the removal goes out unasked. Elsewhere,
    // cancelling the dialog returns before anything is sent.
    if (!isNativeShell && !window.confirm(`¿Expulsar a ${username || 'este usuario'} de la sala?`))
      return
    // `useIntents` adds `roomCode` and the host's own `userId`, so the player to remove travels
    // under a name of its own, `targetUserId`.
    send('kick_player', { targetUserId: user_id }, (answer) => {
      // Only an explicit `success: false` counts as a refusal. An answer without that field shows
      // nothing.
      if (answer?.success === false) toast.error(answer.error || 'No se pudo expulsar al jugador')
    })
  }
  return (
    <Section title={`Jugadores (${players.length}/${max_players ?? '-'})`}>
      <ul className="grid grid-cols-1 gap-2">
        {players.map((player) => (
          <li
            key={player.user_id}
            className={cx(
              'flex min-h-14 items-center gap-2 rounded-field px-3',
              player.is_ready ? 'bg-good/10' : 'bg-raised',
            )}
          >
            <span className="grid min-w-0 grow">
              <span className="truncate font-semibold">
                {player.username}
                {sameId(player.user_id, userId) && ' (Tú)'}
                {sameId(player.user_id, host_id) && ' 👑'}
              </span>
              <span className="text-note text-soft">
                {toNumber(player.cards_purchased)} cartones
              </span>
            </span>
            <Badge tone={player.is_ready ? 'good' : 'warning'}>
              {player.is_ready ? 'Listo' : 'Esperando'}
            </Badge>
            {sameId(userId, host_id) && !sameId(player.user_id, userId) && (
              <IconButton
                isPlain
                label="Expulsar"
                icon={<X />}
                disabled={!connected}
                onClick={() => kick(player)}
              />
            )}
          </li>
        ))}
      </ul>
    </Section>
  )
}
