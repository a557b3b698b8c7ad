import { statusOf } from '@/core/net/failures'
import type { WireId } from '@/core/wire'
import { useStoreDocumentTemplates, useStorefrontDocumentTemplates } from '@/documents/queries'
import { joinTemplates } from '@/documents/triggers'

/**
 * The forms that the store's options may open. Each use reads them anew, because a till stays open for days.
 */
export function useTillTemplates(storeId: WireId, { enabled = true } = {}) {
  const own = useStoreDocumentTemplates(storeId, { enabled })
  const shared = useStorefrontDocumentTemplates(storeId, { enabled })
  return {
    templates: joinTemplates(own.data, shared.data),
    /** Whether forms are missing that the cashier may read. Others must not hold up a sale. */
    isUnread: [own, shared].some(({ data, error }) => !data && statusOf(error) !== 403),
    readAgain: () => void Promise.all([own.refetch(), shared.refetch()]),
  }
}
