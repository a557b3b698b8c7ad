/*
 * Maps six-digit codes to paths on this site, in a map held in the shared world. Posting a target
 * stores it or finds its existing code; that code can then be read as JSON through the router, or
 * opened at the site's root, which redirects.
 */
import { randomInt } from 'node:crypto'
import { sitePath } from '@/core/links/sitePaths'
import type { ShortLink } from '@/wallet/payoutQueries'
import type { Family } from '../server/backend.ts'
import { STORES } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'

export interface ShortLinksState {
  /** The target of each short link, by its six digits. */
  shortLinks: Map<string, ShortLink>
}

declare module '../server/world.ts' {
  interface World extends ShortLinksState {}
}

/**
 * The code 305070 is also this store's entry in offerCodes, so change both together.
 */
export const shortLinksState = (): ShortLinksState => ({
  shortLinks: new Map([
    ['204060', { target_url: `/store/${STORES.espiga.slug}/qr` }],
    [
      '305070',
      {
        target_url: `/store/${STORES.espiga.slug}?offer_id=offer-cachitos`,
        metadata: {
          type: 'gran_tarvo_offer',
          offer_id: 'offer-cachitos',
          scope: 'store',
          store_id: STORES.espiga.id,
        },
      },
    ],
  ]),
})

/** The code for a target. The same target always gets the same code. */
export function shortCodeFor({ shortLinks: links }: ShortLinksState, link: ShortLink): string {
  // Only target_url is compared, so a repeated target keeps the metadata it was first stored with.
  for (const [code, { target_url }] of links) if (target_url === link.target_url) return code
  let code
  // The upper bound is exclusive: codes run from 100000 to 999999, so none starts with a zero.
  // Drawing repeats while the code is in use.
  do code = String(randomInt(100_000, 1_000_000))
  while (links.has(code))
  links.set(code, link)
  return code
}

export const shortLinks: Family = {
  state: shortLinksState,
  routes(router, { world, app }) {
    router.post('/short-links', (req, res) => {
      const { target_url, metadata } = req.body as ShortLink
      const origin = `${req.protocol}://${req.host}`
      const path = sitePath(target_url, origin) ?? refuse(400, 'Solo enlaces de este sitio')
      res.json({ short_url: `${origin}/${shortCodeFor(world, { target_url: path, metadata })}` })
    })
    router.get('/short-links/resolve/:code', (req, res) => {
      res.json(world.shortLinks.get(req.params.code) ?? refuse(404, 'Enlace desconocido'))
    })
    app.get('/:code', (req, res, next) => {
      const link = world.shortLinks.get(req.params.code)
      // This pattern matches any one-segment path, so unknown codes must pass on to later
      // handlers.
      if (!link) return next()
      // The address names the offer's code, which a phone's own scanner doesn't pass on.
      const isOffer = link.metadata?.type === 'gran_tarvo_offer'
      // The "&" relies on an offer's target already having a query, as in
      // ?offer_id=offer-cachitos&short_code=305070.
      res.redirect(link.target_url + (isOffer ? `&short_code=${req.params.code}` : ''))
    })
  },
}
