/*
 * Makes up the referrals and commissions that promoters start with. Invited people form chains of
 * three: the one at index 0 was invited by the one at 1, who was invited by the one at 2, who used
 * the promoter's link. The number of people must therefore be a multiple of three, or the last
 * would lack an inviter. Amounts follow from the index, not from chance, so the wallet history,
 * which builds the commissions again, shows the same ones.
 */
import { COMMISSION_SOURCES } from '@/admin/referralRecords'
import { invitedPeople } from '../accounts/invitedPeople.ts'
import { cents } from '../server/money.ts'
import { PEOPLE } from '../server/people.ts'
import { hoursAgo } from '../server/storeDays.ts'
import { type Commission, OPERATION_NAMES, PAID_COMMISSIONS } from './earned.ts'
import type { PromoterState } from './promoter.ts'
import type { HistoryLine } from './requestSeed.ts'

/** How many invitations lie between the promoter and a person: every third one used her own link. */
const levelOf = (index: number) => 3 - (index % 3)

/** The others were invited by the person who had joined before them. */
export const seedReferrals = (promoterId: string): PromoterState['referrals'] =>
  invitedPeople().map(({ id, username, created_at }, index, people) => ({
    promoter_id: levelOf(index) === 1 ? promoterId : people[index + 1]!.id,
    id,
    username,
    created_at,
  }))

/** Enough commissions for a second page. Each person has used three parts of the platform, some repeatedly. */
function promotersCommissions(promoterId: string): Commission[] {
  const people = invitedPeople()
  return Array.from({ length: 190 }, (_, index): Commission => {
    // Goes through the people in turn; visit counts the completed rounds.
    const person = index % people.length
    const visit = Math.floor(index / people.length)
    // Each round moves a person two sources on, and the fourth round starts over: person 0 gets
    // the sources 0, 2, 4 and then 0 again, wrapped to the length of the list.
    const { key: source } =
      COMMISSION_SOURCES[(person + (visit % 3) * 2) % COMMISSION_SOURCES.length]!
    // One in twelve, starting at index 5, is the promoter's own: it has no referred person, level
    // 0 and half the percentage.
    const isOwn = index % 12 === 5
    // Spreads the amounts over 20 to 499. Index 13 gives 481 % 480 = 1, so 21, which earns 0.21 at
    // one percent.
    const amount_base = 20 + ((index * 37) % 480)
    const { id, username } = people[person]!
    return {
      id: `commission-${index}`,
      role_bucket: 'ruvo',
      receiver_id: promoterId,
      referred: isOwn ? null : { id, username },
      source,
      level: isOwn ? 0 : levelOf(person),
      currency: 'fires',
      operation_type: OPERATION_NAMES[source],
      amount_base,
      ruvo_commission_amount: cents(amount_base * (isOwn ? 0.005 : 0.01)),
      created_at: hoursAgo(2 + index * 7),
      paid_at: hoursAgo(1 + index * 7),
    }
  })
}

/**
 * Sorted after joining, as maria's commission, 48 hours old, belongs between those of 44 and 51
 * hours.
 */
export const seedCommissions = (): Commission[] =>
  [
    ...promotersCommissions(PEOPLE.rosa.id),
    {
      id: 'commission-maria',
      role_bucket: 'directo' as const,
      receiver_id: PEOPLE.maria.id,
      referred: { id: PEOPLE.valeria.id, username: 'valeria' },
      source: 'transfer' as const,
      level: 1,
      currency: 'fires',
      operation_type: OPERATION_NAMES.transfer,
      amount_base: 83.33,
      ruvo_commission_amount: 12.5,
      created_at: hoursAgo(48),
      paid_at: hoursAgo(47),
    },
  ].toSorted((one, other) => other.created_at.localeCompare(one.created_at))

/** These commissions as lines in their receiver's history. */
export const movementsOfCommissions = (userId: string): HistoryLine[] =>
  seedCommissions()
    .filter(({ receiver_id }) => receiver_id === userId)
    .map(({ paid_at, ruvo_commission_amount }) => [
      (Date.now() - Date.parse(paid_at)) / 3_600_000,
      'commission',
      ruvo_commission_amount,
      PAID_COMMISSIONS,
    ])
