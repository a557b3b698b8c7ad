import { randomId } from '@/core/numbers'
import { readStoredJson, writeStored } from '@/core/storage'
import type { WireId } from '@/core/wire'
import { VISITOR } from '../cartStore'
import type { CartLine } from '@/store/cartRecords'

/**
 * The id under which a checkout reaches the back end, which makes one order of it however often
 * it is sent. The browser keeps it as long as the outcome is open, so that a reload or another
 * tab asks for the same order again and not for a second one.
 */
interface Attempt {
  id: string
  /** What was asked for: something else is another order. */
  order: string
  sentAt: number
  /** The back end refused it: nothing was ordered. */
  isRefused: boolean
  /** An earlier sending got no answer, so a later refusal doesn't settle it. */
  mayExist: boolean
}

const PREFIX = 'tq_store_checkout_v1:'
/** Whoever orders the same again a day later wants a second one. */
const LIFETIME = 3_600_000

/** Stands in where the browser stores nothing. */
const unstored = new Map<string, Attempt>()

const read = (checkout: string) =>
  readStoredJson<Attempt>(PREFIX + checkout) ?? unstored.get(checkout)

function write(checkout: string, attempt: Attempt | null): void {
  const isStored = writeStored(PREFIX + checkout, attempt)
  if (attempt && !isStored) unstored.set(checkout, attempt)
  else unstored.delete(checkout)
}

/** Whose checkout it is, and in which store. */
export const checkoutKey = (customerId: string | null | undefined, storeId: WireId): string =>
  `${customerId ?? VISITOR}:${storeId}`

/** What is asked for and where it goes. The delivery line is made anew with each quote. */
export const orderContents = (lines: readonly CartLine[], address: string): string =>
  JSON.stringify([
    lines
      .filter(({ is_delivery }) => !is_delivery)
      .map(({ signature, quantity }) => [signature, quantity]),
    address,
  ])

/** The id to send an order under: the one of the attempt before, when it asked for the same. */
export function requestIdFor(checkout: string, order: string): string {
  const known = read(checkout)
  const isSame = known?.order === order && Date.now() - known.sentAt < LIFETIME
  const id = isSame ? known.id : randomId()
  const mayExist = isSame && !known.isRefused
  write(checkout, { id, order, sentAt: Date.now(), isRefused: false, mayExist })
  return id
}

export function markRefused(checkout: string): void {
  const attempt = read(checkout)
  if (attempt) write(checkout, { ...attempt, isRefused: !attempt.mayExist })
}

/** The next checkout is a new one, unless nobody knows yet how this one ended. */
export function leaveAttempt(checkout: string): void {
  if (read(checkout)?.isRefused) write(checkout, null)
}

export const endAttempt = (checkout: string): void => write(checkout, null)
