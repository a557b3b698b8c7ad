import type { WireId } from '@/core/wire'
import { useStoreDocumentTemplates, useStorefrontDocumentTemplates } from '@/documents/queries'
import { joinTemplates } from '@/documents/triggers'

/** The forms that the store's options may open. */
export const useTillTemplates = (storeId: WireId) =>
  joinTemplates(
    useStoreDocumentTemplates(storeId).data,
    useStorefrontDocumentTemplates(storeId).data,
  )

export type TillTemplates = ReturnType<typeof useTillTemplates>
