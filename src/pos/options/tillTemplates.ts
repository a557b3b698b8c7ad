import { statusOf } from '@/core/net/failures'
import type { WireId } from '@/core/wire'
import { useStoreDocumentTemplates, useStorefrontDocumentTemplates } from '@/documents/queries'
import { joinTemplates } from '@/documents/triggers'

/** The forms that the store's options may open. A till stands open for days: each use reads anew. */
export function useTillTemplates(storeId: WireId, { enabled = true } = {}) {
  const own = useStoreDocumentTemplates(storeId, { enabled })
  const shared = useStorefrontDocumentTemplates(storeId, { enabled })
  return {
    templates: joinTemplates(own.data, shared.data),
    /** What a cashier may not read stands in the way of no sale. */
    isUnread: [own, shared].some(({ data, error }) => !data && statusOf(error) !== 403),
    readAgain: () => void Promise.all([own.refetch(), shared.refetch()]),
  }
}
