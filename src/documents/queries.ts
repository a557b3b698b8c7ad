import { queryOptions, useQuery } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { sharedKey } from '@/core/net/queryClient'
import type { WireId } from '@/core/wire'
import type { DocumentTemplate, GeneratedDocument } from './records'

type Id = WireId | null | undefined
interface Options {
  enabled?: boolean
}

const useTemplates = (key: string, id: Id, path: string, enabled: boolean) =>
  useQuery({
    queryKey: [key, id],
    enabled: enabled && Boolean(id),
    queryFn: async ({ signal }) =>
      (await http.get<{ templates?: DocumentTemplate[] }>(path, { signal })).templates ?? [],
  })

/** The templates of one product. */
export const useProductDocumentTemplates = (productId: Id, { enabled = true }: Options = {}) =>
  useTemplates(
    'doc-templates-product',
    productId,
    apiPath`/api/documents/product/${productId ?? ''}/templates`,
    enabled,
  )

export const TEMPLATES = sharedKey('doc-templates')

/** A store's own templates, as its staff see them. */
export const storeTemplatesQuery = (
  storeId: Id,
  { activeOnly = true, includeFields = true } = {},
) =>
  queryOptions({
    queryKey: [...TEMPLATES, storeId, { activeOnly, includeFields }],
    queryFn: async ({ signal }) => {
      const answer = await http.get<{ templates?: DocumentTemplate[] }>(
        apiPath`/api/documents/store/${storeId!}/templates`,
        {
          params: { active_only: activeOnly, include_fields: includeFields },
          signal,
          __suppress403Toast: true,
        },
      )
      return answer.templates ?? []
    },
  })

export const useStoreDocumentTemplates = (
  storeId: Id,
  { enabled = true, ...which }: Options & Parameters<typeof storeTemplatesQuery>[1] = {},
) => useQuery({ ...storeTemplatesQuery(storeId, which), enabled: enabled && Boolean(storeId) })

/** The templates that any product of a store may use. */
export const useStorefrontDocumentTemplates = (storeId: Id, { enabled = true }: Options = {}) =>
  useTemplates(
    'doc-templates-storefront-store',
    storeId,
    apiPath`/api/documents/storefront/store/${storeId ?? ''}/templates`,
    enabled,
  )

/** The documents made for the items of an order. */
export const useOrderDocuments = (orderId: Id, { enabled = true }: Options = {}) =>
  useQuery({
    queryKey: ['doc-order', orderId],
    enabled: enabled && Boolean(orderId),
    queryFn: async ({ signal }) => {
      const path = apiPath`/api/documents/order/${orderId!}`
      const answer = await http.get<{ documents?: GeneratedDocument[] }>(path, { signal })
      return answer.documents ?? []
    },
    // Documents are made once the store has its money, and a guest gets no message about that.
    refetchInterval: ({ state }) =>
      state.data?.some(({ status }) => status === 'pending') && pollEvery(30_000)(),
  })

/** The documents that stores have made for the signed-in user. */
export const useMyGeneratedDocuments = ({ limit = 50, offset = 0 } = {}) =>
  useQuery({
    queryKey: ['doc-my-generated', { limit, offset }],
    queryFn: async ({ signal }) => {
      const answer = await http.get<{ documents?: GeneratedDocument[] }>(
        '/api/documents/my-generated',
        { params: { limit, offset }, signal, isPolled: true },
      )
      return answer.documents ?? []
    },
    // Documents are made once the store has its money.
    refetchInterval: pollEvery(60_000),
  })
