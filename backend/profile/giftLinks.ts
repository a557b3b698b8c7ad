/*
 * Lets users claim a fixed number of Fires through a link, and lets the links' maker create and
 * list them. A stored link keeps the ids of its claimants, while the count and the status are
 * worked out from them and the clock at each use, so the two can't drift apart. A claim passes its
 * checks, records the user, moves the Fires and then leaves a message in the inbox.
 */
import { randomUUID } from 'node:crypto'
import { paths } from '@/core/links/paths'
import type { GiftLink } from '@/profile/records'
import type { GiftLinkClaimResult } from '@/public_site/records'
import type { Family } from '../server/backend.ts'
import { move } from '../server/money.ts'
import { PEOPLE } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { deliver } from '../shell/inbox.ts'

export interface StoredGiftLink extends Omit<GiftLink, 'claimed_count' | 'status'> {
  maker_id: string
  /** The ids of the users who have claimed it. */
  claimed_by: string[]
}

export interface GiftLinksState {
  giftLinks: StoredGiftLink[]
}

/**
 * Merges the field into the world's type, which lets the routes read `world.giftLinks`.
 */
declare module '../server/world.ts' {
  interface World extends GiftLinksState {}
}

const inHours = (hours: number) => new Date(Date.now() + hours * 3_600_000).toISOString()

export const giftLinksState = (): GiftLinksState => ({
  giftLinks: [
    {
      id: 'gift-link-welcome',
      link_token: 'bienvenida',
      maker_id: PEOPLE.mavo.id,
      message: '¡Qué bueno tenerte aquí!\nEl primer café va por nuestra cuenta.',
      fires_amount: 150,
      max_claims: 20,
      claimed_by: [PEOPLE.valeria.id],
      expires_at: inHours(72),
    },
  ],
})

/**
 * Being used up comes before being out of date: a link with 20 of 20 claims stays 'completed'
 * after its time has passed. Without `max_claims`, or with 0, there is no limit, and without
 * `expires_at` there is no end.
 */
function statusOf({ expires_at, max_claims, claimed_by }: StoredGiftLink) {
  if (max_claims && claimed_by.length >= max_claims) return 'completed'
  return expires_at && Date.parse(expires_at) <= Date.now() ? 'expired' : 'active'
}

/**
 * Keeps the ids of the maker and the claimants out of the reply; only their number is sent.
 */
function toWire(link: StoredGiftLink): GiftLink {
  const { maker_id: _maker, claimed_by, ...fields } = link
  return { ...fields, claimed_count: claimed_by.length, status: statusOf(link) }
}

/** Links that give Fires to people who open them. Only the platform's owner can make them. */
export const giftLinks: Family = {
  state: giftLinksState,
  routes(router, backend) {
    const { world } = backend

    router.get('/gifts/links/my', (req, res) => {
      const { id } = backend.mavoOf(req)
      res.json({ links: world.giftLinks.filter(({ maker_id }) => maker_id === id).map(toWire) })
    })
    router.post('/gifts/links', (req, res) => {
      const maker = backend.mavoOf(req)
      const [fires, people] = [Number(req.body.fires_per_user), Number(req.body.max_claims)]
      // The negated form also refuses NaN, which `Number` gives for a missing field or for text. A
      // fraction passes and is rounded down later: 2.7 people become 2.
      if (!(fires > 0 && people >= 1)) return refuse(400, 'Indica los fuegos y las personas')
      const link: StoredGiftLink = {
        id: randomUUID(),
        link_token: randomUUID(),
        maker_id: maker.id,
        message: String(req.body.message ?? ''),
        fires_amount: fires,
        max_claims: Math.floor(people),
        claimed_by: [],
        expires_at: inHours(Number(req.body.expires_hours) || 72),
      }
      // The newest link goes first, and the list route keeps that order.
      world.giftLinks.unshift(link)
      res.json({ gift: toWire(link) })
    })
    router.post('/gifts/links/claim', (req, res) => {
      const user = backend.userOf(req)
      const link = world.giftLinks.find(({ link_token }) => link_token === req.body.token)
      if (!link) return refuse(404, 'Este link de regalo no existe')
      // Stands before the status checks, so a person who has the gift is told so even when the
      // link has since run out or expired.
      if (link.claimed_by.includes(user.id)) {
        return refuse(409, 'Ya reclamaste este regalo: está en tu cuenta')
      }
      if (statusOf(link) === 'completed') return refuse(410, 'Este regalo ya se agotó')
      if (statusOf(link) === 'expired') return refuse(410, 'Este link de regalo ya venció')
      // The maker can try the link without using up a gift.
      if (link.maker_id === user.id) {
        return refuse(409, 'Tu link de regalo funciona. Ya puedes enviarlo')
      }
      const { fires_amount, message } = link
      // Nothing is awaited between the checks and this line, so two requests in one process can't
      // both take the last place. Recording the user is also what stops a second payment.
      link.claimed_by.push(user.id)
      move(world, user, 'fires', fires_amount, 'admin_grant', 'Link de regalo')
      deliver(backend, user.id, {
        title: `Recibiste un regalo de ${fires_amount} fuegos`,
        content: message || 'Ya está en tu billetera.',
        category: 'system',
        message_type: 'regalo',
        metadata: { url: paths.wallet({ tab: 'fires' }) },
      })
      res.json({
        fires_received: fires_amount,
        coins_received: 0,
        gift: { message },
      } satisfies GiftLinkClaimResult)
    })
  },
}
