import { useQuery } from '@tanstack/react-query'
import { Check, LogOut, Swords } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { useParams } from 'react-router'
import { callFromHidden } from '@/core/device/callFromHidden'
import { goTo } from '@/core/links/goTo'
import { paths } from '@/core/links/paths'
import { moneyMoved } from '@/core/money/balance'
import { statusOf } from '@/core/net/failures'
import { readAgain } from '@/core/net/queryClient'
import { useReconnection, useSocket, useSocketEvent } from '@/core/net/socket'
import { useLeadOn } from '@/core/screens/useLeadOn'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { GameRoom } from '@/games/rooms/GameRoom'
import { readInSight } from '@/games/rooms/readInSight'
import { RoomGate } from '@/games/rooms/RoomGate'
import { useTurnCall } from '@/games/rooms/useTurnCall'
import { Button } from '@/ui/Button'
import { Characters } from './match/Characters'
import { shownName } from './match/names'
import { type ArenaRoomState, arenaQueries } from './match/queries'
import { leaveQueue, leaveRoom } from './match/queueCalls'
import { TeamPanel } from './match/Teams'
import { useArenaRoom } from './match/useArenaRoom'
import { useOwnSeat } from './match/useOwnSeat'
import type { ArenaSeat } from './matchRecords'

/** The room in which both teams gather, choose their characters and get ready. */
export function MobaRoom() {
  const { code = '' } = useParams()
  return <Room key={code} code={code} />
}

function Room({ code }: { code: string }) {
  const read = useQuery(arenaQueries.room(code))
  const { queryKey } = arenaQueries.room(code)
  const userId = useAuth().user?.id
  const leadOn = useLeadOn()
  const endWith = useArenaRoom(code)
  const [isLeaving, setIsLeaving] = useState(false)
  const readRoom = () => readInSight(queryKey)
  useSocketEvent('moba:player-joined', readRoom)
  useSocketEvent('moba:character-selected', readRoom)
  useSocketEvent('moba:rematch-started', readRoom)
  // Sent to the host, and to players who can't pay the stake.
  useSocketEvent('moba:start-failed', (payload?: { reason?: string }) =>
    window.alert(payload?.reason || 'No se pudo iniciar'),
  )
  useSocketEvent('moba:game-started', () => {
    // A player who is leaving isn't taken to the match.
    if (isLeaving) return
    void moneyMoved()
    const path = paths.arenaPlay(code)
    // Calls players who have put the phone away after getting ready: the match goes on with their
    // stake.
    callFromHidden(userId, `Empezó tu partida en la sala ${code} de Dizurede Zezad`, path)
    // Closes whatever the player has opened while waiting.
    goTo(path, true)
  })

  const isUnknown = statusOf(read.failureReason) === 404
  const onUnknown = useEffectEvent(() => isLeaving || endWith('Sala no encontrada'))
  useEffect(() => {
    if (isUnknown) onUnknown()
  }, [isUnknown])
  useEffect(() => () => void leaveQueue(), [])
  const leave = async () => {
    setIsLeaving(true)
    await leaveRoom(code)
    void leaveQueue()
    void moneyMoved()
    leadOn(paths.arena)
  }

  return (
    <RoomGate read={read} lobbyPath={paths.arena}>
      {(state) => <WaitingRoom {...{ code, state, isLeaving }} onLeave={() => void leave()} />}
    </RoomGate>
  )
}

const sameHostId = (a: unknown, b: unknown) =>
  String(a).trim().toLowerCase() === String(b).trim().toLowerCase()

