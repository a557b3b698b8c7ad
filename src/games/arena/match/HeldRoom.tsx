import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { LateConfirmDialog } from '@/core/screens/lateDialogs'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { formatStake } from '@/games/rooms/wager'
import { Notice } from '@/ui/Badge'
import { Button, buttonClass } from '@/ui/Button'
import { InView } from './InView'
import { arenaQueries } from './queries'
import type { Matchmaking } from './useMatchmaking'

/** Says that a match has ended without the player, or that the player has lost the place in it. */
function MissedMatch({ code }: { code: string }) {
  const userId = useAuth().user?.id
  const read = useQuery({ ...arenaQueries.room(code), staleTime: 0 })
  const isRead = read.isFetchedAfterMount && read.isSuccess
  const isSeated = isRead && read.data.players?.some(({ user_id }) => sameId(user_id, userId))
  const [wasSeated, setWasSeated] = useState(false)
  if (isSeated && !wasSeated) setWasSeated(true)
  // Then the match was called off, or the others play again.
  if (!isRead || (wasSeated && !isSeated)) return null
  return (
    <InView>
      <Notice
        tone="special"
        title={isSeated ? 'La partida terminó' : 'Perdiste tu lugar en la partida'}
      >
        {!isSeated && <p>Estuviste más de un minuto fuera.</p>}
        <div className="mt-3 flex">
          <Link to={paths.arenaPlay(code)} className={buttonClass()}>
            {isSeated ? 'Ver el resultado' : 'Ver la partida'}
          </Link>
        </div>
      </Notice>
    </InView>
  )
}

/** A room in which the player has a place: the way back into it, or out of it for good. */
export function HeldRoom({
  room: { code, message },
  onLeave,
}: {
  room: NonNullable<Matchmaking['heldRoom']>
  onLeave: () => void
}) {
  const room = useQuery({ ...arenaQueries.room(code), refetchInterval: false }).data?.room
  const ownRooms = useQuery(arenaQueries.ownRooms).data
  const listed = ownRooms?.find((one) => one.code === code)
  const [lastListed, setLastListed] = useState(listed)
  if (listed && listed !== lastListed) setLastListed(listed)
  const [isAsking, setIsAsking] = useState(false)
  const isFree = room?.mode === 'free'
  const stake = room && room.mode !== 'free' && formatStake(room.bet_amount, room.mode)
  // Only a room that was in the list before is over. Some back ends name a room that their list
  // never has.
  if (lastListed && ownRooms && !listed) {
    return lastListed.status === 'playing' && <MissedMatch code={code} />
  }
  return (
    <InView>
      <Notice tone="special" title={message}>
        {stake && <p>Apuesta: {stake}</p>}
        {listed?.status === 'playing' && (
          <p>La partida sigue sin ti: vuelve pronto o la pierdes.</p>
        )}
        <div className="mt-3 flex flex-wrap gap-2">
          <Link to={paths.arenaRoom(code)} className={buttonClass()}>
            Ir a la sala
          </Link>
          <Button look="quiet" onClick={isFree ? onLeave : () => setIsAsking(true)}>
            Abandonar y buscar nueva
          </Button>
        </div>
        <LateConfirmDialog
          isOpen={isAsking}
          title={`¿Abandonar la sala ${code}?`}
          confirmLabel="Abandonar"
          cancelLabel="Seguir en la sala"
          isDangerous
          onConfirm={onLeave}
          onClose={() => setIsAsking(false)}
        >
          Si la partida ya empezó, pierdes tu apuesta{stake && ` de ${stake}`}.
        </LateConfirmDialog>
      </Notice>
    </InView>
  )
}
