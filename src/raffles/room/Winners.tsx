/*
 * Shows who won a raffle and what, and gives the host a way to the contact data. WinnersTab puts
 * the first winner on top and lists the others below, all inside OpensContact, which decides
 * whether the card can be tapped. The winners and the contact data are read from the room, so
 * nothing is fetched here.
 */
import { ChevronRight, Trophy } from 'lucide-react'
import type { ReactNode } from 'react'
import { formatShortAmount } from '@/core/format'
import { Card, CardButton } from '@/ui/Card'
import { RAFFLE_MODE_NAMES } from '../constants'
import { raffleSign } from '../purchase/prices'
import type { RoomPile } from './dialogs'
import type { Room } from './useRaffleRoom'

/**
 * A prize raffle gives the mode's name, as its prize is not an amount. Other modes give the
 * currency sign and the shortened pot.
 */
export const prizeWon = ({ raffle, pot }: Room) =>
  raffle.mode === 'prize'
    ? RAFFLE_MODE_NAMES.prize
    : `${raffleSign(raffle)} ${formatShortAmount(pot)}`

/** A card about the winner. For the host it opens the winner's contact data. */
export function OpensContact({
  room,
  dialogs,
  children,
  ...card
}: {
  room: Room
  dialogs: RoomPile
  className: string
  children: ReactNode
}) {
  // The room holds contact data only for the host of a finished raffle, so their presence is the
  // whole test. Other viewers get the same children in a plain card.
  return room.winnerContact ? (
    <CardButton {...card} title="Ver datos de contacto" onClick={() => dialogs.openOver('contact')}>
      {children}
      <span className="ml-auto flex shrink-0 items-center text-note font-semibold text-accent">
        Contacto <ChevronRight className="size-4" />
      </span>
    </CardButton>
  ) : (
    <Card {...card}>{children}</Card>
  )
}

export function WinnersTab({ room, dialogs }: { room: Room; dialogs: RoomPile }) {
  // The order of room.winners is the order of places: the first is the main winner. An empty list
  // leaves main undefined and the tab blank.
  const [main, ...others] = room.winners
  if (!main) return null
  const facts = [
    ['Número ganador', `#${main.winningNumber ?? '—'}`],
    ['Premio', prizeWon(room)],
    ['Estado', 'Completada'],
  ]
  // The others start at index 0 but at second place, hence index + 2: with three winners the lines
  // read "2° lugar" and "3° lugar". A missing number shows as a dash.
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