function WaitingRoom({
  code,
  state,
  isLeaving,
  onLeave,
}: {
  code: string
  state: ArenaRoomState
  isLeaving: boolean
  onLeave: () => void
}) {
  const { room } = state
  const players = state.players ?? []
  const own = useOwnSeat(code, players)
  const isHost = sameHostId(room.host_id, own.userId)
  const others = peopleIn(players).filter(({ user_id }) => !sameId(user_id, own.userId))
  const mayBeAwaited = isHost || !own.is_ready
  useTurnCall(mayBeAwaited && areReady(others), 'Solo faltas tú para empezar')
  const { queryKey } = arenaQueries.room(code)
  const readWhoIsReady = () => {
    // A hidden page reads too, to call its player. The page of a guest who is ready doesn't: the
    // back end counts a read as presence, and begins the match.
    if (mayBeAwaited) readAgain([queryKey])
    else readInSight(queryKey)
  }
  useSocketEvent('moba:player-ready', readWhoIsReady)
  // The player who leaves may have been the last one who wasn't ready.
  useSocketEvent('moba:player-left', readWhoIsReady)
  const { team_size: size = 5, mode, bet_amount, map_name, fill_with_bots } = room
  const host = players.find(({ user_id }) => sameHostId(user_id, room.host_id))
  const hostName = host?.display_name || host?.username || 'el host'
  const bar = (
    // The hint has a row of its own, so that both buttons are on one line.
    <div className="grid grow grid-cols-2 items-center gap-x-3">
      <Button
        look={own.is_ready ? 'quiet' : 'main'}
        icon={own.is_ready && <Check className="text-good" />}
        onClick={own.toggleReady}
      >
        {own.is_ready ? 'Listo' : 'Marcar Listo'}
      </Button>
      {isHost ? (
        <StartButton {...{ code, players }} least={fill_with_bots ? 1 : 2} />
      ) : (
        <p className="text-center text-note text-soft">
          {areReady(players) ? `Esperando a que ${hostName} inicie...` : 'Todos deben estar listos'}
        </p>
      )}
    </div>
  )
  return (
    <GameRoom
      light="#123248"
      bar={bar}
      // A phone held sideways has room for both teams side by side, and for the buttons beside the
      // title.
      className="max-w-5xl sideways:grid sideways:grid-cols-2 sideways:content-start"
    >
      <header className="flex items-center justify-between gap-3">
        <div className="min-w-0">
          <h1 className="text-title">Sala {code}</h1>
          <p className="text-soft">
            {mode === 'free' ? 'Gratis' : `Apuesta ${bet_amount ?? 0} ${mode ?? ''}`} -{' '}
            {shownName(map_name)}
          </p>
        </div>
        <Button look="quiet" size="small" icon={<LogOut />} isBusy={isLeaving} onClick={onLeave}>
          Salir
        </Button>
      </header>
      <div className="grid grid-cols-2 gap-4 md:grid-cols-[1fr_1.4fr_1fr] sideways:col-span-2 sideways:row-start-2 sideways:grid-cols-[1fr_1.4fr_1fr]">
        <TeamPanel team={1} {...{ size, players }} userId={own.userId} />
        <Characters
          selected={own.character_id}
          onPick={own.pick}
          className="order-last col-span-2 md:order-none md:col-span-1 sideways:order-none sideways:col-span-1"
        />
        <TeamPanel team={2} {...{ size, players }} userId={own.userId} />
      </div>
    </GameRoom>
  )
}

const peopleIn = (players: ArenaSeat[]) => players.filter(({ is_bot }) => !is_bot)

function areReady(players: ArenaSeat[]): boolean {
  const people = peopleIn(players)
  return people.length > 0 && people.every(({ is_ready }) => is_ready)
}

/** The host's button. The back end answers with the match, or says what is missing. */
function StartButton({
  code,
  players,
  least,
}: {
  code: string
  players: ArenaSeat[]
  least: number
}) {
  const { socket } = useSocket()
  const [isStarting, setIsStarting] = useState(false)
  useSocketEvent('moba:start-failed', () => setIsStarting(false))
  useReconnection(() => setIsStarting(false))

  const people = peopleIn(players)
  const hint = !areReady(players)
    ? 'Todos deben estar listos'
    : people.length < least
      ? `Minimo ${least} jugador(es)`
      : 'Iniciar partida'
  const canStart = areReady(players) && people.length >= least
  const start = () => {
    if (!socket?.connected) {
      return window.alert('Conexion no disponible. Intenta recargar la pagina.')
    }
    setIsStarting(true)
    socket.emit('moba:host-start', { roomCode: code })
  }
  return (
    <>
      <Button
        title={hint}
        icon={<Swords />}
        disabled={!canStart}
        isBusy={isStarting}
        onClick={start}
      >
        Iniciar
      </Button>
      {!canStart && <p className="col-span-2 text-center text-note text-soft">{hint}</p>}
    </>
  )
}
