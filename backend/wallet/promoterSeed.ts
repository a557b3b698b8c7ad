import { COMMISSION_SOURCES } from '@/admin/referralRecords'
import { cents } from '../server/money.ts'
import { type Commission, OPERATION_NAMES } from './earned.ts'
import type { PromoterState } from './promoter.ts'

const NAMES =
  'jluna arivas pmata csoto marialuz yusbel kevin23 dayana_r elgocho wilmer.p nairobi gaby_v tonyccs rafa.lara yuli_mcbo carmen.t chuo yorman betania elpana greicy mirna.s oswaldo zuleima'.split(
    ' ',
  )

const hoursAgo = (hours: number) => new Date(Date.now() - hours * 3_600_000).toISOString()

export const seedReferrals = (promoterId: string): PromoterState['referrals'] =>
  NAMES.map((username, index) => ({
    promoter_id: promoterId,
    id: `invited-${index}`,
    username,
    created_at: hoursAgo(20 + index * 97),
  }))

/** Enough for a second page: each person used three parts of the platform, some more than once. */
export const seedCommissions = (promoterId: string): Commission[] =>
  Array.from({ length: 190 }, (_, index): Commission => {
    const person = index % NAMES.length
    const visit = Math.floor(index / NAMES.length)
    const { key: source } =
      COMMISSION_SOURCES[(person + (visit % 3) * 2) % COMMISSION_SOURCES.length]!
    const isOwn = index % 12 === 5
    const amount_base = 20 + ((index * 37) % 480)
    return {
      id: `commission-${index}`,
      role_bucket: 'ruvo',
      receiver_id: promoterId,
      referred: isOwn ? null : { id: `invited-${person}`, username: NAMES[person]! },
      source,
      level: 1 + (person % 5),
      currency: 'fires',
      operation_type: OPERATION_NAMES[source],
      amount_base,
      ruvo_commission_amount: cents(amount_base * (isOwn ? 0.005 : 0.01)),
      created_at: hoursAgo(2 + index * 7),
      paid_at: hoursAgo(1 + index * 7),
    }
  })
