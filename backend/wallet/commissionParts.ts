import type { RoleBucket } from '@/admin/referralRecords'
import type { WaitingCommission } from '../server/treasury.ts'
import { userIn } from '../server/users.ts'
import type { StoredUser, World } from '../server/world.ts'

/** Who gets how many percent of a commission. */
interface Part {
  role_bucket: RoleBucket
  /** Null: the platform itself. */
  user: StoredUser | null
  percent: number
  /** How far above the payer; 0 for the payer, and for all who didn't bring them. */
  level: number
}

/** So far up and down the chain people share in what somebody pays. */
const LEVELS = 5

/** Somebody, who brought them, who brought that one … */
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

/** Somebody, and all whom they and their people brought. */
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

/** A part that finds nobody is left out: a payer whom nobody brought has no promoter. */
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
    // Half of the pot goes up the chain and half down; the payer has a part in both.
    ...[...new Set([...above, ...below])].flatMap((user) =>
      part('referidos', user, halfOf(above, user) + halfOf(below, user)),
    ),
  ]
}
