import { RAFFLE_LIMITS } from '@/raffles/constants'
import type {
  Raffle,
  RafflePurchaseForm,
  RafflePurchaseRequest,
  RaffleRoomEvent,
  RaffleSettings,
  RaffleWinner,
} from '@/raffles/records'
import type { Backend } from '../server/backend.ts'
import { cents, type Coin } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import type { World } from '../server/world.ts'
import { deliver, type NewMessage } from '../shell/inbox.ts'

/** A number that somebody has reserved, requested or bought. */
export interface Ticket {
  idx: number
  userId: string
  /** A "lapsed" reservation is shown as free, but can still be paid until somebody else takes the number. */
  state: 'reserved' | 'lapsed' | 'requested' | 'sold'
  /** When the reservation lapses, in ms. */
  heldUntil?: number
  /** The amount taken from the wallet; 0 if it was paid to the host's bank account. */
  paid: number
}

export interface StoredRequest extends Pick<RafflePurchaseRequest, 'status'> {
  requestId: string
  numbers: number[]
  userId: string
  form: RafflePurchaseForm
  /** The address of the photo that the buyer has sent. */
  proof?: string
  /** When the last of its numbers was added, in ms. */
  sentAt: number
}

type Computed = 'numbersSold' | 'numbersReserved' | 'potFires' | 'potCoins' | `winner${string}`

export interface StoredRaffle extends Omit<Raffle, Computed> {
  tickets: Map<number, Ticket>
  requests: StoredRequest[]
  /** The main winner first. Empty before the draw. */
  winners: RaffleWinner[]
  /** When the draw is due, in ms. */
  drawAt?: number
  /** Since when a draw that is due has waited for the host, in ms. It begins again with each decision. */
  waitsSince?: number
}

export interface RafflesState {
  raffles: StoredRaffle[]
  raffleSettings: RaffleSettings
}

declare module '../server/world.ts' {
  interface World extends RafflesState {}
}

/** Refuses a call. Raffle screens read the text from `message`, all others from `error`. */
export const refuseWith = (status: number, message: string, fields?: Record<string, unknown>) =>
  refuse(status, message, { message, ...fields })

export function refuseInvalid(errors: (string | false)[]): void {
  const found = errors.filter(Boolean)
  if (found.length > 0) refuseWith(400, 'Validation error', { errors: found })
}

export const raffleIn = (world: World, code: string): StoredRaffle =>
  world.raffles.find((raffle) => raffle.code === code) ??
  refuseWith(404, 'Rifa no encontrada', { code: 'NOT_FOUND' })

export const ticketsOf = (raffle: StoredRaffle, ...states: Ticket['state'][]): Ticket[] =>
  [...raffle.tickets.values()].filter(({ state }) => states.includes(state))

export const pendingRequests = ({ requests }: StoredRaffle) =>
  requests.filter(({ status }) => status === 'pending')

export const currencyOf = ({ mode }: StoredRaffle): Coin => (mode === 'coins' ? 'coins' : 'fires')

export const paidFor = (tickets: Ticket[]) =>
  cents(tickets.reduce((sum, { paid }) => sum + paid, 0))

/** The winner's money. A prize raffle has none, as its Fires go to the host. */
export const potOf = (raffle: StoredRaffle): number =>
  raffle.mode === 'prize'
    ? 0
    : cents(paidFor(ticketsOf(raffle, 'sold')) * (1 - RAFFLE_LIMITS.COMMISSION_RATE))

export function byOwner(tickets: Ticket[]): Map<string, Ticket[]> {
  const owners = new Map<string, Ticket[]>()
  for (const ticket of tickets) {
    if (!owners.has(ticket.userId)) owners.set(ticket.userId, [])
    owners.get(ticket.userId)!.push(ticket)
  }
  return owners
}

export const roomOf = (code: string) => `raffle:${code}`

export function tellRoom<Name extends keyof RaffleRoomEvent>(
  backend: Backend,
  { code }: StoredRaffle,
  name: Name,
  payload: RaffleRoomEvent[Name],
): void {
  backend.emit(roomOf(code), name, payload)
}

/** Sends a message with a link to the raffle. */
export function writeTo(
  backend: Backend,
  userId: string,
  raffle: StoredRaffle,
  { metadata, ...message }: NewMessage,
): void {
  deliver(backend, userId, {
    category: 'games',
    message_type: 'rifa',
    metadata: { raffleCode: raffle.code, ...metadata },
    ...message,
  })
}
