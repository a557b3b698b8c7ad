import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef } from 'react'
import { moneyMoved } from '@/core/money/balance'
import { readAgain } from '@/core/net/queryClient'
import type { Refresher } from '@/core/net/refresher'
import { useSocket, useSocketEvent, useSocketRoom } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { readNow } from '@/core/writes/storedNow'
import { toast } from '@/ui/overlays/toast'
import { CANCELLATION, refundTexts } from '../cards/refunds'
import { isNamed } from '../names'
import { openPurchaseOf } from '../purchase/openPurchase'
import { RAFFLE_LISTS } from '../queries'
import type { RaffleDetail, RaffleRoomEvent, RaffleStats } from '../records'
import { roomQueries } from '../roomQueries'
import { useLeaveSoon } from './useLeaveSoon'

const SALES_SHARE_A_TOAST_MS = 2000
/**
 * News before the draw share one toast and replace each other: only three toasts show at once, and
 * the winner's mustn't wait.
 */
const BEFORE_THE_DRAW = { id: 'raffle-before-the-draw' }
/** The viewer's own prize replaces the second toast about the main winner. */
const MAIN_WINNER = 'raffle-main-winner'
const CONGRATULATION = { icon: '🏆', duration: 10_000 }

/** For somebody who has entered that number for another person. */
const newsForSeller = (idx: number, name: string) => `Salió el número ${idx}, de ${name}`

/** What all others read about the main winner. */
function newsOf(drawn: RaffleRoomEvent['raffle:winner_drawn'], hasSoldIt: boolean) {
  const { winner, winningNumber } = drawn
  const name =
    winner?.displayName || drawn.winnerDisplayName || winner?.username || drawn.winnerUsername
  if (!name) return winningNumber && `Número ganador: ${winningNumber}`
  if (!winningNumber) return `Ganador: ${name}`
  return hasSoldIt ? newsForSeller(winningNumber, name) : `Ganador: ${name} (#${winningNumber})`
}

/** Listens for an event of this raffle. An event without a code belongs to the open raffle. */
function useRaffleEvent<Name extends keyof RaffleRoomEvent>(
  code: string,
  name: Name,
  handler: (payload: RaffleRoomEvent[Name]) => void,
) {
  useSocketEvent<{ raffleCode?: string; code?: string } | undefined>(name, (payload = {}) => {
    if ((payload.raffleCode ?? payload.code ?? code) === code) {
      handler(payload as RaffleRoomEvent[Name])
    }
  })
}

/**
 * Joins the room in both ways that the back end knows. Only the first is repeated after a lost
 * connection.
 */
function useMembership(code: string, catchUp: () => void) {
  const { socket } = useSocket()
  const room = { raffleCode: code }
  useSocketRoom(['raffle:join', room], ['raffle:leave', room], catchUp)
  useEffect(() => {
    socket?.emit('raffle:join_room', { code })
    return () => void socket?.emit('raffle:leave_room', { code })
  }, [socket, code])
}

const withCounts = (detail: RaffleDetail, counts: RaffleStats): RaffleDetail => ({
  ...detail,
  stats: { ...detail.stats, ...counts },
  raffle: {
    ...detail.raffle,
    numbersSold: counts.soldNumbers ?? detail.raffle.numbersSold,
    numbersReserved: counts.reservedNumbers ?? detail.raffle.numbersReserved,
  },
})

function differ(detail: RaffleDetail, counts: RaffleStats): boolean {
  const [held, told] = [detail.raffle, withCounts(detail, counts).raffle]
  return held.numbersSold !== told.numbersSold || held.numbersReserved !== told.numbersReserved
}

function useSales(code: string, refresh: Refresher) {
  const { user } = useAuth()
  const queryClient = useQueryClient()
  const lastToldAt = useRef(0)

  useRaffleEvent(code, 'raffle:state_update', ({ raffle: counts, numbers }) => {
    const { queryKey } = roomQueries.detail(code)
    const held = queryClient.getQueryData(queryKey)
    if (held && counts) queryClient.setQueryData(queryKey, withCounts(held, counts))
    // Other counts mean that the board has changed: a number may be sold between the first read and
    // the joining.
    if (numbers || (held && counts && differ(held, counts))) refresh.soon()
  })
  useRaffleEvent(code, 'raffle:number_reserved', ({ userId }) => {
    if (!sameId(userId, user?.id)) refresh.soon()
  })
  useRaffleEvent(code, 'raffle:number_released', refresh.soon)
  useRaffleEvent(code, 'raffle:number_purchased', ({ userId, number, numberIdx }) => {
    const sold = number ?? numberIdx
    if (sameId(userId, user?.id)) {
      refresh.now()
      return void toast.success(`¡Compraste el número ${sold}!`, { id: 'raffle-own-purchase' })
    }
    refresh.soon()
    if (Date.now() - lastToldAt.current < SALES_SHARE_A_TOAST_MS) return
    lastToldAt.current = Date.now()
    toast(`Número ${sold} vendido`, { ...BEFORE_THE_DRAW, icon: '🎫' })
  })
  useRaffleEvent(code, 'raffle:all_sold', ({ message }) => {
    toast.success(message || '¡Todos los números vendidos!', BEFORE_THE_DRAW)
    refresh.now()
  })
}

