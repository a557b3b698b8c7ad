import { useQuery } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { useNavigate } from 'react-router'
import { isNativeShell } from '@/core/environment'
import { paths } from '@/core/links/paths'
import { showFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { useSocket } from '@/core/net/socket'
import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import { useWrite } from '@/core/writes/useWrite'
import { useTurnCall } from '@/games/rooms/useTurnCall'
import { Button } from '@/ui/Button'
import { toast } from '@/ui/overlays/toast'
import type { BingoRoom } from '../bingoRecords'
import { bingoQueries, cardsHeld, roomPath } from './queries'
import { useIntents } from './useBingoRoom'
import { useCloseRoom } from './writes'

const CLOSING_QUESTION =
  '¿Estás seguro de que quieres cerrar la sala? Se reembolsará a todos los jugadores.'

/** Starts the game over the socket, or over HTTP if the socket is missing or refuses. */
function useStart(code: string) {
  const { socket, connected } = useSocket()
  const send = useIntents(code)
  const navigate = useNavigate()
  const overHttp = useWrite({
    send: (_refusal: string | undefined) =>
      http.post(`${roomPath(code)}/start`, undefined, { isDirect: true }),
    refreshes: [bingoQueries.room(code, 'waiting').queryKey],
    failure: null,
    onSuccess: () => void navigate(paths.bingoPlay(code), { replace: true }),
    onFailure: (error, refusal) => showFailure(error, refusal || 'No se pudo iniciar la partida'),
  })
  const run = () => {
    if (!socket) return void toast.error('Conectando al servidor... intenta de nuevo')
    if (isNativeShell || !connected || !socket.connected) return void overHttp.run(undefined)
    send('start_game', {}, (answer) => answer?.success === false && void overHttp.run(answer.error))
  }
  return { run, isRunning: overHttp.isRunning }
}

export function HostActions({ room, readAt }: { room: BingoRoom; readAt: number }) {
  const { code, host_id } = room
  const players = room.players ?? []
  const navigate = useNavigate()
  const start = useStart(code)
  const close = useCloseRoom(() => {
    // Only if the host is still here: the event of the closing often arrives first, and leads away.
    if (window.location.pathname !== paths.bingoRoom(code)) return
    void navigate(paths.bingo, { replace: true })
  })
  const { data: mayClose, refetch: askAgain } = useQuery(bingoQueries.mayClose(code))
  // Asked again after each read: the answer may depend on the players and on how long the room has
  // waited.
  useEffect(() => void askAgain(), [readAt, askAgain])
  const holders = players.filter(({ cards_purchased }) => toNumber(cards_purchased) > 0)
  const hasGuest = holders.some(({ user_id }) => !sameId(user_id, host_id))
  // Calls the host, who is often sending the code to friends in another application while the first
  // guest has paid and waits.
  useTurnCall(hasGuest, 'Ya hay con quién jugar')
  const [hasTried, setHasTried] = useState(false)
  const areReady =
    hasGuest && holders.every(({ user_id, is_ready }) => is_ready || sameId(user_id, host_id))
  // Calls a host who had to wait for somebody to get ready.
  useTurnCall(hasTried && areReady, 'Solo faltas tú para empezar')
  const tryStart = () => {
    setHasTried(true)
    start.run()
  }
  const lack =
    cardsHeld(room, host_id) === 0
      ? 'Compra al menos un cartón para iniciar'
      : holders.length < 2 && 'Necesitas al menos un jugador más para iniciar'
  return (
    <>
      <Button isWide disabled={Boolean(lack)} isBusy={start.isRunning} onClick={tryStart}>
        Iniciar Partida
      </Button>
      {lack && <p className="text-center text-note text-soft">{lack}</p>}
      {mayClose && (
        <Button
          isWide
          look="danger"
          isBusy={close.isRunning}
          onClick={() => window.confirm(CLOSING_QUESTION) && void close.run(code)}
        >
          {close.isRunning ? 'Cerrando...' : 'Cerrar Sala y Reembolsar'}
        </Button>
      )}
    </>
  )
}
