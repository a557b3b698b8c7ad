import { copyLink } from '@/core/links/clipboard'
import { publicOrigin } from '@/core/links/links'
import { paths } from '@/core/links/paths'
import { logFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import type { PublicStoreSummary } from '@/store/publicStores'
import type { ShortLinkRequest } from '../records'

/** The short link to a path, or the long one when none can be made. */
async function linkFor(request: ShortLinkRequest): Promise<string> {
  const answer = await http
    .post<{ short_url?: string } | undefined>('/api/short-links', request)
    .catch((error: unknown) => {
      logFailure('Error creating short link, falling back to direct URL', error)
      return { short_url: publicOrigin() + request.target_url }
    })
  if (!answer?.short_url) throw new Error('The answer holds no link')
  return answer.short_url
}

/** Copies a link to the store. Visits through it count for the owner of the referral code. */
export async function shareStoreLink({ id, slug }: PublicStoreSummary, referralCode?: string) {
  const link = linkFor({
    target_url:
      paths.store(slug) + (referralCode ? `?ref=${encodeURIComponent(referralCode)}` : ''),
    metadata: { type: 'store_referral', store_id: id ?? null, store_slug: slug },
  })
  await copyLink(link, {
    copied: 'Link de tienda copiado',
    refused: 'No se pudo copiar el link',
    byHand: 'Copia este link de tienda:',
  })
}
