import { copyLink } from '@/core/links/clipboard'
import { publicOrigin } from '@/core/links/links'
import { paths } from '@/core/links/paths'
import { logFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import type { PublicStoreSummary } from '@/store/publicStores'
import { toast } from '@/ui/overlays/toast'
import type { ShortLinkRequest } from '../records'

const NOT_COPIED = 'No se pudo copiar el link'

/** The short link of a path; when none can be made, the long one leads there just as well. */
async function linkFor(request: ShortLinkRequest): Promise<string | undefined> {
  try {
    const answer = await http.post<{ short_url?: string } | undefined>('/api/short-links', request)
    return answer?.short_url
  } catch (error) {
    logFailure('Error creating short link, falling back to direct URL', error)
    return publicOrigin() + request.target_url
  }
}

/** Copies a link to the store that counts for the owner of the referral code. */
export async function shareStoreLink({ id, slug }: PublicStoreSummary, referralCode?: string) {
  const link = await linkFor({
    target_url:
      paths.store(slug) + (referralCode ? `?ref=${encodeURIComponent(referralCode)}` : ''),
    metadata: { type: 'store_referral', store_id: id ?? null, store_slug: slug },
  })
  if (!link) return void toast.error(NOT_COPIED)
  await copyLink(link, {
    copied: 'Link de tienda copiado',
    refused: NOT_COPIED,
    byHand: 'Copia este link de tienda:',
  })
}
