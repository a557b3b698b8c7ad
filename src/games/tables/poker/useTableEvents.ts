import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { useNavigate } from 'react-router'
import { formatShortAmount } from '@/core/format'
import { paths } from '@/core/links/paths'
import { moneyMoved } from '@/core/money/balance'
import { readAgain } from '@/core/net/queryClient'
import { createRefresher } from '@/core/net/refresher'
import { useReconnection, useSocketEvent, useSocketRoom } from '@/core/net/socket'
import { toNumber } from '@/core/numbers'
import { readInSight } from '@/games/rooms/readInSight'
import { keepOnlyNewest, toast } from '@/ui/overlays/toast'
import { cardText, winnerName } from './labels'
import { pokerQueries } from './queries'
import type { PokerCard, PokerWinner } from './records'

export const TURN_SECONDS = 30

/** Keeps a table current and says what happens at it. Returns when the turn ends. */
export function useTableEvents(code: string): number {
  const queryClient = useQueryClient()
  const navigate = useNavigate()
  const [turnEndsAt, setTurnEndsAt] = useState(() => Date.now() + TURN_SECONDS * 1000)
  const { queryKey } = pokerQueries.table(code)
  // One action brings up to three events, which share one read.
  const [{ now: read }] = useState(() =>
    createRefresher(() => queryClient.invalidateQueries({ queryKey })),
  )
  const readIfSeen = () => readInSight(queryKey, read)
  /**
   * A hidden page also reads, to call its player. It stops after the player has missed a turn that
   * folds their cards: a read counts as presence, and they would pay blinds hand after hand.
   */
  const readTurn = () => {
    const { seats, mySeat, currentHand: hand } = queryClient.getQueryData(queryKey) ?? {}
    const own = seats?.find(({ seat_number }) => seat_number === mySeat)
    const hasFolded =
      own &&
      hand?.action_on_seat === mySeat &&
      toNumber(own.current_bet) < toNumber(hand?.current_bet)
    if (hasFolded) readIfSeen()
    else read()
  }
  const showStreet = (name: string, cards: PokerCard[]) => {
    readIfSeen()
    toast(`${name}: ${cards.map(cardText).join(' ')}`)
  }

  // Only the newest toast stays: several cover the top seats.
  useEffect(keepOnlyNewest, [])
  const room = { tableId: code }
  useSocketRoom(['poker:join_table', room], ['poker:leave_table', room], [queryKey])
  // An absent player may have lost the seat meanwhile, and got the chips back.
  useReconnection(() => void moneyMoved())

  useSocketEvent('poker:hand_started', () => {
    readIfSeen()
    toast.success('¡Nueva mano!')
  })
  // Sent only to the players of the hand.
  useSocketEvent('poker:cards_dealt', read)
  useSocketEvent('poker:player_action', readIfSeen)
  useSocketEvent<{ cards: PokerCard[] }>('poker:flop', ({ cards }) => showStreet('Flop', cards))
  useSocketEvent<{ card: PokerCard }>('poker:turn', ({ card }) => showStreet('Turn', [card]))
  useSocketEvent<{ card: PokerCard }>('poker:river', ({ card }) => showStreet('River', [card]))
  useSocketEvent<{ timeout: number }>('poker:action_required', ({ timeout }) => {
    setTurnEndsAt(Date.now() + timeout * 1000)
    readTurn()
  })
  useSocketEvent<{ winners: PokerWinner[] }>('poker:hand_winner', ({ winners }) => {
    readIfSeen()
    void moneyMoved()
    readAgain([pokerQueries.stats().queryKey])
    const names = winners.map(winnerName).join(', ')
    toast.success(`¡${names} gana ${formatShortAmount(winners[0]?.amount)}!`, { duration: 5000 })
  })
  useSocketEvent('poker:table_closed', () => {
    void moneyMoved()
    toast.error('La mesa ha sido cerrada')
    void navigate(paths.poker, { replace: true })
  })
  return turnEndsAt
}
