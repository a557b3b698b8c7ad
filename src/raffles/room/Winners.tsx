import { Trophy } from 'lucide-react'
import type { ReactNode } from 'react'
import type { DialogControl } from '@/core/dialogPile'
import { Notice } from '@/ui/Badge'
import { Card, CardButton } from '@/ui/Card'
import { Dialog } from '@/ui/Dialog'
import { Figures } from '@/ui/Figures'
import { RAFFLE_MODE_NAMES } from '../constants'
import { formatStake, signOf } from '../purchase/prices'
import type { RoomPile } from './dialogs'
import type { Room } from './useRaffleRoom'

export const prizeWon = ({ raffle, pot }: Room) =>
  raffle.mode === 'prize' ? RAFFLE_MODE_NAMES.prize : `${signOf(raffle)} ${formatStake(pot)}`

/** A card about the winner; for the host it leads to the winner's contact data. */
export function OpensContact({
  room,
  dialogs,
  ...card
}: {
  room: Room
  dialogs: RoomPile
  className: string
  children: ReactNode
}) {
  return room.winnerContact ? (
    <CardButton
      {...card}
      title="Ver datos de contacto"
      onClick={() => dialogs.openOver('contact')}
    />
  ) : (
    <Card {...card} />
  )
}

export function WinnersTab({ room, dialogs }: { room: Room; dialogs: RoomPile }) {
  const [main, ...others] = room.winners
  if (!main) return null
  const facts = [
    ['Número ganador', `#${main.winningNumber ?? '—'}`],
    ['Premio', prizeWon(room)],
    ['Estado', 'Completada'],
  ]
  return (
    <OpensContact room={room} dialogs={dialogs} className="grid w-full grid-cols-1 gap-4">
      <span className="grid justify-items-center pt-2 text-center">
        <Trophy className="mb-2 size-12 text-coin" />
        <span className="text-title wrap-anywhere">{main.displayName || main.username}</span>
        <span className="text-soft">
          {others.length > 0 ? 'Ganador principal de la rifa' : 'Ganador de la rifa'}
        </span>
      </span>
      <span className="grid grid-cols-3 gap-2 text-center">
        {facts.map(([label, value]) => (
          <span key={label} className="grid content-between rounded-field bg-raised px-1 py-3">
            <span className="text-note text-soft">{label}</span>
            <b>{value}</b>
          </span>
        ))}
      </span>
      {others.map(({ displayName, username, winningNumber }, index) => (
        <span key={index} className="flex justify-between gap-3">
          <span className="text-soft">{index + 2}° lugar</span>
          <b>
            {displayName || username || 'Ganador'} #{winningNumber ?? '—'}
          </b>
        </span>
      ))}
      <span className="text-center text-note text-soft">
        Felicita al ganador y mantente atento a las próximas rifas para más oportunidades de ganar.
      </span>
    </OpensContact>
  )
}

export function WinnerContactDialog({ room, ...control }: DialogControl & { room: Room }) {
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
