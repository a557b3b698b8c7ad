import { useQuery } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { moneyMoved } from '@/core/money/balance'
import { useSocket, useSocketEvent, useSocketRoom } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import { hasId, sameId } from '@/core/wire'
import { readInSight } from '@/games/rooms/readInSight'
import { useTurnCall } from '@/games/rooms/useTurnCall'
import { keepOnlyNewest, toast } from '@/ui/overlays/toast'
import { useTimeout } from '@/ui/useTimeout'
import type { CaidaCard, CaidaGameUpdate } from '../caidaRecords'
import { caidaQueries } from './queries'
import { type ShownState, stateAfterRead, turnIdOf } from './shownState'

const MESSAGE_MS = 3000

interface Shown {
  state: ShownState
  /** When the last read that is included was made. */
  readAt: number
  /** Updates may have been missed, so the next read replaces the state. */
  isBehind?: boolean
  /** The card that was just played. No other can follow before an update or a read. */
  sentCard?: CaidaCard
}

/** The text about the last move. It disappears after a while, except at the end of a game. */
function useMoveMessage(isOver: boolean) {
  const [message, setMessage] = useState({ text: '', isNew: false })
  const end = () => setMessage({ ...message, isNew: false })
  useTimeout(message.isNew ? MESSAGE_MS : null, end, message)
  return [
    message.isNew || isOver ? message.text : '',
    (text: string) => setMessage({ text, isNew: true }),
  ] as const
}

/** A room from its reads and events, and the function to play a card. */
export function useCaidaGame(roomCode: string) {
  const userId = useAuth().user?.id ?? ''
  const { socket } = useSocket()
  const read = useQuery(caidaQueries.room(roomCode))
  const { data: room, dataUpdatedAt: readAt, refetch } = read
  const [message, showMessage] = useMoveMessage(room?.status === 'finished')
  const [shown, setShown] = useState<Shown>({ state: undefined, readAt: 0 })
  if (room && shown.readAt !== readAt) {
    setShown({ state: stateAfterRead(shown.isBehind ? undefined : shown.state, room), readAt })
  }

  const { state, sentCard } = shown
  const isMyTurn = !!room && sameId(turnIdOf(room), userId)

  // Only the newest toast stays: several cover the players' points.
  useEffect(keepOnlyNewest, [])
  useSocketRoom(['caida:join-room', { roomCode, userId }], null, () => {
    setShown((held) => ({ ...held, isBehind: true }))
    void refetch()
  })
  useSocketEvent<{ username: string }>('caida:player-joined', ({ username }) => {
    toast.success(`${username} se ha unido!`)
    readInSight(caidaQueries.room(roomCode).queryKey)
  })
  useSocketEvent('caida:game-started', () => {
    toast.success('¡La partida ha comenzado!')
    void refetch()
  })
  useSocketEvent<CaidaGameUpdate>('caida:game-update', ({ gameState, lastMove }) => {
    setShown((held) => ({ state: gameState, readAt: held.readAt }))
    if (lastMove?.result?.message) showMessage(lastMove.result.message)
    // A read tells the back end that its player is there. A player who has missed a turn in a
    // hidden page isn't, and the others must not wait again.
    if (isMyTurn && !sentCard) readInSight(caidaQueries.room(roomCode).queryKey)
    else void refetch()
  })

  // No event tells of a prize or a refund.
  const hasNoStake =
    !!room && !(['waiting', 'playing'].includes(room.status) && hasId(room.player_ids, userId))
  useEffect(() => {
    if (hasNoStake) void moneyMoved()
  }, [hasNoStake])

  useTurnCall(isMyTurn)
  const play = (card: CaidaCard) => {
    if (!isMyTurn) return void toast.error('No es tu turno')
    // Without a connection the socket keeps the card, and plays it in a later turn.
    if (!socket?.connected || sentCard) return
    socket.emit('caida:play-card', { roomCode, userId, card })
    setShown((held) => ({ ...held, sentCard: card }))
  }
  return { read, userId, state, isMyTurn, message, sentCard, play }
}
