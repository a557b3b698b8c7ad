import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useNavigate } from 'react-router'
import { callFromHidden } from '@/core/device/callFromHidden'
import { goTo, uncoverPage } from '@/core/links/goTo'
import { paths } from '@/core/links/paths'
import { moneyMoved } from '@/core/money/balance'
import { useSocketEvent } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { toast } from '@/ui/overlays/toast'
import type { BingoRoom } from '../bingoRecords'
import { cardsHeld } from './queries'
import { useBingoEvent, useBingoRoom } from './useBingoRoom'

type Notice = { message?: string } | undefined

/** Keeps a waiting room current, and leads to the game or to the lobby when it ends. */
export function useWaitingRoom(code: string) {
  const { read, queryKey, readAfresh } = useBingoRoom(code, 'waiting')
  const queryClient = useQueryClient()
  const navigate = useNavigate()
  const userId = useAuth().user?.id
  const [fatalError, setFatalError] = useState('')

  const show = (room: BingoRoom) => {
    // Cancels an older read that is still under way. Not silently: the query then counts as
    // fetching for ever and stays in the cache, which leads a player who comes back to the last
    // game.
    void queryClient.cancelQueries({ queryKey, exact: true })
    queryClient.setQueryData(queryKey, room)
  }
  // Also calls players who have put the phone away to wait.
  const sendAway = (text: string, duration: number) => {
    callFromHidden(userId, `Bingo, sala ${code}: ${text}`, paths.bingo)
    toast(text, { duration })
    void moneyMoved()
    void navigate(paths.bingo, { replace: true })
  }

  useBingoEvent(code, 'room_state', show)
  useBingoEvent(code, 'player_joined', readAfresh)
  useBingoEvent(code, 'player_ready', readAfresh)
  useBingoEvent(code, 'player_left', readAfresh)
  useBingoEvent(code, 'player_cards_updated', (change?: { userId?: string }) => {
    if (sameId(change?.userId, userId) && !sameId(read.data?.host_id, userId)) {
      toast('Debes marcar "Listo" nuevamente después de cambiar cartones', {
        icon: '⚠️',
        duration: 4000,
      })
    }
    void readAfresh()
  })
  // Players mark their cards themselves, so they must hear of the start.
  useBingoEvent(code, 'game_started', () => {
    // Without cards there is nothing to mark.
    if (!read.data || cardsHeld(read.data, userId) > 0) {
      const news = `Empezó el bingo en la sala ${code}: entra a marcar tus cartones`
      callFromHidden(userId, news, paths.bingoPlay(code))
    }
    // Also closes the room's chat, in which the player may be.
    goTo(paths.bingoPlay(code), true)
  })
  useBingoEvent(code, 'force_lobby', (notice: Notice) => {
    sendAway(notice?.message || 'Volviendo al lobby...', 4000)
  })
  useBingoEvent(code, 'room_closed', () => sendAway('La sala se cerró automáticamente', 3500))
  useBingoEvent(code, 'need_ready', (notice: Notice) => {
    const news = notice?.message || 'Tus compañeros esperan por ti'
    callFromHidden(userId, `Bingo, sala ${code}: ${news}`, paths.bingoRoom(code))
    toast(news, { duration: 4500 })
    // Closes the chat, which covers the button "Listo".
    uncoverPage()
  })
  useBingoEvent(code, 'new_round_ready', ({ room }: { room: BingoRoom }) => {
    show(room)
    toast.success(`Nueva ronda iniciada. Host: ${room.host_name}`, { icon: '🔄', duration: 5000 })
  })
  useSocketEvent('bingo:error', (notice: Notice) => {
    setFatalError(notice?.message ?? '')
    toast.error(notice?.message || 'Error en sala de bingo')
  })

  return { read, fatalError }
}
