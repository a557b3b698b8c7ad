import { digitsOf } from '@/core/typedNumbers'
import type { RaffleBankingInfo } from '@/raffles/records'
import type { Backend } from '../server/backend.ts'
import { noteSettled } from '../shell/inbox.ts'
import { type StoredRaffle, writeTo } from './state.ts'

type Account = Partial<RaffleBankingInfo>

export const oldAccount = ({ code }: StoredRaffle) => `old-account:${code}`

/** The account and phone that buyers pay to, in one form however they were typed. */
const destinationsOf = ({ accountNumber = '', phone = '' }: Account) =>
  [accountNumber, phone].map((typed) => digitsOf(typed).slice(-10)).filter(Boolean)

/**
 * Tells a host which of their other raffles still have the account that they have just changed in
 * this one.
 */
export function tellOfOtherRaffles(backend: Backend, raffle: StoredRaffle, before: Account): void {
  const { world } = backend
  noteSettled(backend, oldAccount(raffle))
  const now = destinationsOf(raffle.prizeMeta?.bankingInfo ?? {})
  const gone = destinationsOf(before).filter((one) => !now.includes(one))
  for (const other of world.raffles) {
    if (other.hostId !== raffle.hostId || other.status !== 'active') continue
    const theirs = destinationsOf(other.prizeMeta?.bankingInfo ?? {})
    // Once both have the same account again, the message ends.
    if (theirs.every((one) => now.includes(one))) noteSettled(backend, oldAccount(other))
    if (!theirs.some((one) => gone.includes(one))) continue
    writeTo(backend, other.hostId, other, {
      title: `En «${other.name}» aún pagan a los datos de antes`,
      content: `Los cambiaste en «${raffle.name}». Si ya no valen, cámbialos también allí.`,
      replaces: oldAccount(other),
    })
  }
}
