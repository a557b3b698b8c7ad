/*
 * Shows an account who invited it, whom it invited and what it earned from them, and lets it greet
 * its inviter once in 24 hours. Both routes find the inviter through the same lookup in
 * world.referrals and read the shared list of taps through the same sliding window. The POST route
 * adds to that list, and the summary counts from it. Old taps are not removed here; they just stop
 * matching the window.
 */
import type { ReferralSummary, ReferredPerson } from '@/profile/records'
import type { Family } from '../server/backend.ts'
import { cents } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { userIn } from '../server/users.ts'
import { earnedByReferring } from '../wallet/earned.ts'

export interface ReferralsState {
  /** Greetings from invited users to the person who invited them; `at` is in ms. */
  taps: { from: string; to: string; at: number }[]
}

/**
 * Adds the taps to the shared World type, so that world.taps type-checks in the routes.
 */
declare module '../server/world.ts' {
  interface World extends ReferralsState {}
}

export const referralsState = (): ReferralsState => ({ taps: [] })

const DAY = 86_400_000

export const referrals: Family = {
  state: referralsState,
  routes(router, backend) {
    const { world } = backend
    const recentTaps = () => world.taps.filter(({ at }) => at > Date.now() - DAY)
    const leaderOf = (userId: string) => {
      const joining = world.referrals.find(({ id }) => id === userId)
      return userIn(world, joining?.promoter_id)
    }
    // Picks four fields by name, so that passing a whole user record, as for the leader, puts
    // nothing else into the response.
    const personOf = ({ id, username, created_at }: ReferredPerson): ReferredPerson => {
      const display_name = userIn(world, id)?.display_name
      return { id, username, display_name, created_at }
    }

    router.get('/referrals/me', (req, res) => {
      const { id, my_referrer_code } = backend.userOf(req)
      const leader = leaderOf(id)
      const totals = new Map<string, number>()
      for (const { receiver_id, currency, ruvo_commission_amount } of earnedByReferring(world)) {
        if (receiver_id !== id) continue
        // Keeps one sum per currency, as amounts in different currencies cannot be added. The
        // first amount starts from 0.
        totals.set(currency, cents((totals.get(currency) ?? 0) + ruvo_commission_amount))
      }
      res.json({
        user: { referrals_enabled: true },
        referrer: leader ? personOf(leader) : null,
        referrals: world.referrals.filter(({ promoter_id }) => promoter_id === id).map(personOf),
        commissions: [...totals].map(([currency, total]) => ({ currency, total })),
        taps_last_24h: {
          sent: recentTaps().filter(({ from }) => from === id).length,
          received: recentTaps().filter(({ to }) => to === id).length,
        },
        referral_link: `http://${req.get('host')}/registerqor23?ref=${my_referrer_code}`,
      } satisfies ReferralSummary)
    })

    router.post('/referrals/tap', (req, res) => {
      const { id } = backend.userOf(req)
      const leader = leaderOf(id)
      // The target in the body chooses nobody: it only has to match the caller's own leader.
      if (!leader || leader.id !== req.body.target_user_id) {
        return refuse(400, 'Solo puedes enviar un tap a tu líder')
      }
      const last = recentTaps().find(({ from }) => from === id)
      if (last) {
        // The wait runs from the last tap, not from midnight: after a tap at 15:00, the next is
        // accepted from 15:00 the following day.
        const next_available_at = new Date(last.at + DAY).toISOString()
        return refuse(429, 'Ya enviaste tu tap de hoy', { next_available_at })
      }
      world.taps.push({ from: id, to: leader.id, at: Date.now() })
      res.json({ success: true })
    })
  },
}
