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

/** A match that has ended without the player, or in which they have lost their place. */
function MissedMatch({ code }: { code: string }) {
  const userId = useAuth().user?.id
  const read = useQuery({ ...arenaQueries.room(code), staleTime: 0 })
  const isRead = read.isFetchedAfterMount && read.isSuccess
  const isSeated = isRead && read.data.players?.some(({ user_id }) => sameId(user_id, userId))
  const [wasSeated, setWasSeated] = useState(false)
  if (isSeated && !wasSeated) setWasSeated(true)
  // It was called off, or the others play again.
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

/** The way back into a room, or out of it for good. */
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
  // A back end may name a room that its list doesn't have: only one that has left the list is over.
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
