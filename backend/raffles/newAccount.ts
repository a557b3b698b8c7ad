import { digitsOf } from '@/core/typedNumbers'
import type { RaffleBankingInfo } from '@/raffles/records'
import type { Backend } from '../server/backend.ts'
import { noteSettled } from '../shell/inbox.ts'
import { type StoredRaffle, writeTo } from './state.ts'

type Account = Partial<RaffleBankingInfo>

export const oldAccount = ({ code }: StoredRaffle) => `old-account:${code}`

/** What a buyer pays to, however it was typed. */
const destinationsOf = ({ accountNumber = '', phone = '' }: Account) =>
  [accountNumber, phone].map((typed) => digitsOf(typed).slice(-10)).filter(Boolean)

/** One account often stands in all raffles of a host: the buyers of the others would pay into the old one. */
export function tellOfOtherRaffles(backend: Backend, raffle: StoredRaffle, before: Account): void {
  const { world } = backend
  noteSettled(backend, oldAccount(raffle))
  const now = destinationsOf(raffle.prizeMeta?.bankingInfo ?? {})
  const gone = destinationsOf(before).filter((one) => !now.includes(one))
  for (const other of world.raffles) {
    if (other.hostId !== raffle.hostId || other.status !== 'active') continue
    const theirs = destinationsOf(other.prizeMeta?.bankingInfo ?? {})
    // A slip that is taken back would have its host change the others.
    if (theirs.every((one) => now.includes(one))) noteSettled(backend, oldAccount(other))
    if (!theirs.some((one) => gone.includes(one))) continue
    writeTo(backend, other.hostId, other, {
      title: `En «${other.name}» aún pagan a los datos de antes`,
      content: `Los cambiaste en «${raffle.name}». Si ya no valen, cámbialos también allí.`,
      replaces: oldAccount(other),
    })
  }
}
