/*
 * Runs the rematch of a finished game: it sends the viewer's request, hears of the opponent's
 * through room events, and tells the page who has asked. An acceptance can come as the answer to
 * the request or as the `rematch-accepted` event, and either can restart this room or lead to
 * another. `useAskers` joins the ids in the record with those heard since, so a request shows
 * before the next read.
 */
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useNavigate } from 'react-router'
import { callFromHidden } from '@/core/device/callFromHidden'
import { asNumber } from '@/core/kept'
import { paths } from '@/core/links/paths'
import { moneyMoved } from '@/core/money/balance'
import { apiPath, http } from '@/core/net/http'
import { readAgain } from '@/core/net/queryClient'
import { useAuth } from '@/core/session/session'
import { hasId, sameId } from '@/core/wire'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useLineSignal } from '@/games/rooms/useLineSignal'
import { toast } from '@/ui/overlays/toast'
import { ticTacToeQueries } from './queries'
import type { TicTacToeRematchResult, TicTacToeRoom } from './records'
import { useLateNavigation, useRoomEvent } from './useRoomEvents'

interface Acceptance {
  sameRoom?: boolean
  room?: TicTacToeRoom
  newRoomCode: string
}

/** The answer and the event tell of the same rematch, so the later toast replaces the first. */
const TOAST = { id: 'rematch' }

function wordsFor({ rematchAccepted, sameRoom, roomCode }: TicTacToeRematchResult): string {
  if (!rematchAccepted) return 'Revancha solicitada. Esperando al oponente...'
  return `¡Revancha aceptada! ${sameRoom ? 'Reiniciando partida...' : `Sala: ${roomCode}`}`
}

/**
 * The players who have asked for a rematch: those in the record, and those heard of since it last
 * changed.
 */
function useAskers({ status, rematch_count, rematch_player_ids }: TicTacToeRoom) {
  const known = rematch_player_ids ?? []
  // A fingerprint of the record: status `finished`, count 1 and one asker `a` give `finished,1,a`.
  // When it changes, the ids heard earlier are dropped; otherwise a request from one round would
  // still show in the next.
  const record = [status, rematch_count, ...known].join()
  const [heard, setHeard] = useState({ record, ids: [] as string[] })
  // Set during the render, so React renders again before it shows the outdated ids. The comparison
  // prevents a loop, as the next pass finds both values equal.
  if (heard.record !== record) setHeard({ record, ids: [] })
  const add = (id: string) => setHeard((held) => ({ ...held, ids: [...held.ids, id] }))
  return [[...known, ...heard.ids], add] as const
}

export function useRematch(room: TicTacToeRoom) {
  const { code, rematch_count: round = 0 } = room
  const userId = useAuth().user?.id ?? ''
  const queryClient = useQueryClient()
  const navigate = useNavigate()
  const goLater = useLateNavigation()
  const query = ticTacToeQueries.room(code)
  const [askers, addAsker] = useAskers(room)

  const lineSignal = useLineSignal()
  const request = useCheckedWrite<number, TicTacToeRematchResult>({
    name: `tictactoe-rematch:${code}`,
    input: asNumber,
    send: () =>
      http.post(apiPath`/api/tictactoe/room/${code}/rematch`, undefined, { signal: lineSignal() }),
    // Reads the outcome from the room itself; `askedInRound` is the count at the time of asking.
    // Asked in round 0, a count of 1 means that the rematch has begun, even if that game is over
    // by now. With the count still 0 and the status not `playing`, the viewer's id in the list
    // means that the request stands, and its absence gives null.
    async find(askedInRound) {
      const { status, rematch_count = 0, rematch_player_ids } = await readNow(query)
      const hasBegun = status === 'playing' || rematch_count > askedInRound
      if (hasBegun) return { rematchAccepted: true, sameRoom: true }
      return hasId(rematch_player_ids, userId) ? { rematchAccepted: false } : null
    },
    movesMoney: true,
    refreshes: [query.queryKey],
    failure: 'Error al solicitar revancha',
    onSuccess(result) {
      toast.success(wordsFor(result), TOAST)
      // Adds the viewer at once, so `byMe` doesn't wait for the refreshed record. An acceptance in
      // the same room needs no step here, as the page is already the right one.
      if (!result.rematchAccepted) addAsker(userId)
      else if (!result.sameRoom) {
        void navigate(paths.ticTacToeRoom(result.roomCode ?? code), { replace: true })
      }
    },
  })

  useRoomEvent(code, 'rematch-request', ({ playerId }: { playerId: string }) => {
    // Skips the viewer's own request, which the answer already adds, and viewers without a seat,
    // who have no rematch to agree to.
    if (sameId(playerId, userId) || !room.is_participant) return
    addAsker(playerId)
    toast('El oponente solicita revancha', TOAST)
    const path = paths.ticTacToeRoom(code)
    callFromHidden(userId, `Tu rival quiere la revancha en la sala ${code} de La Vieja`, path)
  })
  useRoomEvent(code, 'rematch-accepted', ({ sameRoom, room: next, newRoomCode }: Acceptance) => {
    void moneyMoved()
    if (!sameRoom) {
      toast.success('¡Revancha aceptada! Redirigiendo a nueva sala...', TOAST)
      // The delay leaves the toast on screen for a moment before the page changes.
      goLater(paths.ticTacToeRoom(newRoomCode), 1000)
      return
    }
    toast.success('¡Revancha aceptada! Nueva partida iniciando...', TOAST)
    // An event that carries the room shows the new game without waiting for a read.
    if (next) queryClient.setQueryData(query.queryKey, next)
    // Also drops a read that is under way, which may still hold the finished game.
    readAgain([query.queryKey])
  })

  return {
    request,
    // Hands over the round on screen, 0 when the record has no count, because `find` compares
    // later counts with it.
    ask: () => void request.run(round),
    byMe: hasId(askers, userId),
    byOpponent: askers.some((id) => !sameId(id, userId)),
  }
}