function useDraw(code: string, refresh: Refresher) {
  const { user } = useAuth()
  const queryClient = useQueryClient()

  /**
   * Tells the viewer of a second or later prize. The event names only the main winner; the raffle
   * lists all.
   */
  const tellOtherWinner = async () => {
    const { raffle } = await readNow(roomQueries.detail(code))
    const winners = raffle.prizeMeta?.winners ?? []
    const drawn = winners.slice(1).filter(({ userId }) => sameId(userId, user?.id))
    const [first] = drawn
    if (!user || !first?.winningNumber) return
    const own = drawn.find(({ displayName }) => isNamed(user, displayName))
    const news = own
      ? `🎉 ¡FELICIDADES! ¡Ganaste el ${winners.indexOf(own) + 1}° lugar! 🎉`
      : newsForSeller(first.winningNumber, first.displayName!)
    toast.success(news, { id: MAIN_WINNER, ...CONGRATULATION })
  }
  const tellWinner = (drawn: RaffleRoomEvent['raffle:winner_drawn']) => {
    const { winner, winnerId, winnerName } = drawn
    refresh.now()
    toast.dismiss(BEFORE_THE_DRAW.id)
    const isMine = sameId(winner?.id, user?.id) || sameId(winnerId, user?.id)
    const detail = queryClient.getQueryData(roomQueries.detail(code).queryKey)
    // Only in prize raffles do people enter numbers for others.
    const isForOther =
      detail?.raffle.mode === 'prize' &&
      !isNamed(user ?? {}, winner?.displayName || drawn.winnerDisplayName)
    if (isMine && !isForOther) {
      return void toast.success('🎉 ¡FELICIDADES! ¡Has ganado la rifa! 🎉', CONGRATULATION)
    }
    const news = newsOf(drawn, isMine)
    if (news) toast.success(news, { icon: '🏆' })
    if (winnerName) toast.success(`El ganador es: ${winnerName}`, { id: MAIN_WINNER })
    // If that read fails, the inbox still tells it.
    tellOtherWinner().catch(() => {})
  }
  useRaffleEvent(code, 'raffle:winner_drawn', tellWinner)
  useRaffleEvent(code, 'raffle:finished', tellWinner)
  useRaffleEvent(code, 'raffle:drawing_scheduled', () => {
    toast('El sorteo programado está en curso...', { ...BEFORE_THE_DRAW, icon: '🎰' })
    refresh.now()
  })
  useRaffleEvent(code, 'raffle:draw_cancelled', ({ message }) => {
    toast.error(message || 'No se pudo realizar el sorteo programado')
    refresh.now()
  })
}

function useEnding(code: string, refresh: Refresher) {
  const queryClient = useQueryClient()
  const leaveSoon = useLeaveSoon()

  useRaffleEvent(code, 'raffle:status_changed', ({ status, newStatus }) => {
    refresh.now()
    // A won pot or a refund may have arrived.
    void moneyMoved()
    readAgain([RAFFLE_LISTS])
    toast(`Estado de rifa cambiado a: ${newStatus ?? status}`, {
      ...BEFORE_THE_DRAW,
      icon: '📢',
    })
    if (status === 'finished') toast.success('¡La rifa ha finalizado!', BEFORE_THE_DRAW)
  })
  useRaffleEvent(code, 'raffle:cancelled', () => {
    const detail = queryClient.getQueryData(roomQueries.detail(code).queryKey)
    // The person who cancelled it in this tab has read the outcome already.
    if (detail?.raffle.status !== 'cancelled') {
      toast.error(refundTexts(detail?.raffle).news, CANCELLATION)
    }
    // A buyer who is paying at the bank stays, to read whom to ask for the money.
    const isPaying = detail?.raffle.mode === 'prize' && openPurchaseOf(code).readLast()
    if (!isPaying) leaveSoon(3000)
  })
}

/** Keeps the room current, and says what happens in it. */
export function useRoomEvents(code: string, refresh: Refresher): void {
  useMembership(code, refresh.now)
  useSales(code, refresh)
  useDraw(code, refresh)
  useEnding(code, refresh)
}
