import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { isUnheard } from '@/core/device/inSight'
import { moneyMoved } from '@/core/money/balance'
import { useSocketEvent } from '@/core/net/socket'
import { toast, UNTIL_SEEN } from '@/ui/overlays/toast'
import type { BingoGameOver, BingoRoom } from '../bingoRecords'
import { refusalOf } from './refusals'
import { useBingoEvent, useBingoRoom } from './useBingoRoom'

/** Follows a running game: its numbers, who calls them, and its end. */
export function useGame(code: string) {
  const { read, queryKey, answerEnd } = useBingoRoom(code, 'game')
  const queryClient = useQueryClient()
  const [heard, setHeard] = useState<number[]>([])
  const [hasHeardCall, setHasHeardCall] = useState(false)
  const [isAuto, setIsAuto] = useState(false)
  const [result, setResult] = useState<BingoGameOver>()

  useBingoEvent(code, 'room_state', (room: BingoRoom) => {
    if (room.status === 'cancelled') void moneyMoved()
    // The result keeps its numbers, even if another round opens behind it.
    if (result) return
    setHeard(room.drawn_numbers ?? [])
    // Only a read brings the players' cards for certain.
    queryClient.setQueryData(queryKey, (known) => known && { ...room, players: known.players })
  })
  useBingoEvent(code, 'number_called', ({ drawnNumbers }: { drawnNumbers: number[] }) => {
    setHeard(drawnNumbers)
    setHasHeardCall(true)
  })
  useBingoEvent(code, 'auto_call_enabled', () => setIsAuto(true))
  useBingoEvent(code, 'auto_call_disabled', () => setIsAuto(false))
  useBingoEvent(code, 'auto_call_forced', (notice?: { message?: string }) => {
    setIsAuto(true)
    toast.success(notice?.message || 'Autocanto activado automáticamente')
  })
  useBingoEvent(code, 'game_over', (over?: BingoGameOver) => {
    // Kept with the result, as the prize goes to the person who is host at this moment.
    setResult({ ...over, room: over?.room ?? read.data })
    answerEnd()
    // The result closes by itself, so this toast stays for a player who isn't looking.
    if (!result && over?.winner && isUnheard()) {
      toast(`Ganó ${over.winner.username} el bingo de la sala ${code}`, UNTIL_SEEN)
    }
    void moneyMoved()
  })
  useSocketEvent('bingo:error', (notice?: { message?: string }) => {
    const refusal = refusalOf(notice?.message)
    if (refusal) (refusal.isError ? toast.error : toast)(refusal.text)
  })

  // The longer list counts: a slow read may lack the last numbers.
  const answered = read.data?.drawn_numbers ?? heard
  const drawn = answered.length > heard.length ? answered : heard
  return { read, drawn, hasHeardCall, isAuto, result }
}
