/*
 * Shows the room of the raffle named in the address. `useRaffleRoom` reads it and tells whether it
 * is missing. Its `refresh` goes both to `useRoomEvents` and to the page, so that either can renew
 * the same read.
 */
import { TicketX } from 'lucide-react'
import { Link, useParams } from 'react-router'
import { buttonClass } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { Loaded } from '@/ui/lists/Loaded'
import { Spinner } from '@/ui/Spinner'
import { RAFFLE_TEXTS } from './constants'
import { RoomPage } from './room/RoomPage'
import { useRaffleRoom } from './room/useRaffleRoom'
import { useRoomEvents } from './room/useRoomEvents'
import { useWayBack } from './room/useWayBack'

/** One raffle, kept current by live events. */
export function RaffleRoom() {
  const { code = '' } = useParams()
  // Another code mounts a new `LiveRoom`, so no state kept for one raffle reaches the next.
  return <LiveRoom key={code} code={code} />
}

function LiveRoom({ code }: { code: string }) {
  const { read, isMissing, refresh } = useRaffleRoom(code)
  useRoomEvents(code, refresh)
  // Must stay below both hooks, since React needs the same hooks in each render.
  if (isMissing) return <NotFound />
  return (
    <Loaded
      read={read}
      failure="No pudimos cargar la rifa"
      skeleton={<EmptyState icon={<Spinner className="size-8" />} title="Cargando rifa..." />}
    >
      {(room) => <RoomPage room={room} refresh={refresh.now} />}
    </Loaded>
  )
}

function NotFound() {
  const back = useWayBack()
  return (
    <EmptyState
      icon={<TicketX />}
      title={<h1>{RAFFLE_TEXTS.ERRORS.NOT_FOUND}</h1>}
      action={
        <Link to={back.to} className={buttonClass()}>
          {back.label}
        </Link>
      }
    >
      La rifa que buscas no existe o ha sido eliminada
    </EmptyState>
  )
}
