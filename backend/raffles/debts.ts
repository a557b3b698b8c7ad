/*
 * Builds the lines that tell the host of a prize raffle whom to pay back for numbers that were
 * paid outside the app. It goes through the sold and requested tickets with no payment in the app,
 * gathers them into one payment per request, and turns each payment into a line of text. Rejected
 * requests don't count, so the lines must be built before a cancellation rejects the pending ones.
 */
import { formatUsd, wordFor } from '@/core/format'
import { RAFFLE_FIRES_PER_USD } from '@/raffles/constants'
import type { World } from '../server/world.ts'
import { type StoredRaffle, type StoredRequest, ticketsOf, userIn } from './state.ts'

const HEADING = 'Devuelve tú lo que te pagaron fuera de la aplicación:'

const isOpen = ({ status }: StoredRequest) => status !== 'rejected'

/**
 * Whom the host of a cancelled prize raffle pays back by hand, a line for each payment: that money
 * never passed through here.
 */
export function debtsOfHost(world: World, raffle: StoredRaffle): string[] {
  if (raffle.mode !== 'prize' || raffle.prizeMeta?.isPromotion) return []
  const payments = new Map<string, { request?: StoredRequest; userId: string; numbers: number[] }>()
  for (const { idx, userId, paid } of ticketsOf(raffle, 'sold', 'requested')) {
    if (paid > 0 || userId === raffle.hostId) continue
    const request = raffle.requests.find((one) => isOpen(one) && one.numbers.includes(idx))
    // Two requests by one buyer give two lines, as their forms can name different people. Tickets
    // without an open request are joined by account.
    const key = request?.requestId ?? userId
    const payment = payments.get(key) ?? { request, userId, numbers: [] }
    payments.set(key, payment)
    payment.numbers.push(idx)
  }
  const lines = [...payments.values()].map(({ request, userId, numbers }) => {
    const user = userIn(world, userId)
    // A price of zero gives no amount: `amount > 0 &&` leaves `false`, which the filter below
    // drops.
    const amount = (raffle.entryPriceFire * numbers.length) / RAFFLE_FIRES_PER_USD
    const facts = [
      request?.form.buyerName ?? user?.display_name ?? user?.username,
      amount > 0 && formatUsd(amount),
      request?.form.buyerPhone ?? user?.phone,
      `${wordFor(numbers.length, 'número')} ${numbers.join(', ')}`,
      request?.status === 'pending' && 'sin aprobar: revisa si te llegó su pago',
    ]
    return `• ${facts.filter(Boolean).join(' · ')}`
  })
  return lines.length > 0 ? [HEADING, ...lines] : []
}
