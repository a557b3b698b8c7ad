import { atName, formatUsd, wordFor } from '@/core/format'
import { plainText } from '@/core/search'
import { RAFFLE_FIRES_PER_USD } from '@/raffles/constants'
import { isNamed } from '@/raffles/names'
import { userIn } from '../server/users.ts'
import type { World } from '../server/world.ts'
import { type StoredRaffle, type StoredRequest, type Ticket, ticketsOf } from './state.ts'

const isOpen = ({ status }: StoredRequest) => status !== 'rejected'

const lineOf = (facts: (string | number | false | null | undefined)[]) =>
  `• ${facts.filter(Boolean).join(' · ')}`

const requestFor = (raffle: StoredRaffle, idx: number) =>
  raffle.requests.find((one) => isOpen(one) && one.numbers.includes(idx))

/** Who holds a number and how to reach them: as they wrote it for this raffle, else by their account. */
export function holderOf(world: World, raffle: StoredRaffle, idx: number, userId: string) {
  const request = requestFor(raffle, idx)
  const user = userIn(world, userId)
  return {
    request,
    user,
    name: request?.form.buyerName ?? user?.display_name ?? user?.username,
    phone: request?.form.buyerPhone ?? user?.phone,
  }
}

/** Whose numbers are, by default the sold ones: one account may have sold many by hand. */
export function holdersOf(raffle: StoredRaffle, ...states: Ticket['state'][]) {
  const holders = new Map<string, { userId: string; name?: string; numbers: number[] }>()
  const taken = ticketsOf(raffle, 'sold', ...states).toSorted((one, other) => one.idx - other.idx)
  for (const { idx, userId } of taken) {
    const name = requestFor(raffle, idx)?.form.buyerName
    const key = `${userId} ${plainText(name ?? '')}`
    const holder = holders.get(key) ?? { userId, name, numbers: [] }
    holders.set(key, holder)
    holder.numbers.push(idx)
  }
  return [...holders.values()]
}

/** "3, 5, a nombre de Ana Sosa"; alone where they run in their account's own name. */
export const numbersOf = (
  world: World,
  { userId, name, numbers }: ReturnType<typeof holdersOf>[number],
): string =>
  numbers.join(', ') + (isNamed(userIn(world, userId) ?? {}, name) ? '' : `, a nombre de ${name}`)

/**
 * Whom the host of a cancelled prize raffle pays back by hand, a line for each payment: that money
 * never passed through here.
 */
export function debtsOfHost(world: World, raffle: StoredRaffle): string[] {
  if (raffle.mode !== 'prize' || raffle.prizeMeta?.isPromotion) return []
  const payments = new Map<string, ReturnType<typeof holderOf> & { numbers: number[] }>()
  for (const { idx, userId, paid } of ticketsOf(raffle, 'sold', 'requested')) {
    if (paid > 0) continue
    const holder = holderOf(world, raffle, idx, userId)
    const key = holder.request?.requestId ?? userId
    const payment = payments.get(key) ?? { ...holder, numbers: [] }
    payments.set(key, payment)
    payment.numbers.push(idx)
  }
  const lines = [...payments.values()].map(({ request, user, name, phone, numbers }) => {
    // Who bought it for a friend has sent the money. Whom the host sold one by hand, they know.
    const isForOther = user && user.id !== raffle.hostId && !isNamed(user, name)
    const amount = (raffle.entryPriceFire * numbers.length) / RAFFLE_FIRES_PER_USD
    return lineOf([
      name,
      amount > 0 && formatUsd(amount),
      phone,
      `${wordFor(numbers.length, 'número')} ${numbers.join(', ')}`,
      isForOther &&
        `lo pidió ${[user.display_name || atName(user.username), user.phone || user.email].filter(Boolean).join(', ')}`,
      request?.status === 'pending' && 'sin aprobar: revisa si te llegó su pago',
    ])
  })
  return lines.length > 0 ? ['Devuelve tú lo que te pagaron fuera de la aplicación:', ...lines] : []
}

/** To whom the host of a drawn prize raffle hands the prizes, a line for each place. */
export function prizesOfHost(world: World, raffle: StoredRaffle): string[] {
  if (raffle.mode !== 'prize') return []
  const lines = raffle.winners.map(({ userId, winningNumber }, place) => {
    const { name, phone } = holderOf(world, raffle, winningNumber!, userId)
    return lineOf([`${place + 1}° lugar`, name, `número ${winningNumber}`, phone])
  })
  return [`Entrega tú ${wordFor(lines.length, 'el premio', 'los premios')}:`, ...lines]
}

/** Whom a winner asks for a prize, and a buyer for money that never passed through here. */
export function hostContact(world: World, { hostId, hostUsername, prizeMeta }: StoredRaffle) {
  const host = userIn(world, hostId)
  const name = host?.display_name || atName(hostUsername)
  // Whoever registered by e-mail may have no phone here, and a free raffle names no account with one.
  return [name, prizeMeta?.bankingInfo?.phone || host?.phone || host?.email]
    .filter(Boolean)
    .join(', ')
}
