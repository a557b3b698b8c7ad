import {
  keepPreviousData,
  type QueryClient,
  type QueryKey,
  queryOptions,
} from '@tanstack/react-query'
import { HttpFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { listOf, sameId, type WireId } from '@/core/wire'
import { OWN_JOBS } from '@/store/people/staffMemberships'
import { byNewest } from './conversations/conversations'
import type { StoreConversation, StoreConversationMessage, Thread } from './records'

const isRefused = (error: unknown) =>
  error instanceof HttpFailure && (error.status === 403 || error.status === 404)

/**
 * A thread is read at every visit, because live events extend it only while it is shown. While
 * earlier lines load, the others stay: each thread has a component of its own.
 */
const THREAD = {
  staleTime: 0,
  refetchOnMount: 'always',
  placeholderData: keepPreviousData,
} as const

/** How many lines are read at first: a conversation with a regular customer grows for years. */
export const LINES_AT_ONCE = 200

const toThread = (answer: Partial<Thread> | undefined): Thread => ({
  conversation: answer?.conversation ?? null,
  messages: listOf(answer?.messages),
})

async function readOpen(storeId: WireId, signal: AbortSignal): Promise<StoreConversation[]> {
  const { conversations } = await http.get<{ conversations?: StoreConversation[] }>(
    apiPath`/api/store/messaging/${storeId}/conversations`,
    {
      params: { type: 'customer', status: 'open' },
      signal,
      // Also read in the background, for the marks. Lists of them show their own failure.
      __suppress403Toast: true,
      isPolled: true,
    },
  )
  return listOf(conversations)
}

export const chatQueries = {
  /** Whether the user works for the store, with any rights. */
  isStaff: (storeId: string | undefined, userId: string | undefined) =>
    queryOptions({
      queryKey: [...OWN_JOBS, 'chat', storeId, userId],
      enabled: Boolean(storeId && userId),
      retry: false,
      queryFn: async ({ signal }) => {
        try {
          const staff = await http.get(apiPath`/api/store/${storeId!}/staff/me`, {
            signal,
            __suppress403Toast: true,
          })
          return Boolean(staff)
        } catch (error) {
          if (isRefused(error)) return false
          throw error
        }
      },
    }),

  /** The user's own conversation with a store. */
  ownThread: (
    storeId: string | undefined,
    userId: string | undefined,
    limit: number = LINES_AT_ONCE,
  ) =>
    queryOptions({
      ...THREAD,
      queryKey: ['store-chat', storeId, userId, limit],
      enabled: Boolean(storeId && userId),
      queryFn: async ({ signal }) =>
        toThread(
          await http.get(apiPath`/api/store/messaging/${storeId!}/customer/conversation`, {
            params: { limit },
            signal,
          }),
        ),
    }),

  /** The customers with whom a store's staff are in conversation. */
  openConversations: (storeId: string, userId: string | undefined) =>
    queryOptions({
      queryKey: ['store-conversations', storeId, userId],
      // Not kept, because the first list that is shown decides which conversation opens.
      gcTime: 0,
      enabled: Boolean(storeId && userId),
      queryFn: async ({ signal }) => (await readOpen(storeId, signal)).toSorted(byNewest),
    }),

  /** The same conversations, as tickets in the store's marketing. */
  marketingConversations: (storeId: WireId) =>
    queryOptions({
      queryKey: ['store-marketing-conversations', storeId],
      queryFn: ({ signal }) => readOpen(storeId, signal),
    }),

  customerThread: (
    storeId: string,
    conversationId: WireId,
    userId: string | undefined,
    limit: number = LINES_AT_ONCE,
  ) =>
    queryOptions({
      ...THREAD,
      queryKey: ['store-conversation', storeId, String(conversationId), userId, limit],
      queryFn: async ({ signal }) =>
        toThread(
          await http.get(
            apiPath`/api/store/messaging/${storeId}/conversations/${conversationId}/messages`,
            { params: { limit }, signal },
          ),
        ),
    }),
}

/** Applies a change to data that was read. */
export function updateRead<Data>(
  queryClient: QueryClient,
  queryKey: QueryKey,
  change: (held: Data | undefined) => Data,
): void {
  // Read again if a read is on its way, which may be older than the change, or if there was none yet.
  const needsReading =
    queryClient.isFetching({ queryKey }) > 0 || queryClient.getQueryData(queryKey) === undefined
  queryClient.setQueryData<Data>(queryKey, change)
  if (needsReading) void queryClient.invalidateQueries({ queryKey })
}

/** Adds a message that was just received or sent to the end of its thread, once. */
export const addToThread = (
  queryClient: QueryClient,
  queryKey: QueryKey,
  message: StoreConversationMessage,
  conversation?: Thread['conversation'],
) =>
  updateRead<Thread>(queryClient, queryKey, (held = { messages: [] }) => ({
    conversation: conversation ?? held.conversation,
    messages: held.messages.some(({ id }) => sameId(id, message.id))
      ? held.messages
      : [...held.messages, message],
  }))
