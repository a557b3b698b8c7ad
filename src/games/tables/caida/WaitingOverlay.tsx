/*
 * Covers the table of a room that waits for players. What it offers depends on the user: the host
 * can start the game, a seated player waits, and anyone else can take a seat. The overlay doesn't
 * check the room's status, so the caller decides when it is shown.
 */
import { apiPath, http } from '@/core/net/http'
import { hasId, sameId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import { TakeSeat } from '@/games/rooms/TakeSeat'
import { useLineSignal } from '@/games/rooms/useLineSignal'
import { useTurnCall } from '@/games/rooms/useTurnCall'
import { Button } from '@/ui/Button'
import type { CaidaRoom } from '../caidaRecords'
import { useCaidaJoin } from './entrances'
import { caidaQueries } from './queries'

export function WaitingOverlay({ room, userId }: { room: CaidaRoom; userId: string }) {
  // The host is tested first, as a host who is also among the players must get the start button.
  return (
    <div className="absolute inset-0 grid content-center justify-items-center gap-4 rounded-card bg-veil/70 p-5 text-center">
      <h2 className="text-title">Esperando jugadores...</h2>
      {sameId(room.host_id, userId) ? (
        <Start room={room} />
      ) : hasId(room.player_ids, userId) ? (
        <p>Esperando a que el anfitrión inicie...</p>
      ) : (
        <FreeSeat room={room} />
      )}
    </div>
  )
}

/**
 * The host's part, which asks for a second player before it offers the button.
 */
function Start({ room: { code, players } }: { room: CaidaRoom }) {
  const query = caidaQueries.room(code)
  const lineSignal = useLineSignal()
  // The check beside the request reads the room again and looks for the status 'playing', by which
  // a start that did take place can be recognised. Afterwards the room's query is refreshed.
  const start = useWrite({
    send: () =>
      orFoundInPlace<unknown>(
        http.post(apiPath`/api/caida/start/${code}`, undefined, { signal: lineSignal() }),
        async () => (await readNow(query)).status === 'playing',
      ),
    refreshes: [query.queryKey],
    failure: 'Error al iniciar partida',
  })
  // The host is counted too, so one guest makes two. A missing list counts as nobody.
  const hasGuest = (players?.length ?? 0) > 1
  // Must stay above the early return, as hooks have to run in the same order in each render.
  useTurnCall(hasGuest, 'Ya hay con quién jugar')
  if (!hasGuest) return <p>Necesitas al menos 2 jugadores para comenzar.</p>
  return (
    <Button isBusy={start.isRunning} onClick={() => void start.run()}>
      Iniciar Partida
    </Button>
  )
}

/**
 * A component of its own, so that the join hook runs only for users without a seat.
 */
function FreeSeat({ room }: { room: CaidaRoom }) {
  const join = useCaidaJoin()
  return <TakeSeat {...{ room, join }} />
}
