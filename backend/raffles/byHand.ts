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

/** The holder of a number with name and phone: as given for this raffle, else as in their account. */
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

/**
 * The holders of numbers, by default of sold ones. One account may have sold many numbers by hand,
 * each to another person.
 */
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

/** "3, 5, a nombre de Ana Sosa"; without the name if it is the account's own. */
export const numbersOf = (
  world: World,
  { userId, name, numbers }: ReturnType<typeof holdersOf>[number],
): string =>
  numbers.join(', ') + (isNamed(userIn(world, userId) ?? {}, name) ? '' : `, a nombre de ${name}`)

/**
 * The payments that the host of a cancelled prize raffle has to return, one per line: they were
 * made directly to the host.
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
    // Names the person who has paid, if they bought the number for somebody else. Numbers that the
    // host sold by hand need no such note.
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

/** The winners of a drawn prize raffle, one per line, for the host who hands out the prizes. */
export function prizesOfHost(world: World, raffle: StoredRaffle): string[] {
  if (raffle.mode !== 'prize') return []
  const lines = raffle.winners.map(({ userId, winningNumber }, place) => {
    const { name, phone } = holderOf(world, raffle, winningNumber!, userId)
    return lineOf([`${place + 1}° lugar`, name, `número ${winningNumber}`, phone])
  })
  return [`Entrega tú ${wordFor(lines.length, 'el premio', 'los premios')}:`, ...lines]
}

/** How to reach a raffle's host, for prizes and for payments made directly to them. */
export function hostContact(world: World, { hostId, hostUsername, prizeMeta }: StoredRaffle) {
  const host = userIn(world, hostId)
  const name = host?.display_name || atName(hostUsername)
  // The host may have no phone in their account, and a free raffle has no payment data.
  return [name, prizeMeta?.bankingInfo?.phone || host?.phone || host?.email]
    .filter(Boolean)
    .join(', ')
}
