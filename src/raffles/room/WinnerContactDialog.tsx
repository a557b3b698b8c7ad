/*
 * Shows the host how to reach the winner of a finished raffle. The data come ready in the room,
 * and the remaining props go straight to Dialog as its controls.
 */
import type { DialogControl } from '@/core/screens/dialogPile'
import { Notice } from '@/ui/Badge'
import { Figures } from '@/ui/Figures'
import { Dialog } from '@/ui/overlays/Dialog'
import type { Room } from './useRaffleRoom'

export function WinnerContactDialog({ room, ...control }: DialogControl & { room: Room }) {
  // roomOf leaves this null unless the viewer is the host and the raffle is finished, so nobody
  // else gets past this line.
  if (!room.winnerContact) return null
  const { displayName, username, tgId, phone, email } = room.winnerContact
  const winningNumber = room.winners[0]?.winningNumber
  const rows = [
    { label: 'Usuario', value: username && `@${username}` },
    { label: 'tg_id', value: tgId },
    { label: 'Teléfono', value: phone },
    { label: 'Email', value: email },
  ].filter(({ value }) => value)
  return (
    <Dialog
      {...control}
      title="Datos de contacto del ganador"
      note="Solo tú, como anfitrión, puedes ver esta información."
    >
      <div className="grid grid-cols-1 gap-3">
        <div>
          <p className="text-note text-soft">Ganador</p>
          <p className="text-section">{displayName || username || 'Ganador'}</p>
          {Boolean(winningNumber) && <p className="text-soft">Número ganador: #{winningNumber}</p>}
        </div>
        {rows.length > 0 && <Figures figures={rows} />}
        {!tgId && !phone && !email && (
          <p className="text-soft">
            No hay datos de contacto adicionales almacenados para este ganador.
          </p>
        )}
        <Notice tone="warning">
          Usa estos datos solo para coordinar la entrega del premio. No compartas esta información
          con otros usuarios sin permiso del ganador.
        </Notice>
      </div>
    </Dialog>
  )
}
