/*
 * Keeps track of who invited whom and shows people what they have earned by it. A new account
 * becomes a referral through an invitation token or another user's code. Reports start from the
 * commissions that earnedByReferring derives from the world, narrowed to one receiver, and then
 * sum, group or page them. A commission whose referred is null counts as base; one with a person
 * counts as referral. The row dates rely on the commissions being newest first.
 */
import { randomUUID } from 'node:crypto'
import { groupsOf } from '@/core/groups'
import type {
  ChainCommissionRow,
  RuvoCommissionSummary,
  RuvoOperation,
  RuvoReferral,
} from '@/wallet/promoterRecords'
import type { Backend, Family } from '../server/backend.ts'
import { sumOf } from '../server/money.ts'
import { pageOf } from '../server/pages.ts'
import { PEOPLE } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import type { StoredUser, World } from '../server/world.ts'
import { type Commission, countOperations, earnedByReferring } from './earned.ts'
import { seedCommissions, seedReferrals } from './promoterSeed.ts'

export interface PromoterState {
  /** Promoters' ids, by the token in their invitation link. */
  invitations: Map<string, string>
  /** All invited users and who invited them, newest first. */
  referrals: (RuvoReferral & { promoter_id: string })[]
  /** Newest first. */
  commissions: Commission[]
}

/**
 * Adds these collections to the World type, as the functions below reach them through world.
 */
declare module '../server/world.ts' {
  interface World extends PromoterState {}
}

/**
 * The seeded referrals form a chain: rosa invited maria, and maria invited valeria.
 */
export const promoterState = (): PromoterState => ({
  invitations: new Map([['rosa-invita', PEOPLE.rosa.id]]),
  referrals: [
    ...seedReferrals(PEOPLE.rosa.id),
    {
      promoter_id: PEOPLE.rosa.id,
      id: PEOPLE.maria.id,
      username: 'maria',
      created_at: '2025-03-01T12:00:00Z',
    },
    {
      promoter_id: PEOPLE.maria.id,
      id: PEOPLE.valeria.id,
      username: 'valeria',
      created_at: '2025-06-14T12:00:00Z',
    },
  ],
  commissions: seedCommissions(),
})

/** The invitation in the body of a call that may create an account. */
export interface Invitation {
  /**
   * The token from a promoter's link, a key of world.invitations.
   */
  ruvoToken?: string
  /**
   * Another user's my_referrer_code, used only if the token leads to nobody.
   */
  ref?: string | null
}

/** Records who invited a new user. Unknown tokens and codes are ignored. */
export function joinThroughInvitation(
  world: World,
  { ruvoToken, ref }: Invitation,
  user: StoredUser,
): void {
  // The token wins over the code. The new user may already be in the list, so they are skipped,
  // lest they count as their own inviter. Without the check of ref, a missing code would match a
  // user who has none.
  const promoterId =
    world.invitations.get(String(ruvoToken)) ??
    world.users.find((known) => known !== user && ref && known.my_referrer_code === ref)?.id
  if (!promoterId) return
  // Only the id and name are copied, so the referral holds nothing else of the account. It goes to
  // the front to keep the newest first.
  const { id, username } = user
  const created_at = new Date().toISOString()
  world.referrals.unshift({ promoter_id: promoterId, id, username, created_at })
}

const earnedThrough = (commissions: Commission[]) =>
  sumOf(commissions, ({ ruvo_commission_amount }) => ruvo_commission_amount)

/**
 * The base and referral sums split the total without overlap, as referred is either null or a
 * person.
 */
function summarize(commissions: Commission[]): RuvoCommissionSummary {
  const types = groupsOf(commissions, ({ operation_type }) => operation_type)
  return {
    summary: {
      total_ruvo_commission: earnedThrough(commissions),
      total_ruvo_base: earnedThrough(commissions.filter(({ referred }) => !referred)),
      total_ruvo_referral: earnedThrough(commissions.filter(({ referred }) => referred)),
      operations: countOperations(commissions),
    },
    byType: types.map(([operation_type, ofType]) => ({
      operation_type,
      total_ruvo_commission: earnedThrough(ofType),
    })),
  }
}

function chainOf(commissions: Commission[]): ChainCommissionRow[] {
  // The joined key gives one row for each combination of person, source, level and currency.
  // Somebody with transfers at level 1 in two currencies gets two rows. Base commissions are left
  // out, as they have no person to show.
  const groups = groupsOf(
    commissions.filter(({ referred }) => referred),
    ({ referred, source, level, currency }) => [referred!.id, source, level, currency].join(),
  )
  return groups.map(([, group]) => {
    // A group exists only because something fell into it, so its first item is there. As the
    // newest, it also supplies last_at.
    const { referred, source, level, currency, created_at } = group[0]!
    return {
      referred_id: referred!.id,
      referred_username: referred!.username,
      source,
      level,
      currency,
      operations_count: countOperations(group),
      total_amount: earnedThrough(group),
      last_at: created_at,
    }
  })
}

export const promoter: Family = {
  state: promoterState,
  routes(router, backend) {
    const { world } = backend
    // Gives the signed-in user or refuses, so the routes that use it need no check of the role
    // themselves.
    const promoterOf = (req: Parameters<Backend['userOf']>[0]) => {
      const user = backend.userOf(req)
      return user.roles.includes('ruvo') ? user : refuse(403, 'Solo para promotores')
    }
    const commissionsOf = ({ id }: StoredUser) =>
      earnedByReferring(world).filter(({ receiver_id }) => receiver_id === id)

    router.get('/commissions/ruvo/me/summary', (req, res) => {
      res.json(summarize(commissionsOf(promoterOf(req))))
    })
    router.get('/commissions/ruvo/me/referrals', (req, res) => {
      const { id } = promoterOf(req)
      const referrals = world.referrals.filter(({ promoter_id }) => promoter_id === id)
      res.json({ referrals: pageOf(referrals, req.query) } satisfies { referrals: RuvoReferral[] })
    })
    router.get('/commissions/ruvo/me/operations', (req, res) => {
      res.json({ operations: pageOf(commissionsOf(promoterOf(req)), req.query) } satisfies {
        operations: RuvoOperation[]
      })
    })
    router.post('/commissions/ruvo/me/link', (req, res) => {
      const { id } = promoterOf(req)
      // Asking again gives the same link, as a known token is reused; links that were already
      // shared keep working. Only somebody without a token gets a new one.
      const known = [...world.invitations].find(([, promoterId]) => promoterId === id)?.[0]
      const token = known ?? randomUUID()
      world.invitations.set(token, id)
      res.json({ inviteUrl: `http://${req.get('host')}/registerqor23?ruvo=${token}` })
    })
    router.get('/referrals/commissions/chain', (req, res) => {
      const { source, level } = req.query
      // A filter that is left out lets each row through. Query values are text, so the level is
      // compared as text.
      const rows = chainOf(commissionsOf(backend.userOf(req))).filter(
        (row) => (!source || row.source === source) && (!level || String(row.level) === level),
      )
      // The total counts the filtered rows before paging, so that a client can tell how many there
      // are beyond this page.
      res.json({ rows: pageOf(rows, req.query), total: rows.length } satisfies {
        rows: ChainCommissionRow[]
        total: number
      })
    })
  },
}
