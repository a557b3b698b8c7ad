import type { RoleBucket } from '@/admin/referralRecords'
import type { WaitingCommission } from '../server/treasury.ts'
import { userIn } from '../server/users.ts'
import type { StoredUser, World } from '../server/world.ts'

/** Somebody's percentage of a commission. */
interface Part {
  role_bucket: RoleBucket
  /** Null stands for the platform itself. */
  user: StoredUser | null
  percent: number
  /** How many invitations above the payer they are; 0 for the payer, and for people who didn't invite them. */
  level: number
}

/** How many levels of invitations share in a payment, up and down. */
const LEVELS = 5

/** The payer, the person who invited them, the person who invited that one, and so on. */
function lineAbove({ users, referrals }: World, payer: StoredUser): StoredUser[] {
  const line = [payer]
  while (line.length <= LEVELS) {
    const joining = referrals.find(({ id }) => id === line.at(-1)!.id)
    const leader = users.find(({ id }) => id === joining?.promoter_id)
    if (!leader || line.includes(leader)) break
    line.push(leader)
  }
  return line
}

/** The payer, the people whom they have invited, those invited by these, and so on. */
function crowdBelow({ users, referrals }: World, payer: StoredUser): StoredUser[] {
  const crowd = new Set([payer])
  let last = [payer]
  for (let level = 1; level <= LEVELS && last.length > 0; level++) {
    const leaders = new Set(last.map(({ id }) => id))
    const brought = new Set(
      referrals.filter(({ promoter_id }) => leaders.has(promoter_id)).map(({ id }) => id),
    )
    last = users.filter((user) => brought.has(user.id) && !crowd.has(user))
    for (const user of last) crowd.add(user)
  }
  return [...crowd]
}

/**
 * The division of a commission. A part without a receiver is left out, as the promoter's if nobody
 * invited the payer.
 */
export function partsOf(
  world: World,
  payerId: string | null,
  { split, promoter_ids }: Pick<WaitingCommission, 'split' | 'promoter_ids'>,
): Part[] {
  const payer = userIn(world, payerId)
  const above = payer ? lineAbove(world, payer) : []
  const below = payer ? crowdBelow(world, payer) : []
  const levelOf = (user: StoredUser) => Math.max(0, above.indexOf(user))
  const part = (
    role_bucket: RoleBucket,
    user: StoredUser | null | undefined,
    percent: number,
  ): Part[] =>
    user === undefined || percent <= 0
      ? []
      : [{ role_bucket, user, percent, level: user ? levelOf(user) : 0 }]
  const halfOf = (people: StoredUser[], user: StoredUser) =>
    people.includes(user) ? split.referidos_pct / 2 / people.length : 0

  return [
    ...part(
      'mavo',
      world.users.find(({ roles }) => roles.includes('mavo')),
      split.mavo_pct,
    ),
    ...part('tarvoqor', null, split.tarvoqor_pct),
    ...part(
      'ruvo',
      above.find(({ id, roles }) => promoter_ids?.includes(id) ?? roles.includes('ruvo')),
      split.ruvo_pct,
    ),
    ...part('directo', above[1], split.directo_pct),
    // Half of this part goes up the line of invitations and half down. The payer gets something of both.
    ...[...new Set([...above, ...below])].flatMap((user) =>
      part('referidos', user, halfOf(above, user) + halfOf(below, user)),
    ),
  ]
}
