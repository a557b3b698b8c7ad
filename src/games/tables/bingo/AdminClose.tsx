/*
 * Puts a small button over a room's card that asks for confirmation and then closes the room
 * through `useCloseRoom`. While that write runs, the button is disabled and shows an hourglass.
 */
import { X } from 'lucide-react'
import { IconButton } from '@/ui/IconButton'
import type { BingoRoom } from '../bingoRecords'
import { useCloseRoom } from './writes'

/** An administrator's button to close a room, over the corner of its card. */
export function AdminClose({ room, state }: { room: BingoRoom; state: string }) {
  const close = useCloseRoom()
  // `window.confirm` shows plain text, so the layout comes from line breaks alone: the extra `\n`
  // after the code and after the player count each leave an empty line. A missing count reads as
  // 0.
  const question = [
    `⚠️ CERRAR SALA #${room.code}\n`,
    `Host: ${room.host_name}`,
    `Estado: ${state}`,
    `Jugadores: ${room.player_count ?? 0}\n`,
    '¿Continuar?',
  ].join('\n')
  return (
    <span className="absolute top-2 right-2">
      <IconButton
        label="Cerrar sala (Admin)"
        icon={close.isRunning ? '⏳' : <X />}
        disabled={close.isRunning}
        className="border-bad/40! text-bad!"
        onClick={() => window.confirm(question) && void close.run(room.code)}
      />
    </span>
  )
}
