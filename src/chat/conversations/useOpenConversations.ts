/*
 * Reads a store's open conversations into the query cache and lets socket events change that same
 * cached list, so live news and a new read meet in one place. The selection is held only as an id,
 * and its conversation is looked up in the list at each render. News is merged into the list,
 * while a closed or archived conversation leaves both the list and the selection.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useAuth } from '@/core/session/session'
import { sameId, type WireId } from '@/core/wire'
import { chatQueries, updateRead } from '../queries'
import type { StoreConversation } from '../records'
import { useStaffRoom, useStoreEvent } from '../useStoreEvent'
import { mergeConversation } from './conversations'

/** A store's open conversations, kept current, and the selected one. */
export function useOpenConversations(storeId: string, initialId: WireId | undefined) {
  const { user } = useAuth()
  const queryClient = useQueryClient()
  const { queryKey, ...query } = chatQueries.openConversations(storeId, user?.id)
  const read = useQuery({ queryKey, ...query })
  const { data } = read
  /** Undefined before the first choice; null once the selected conversation was closed. */
  const [selectedId, select] = useState<WireId | null | undefined>(initialId)
  const selected = data?.find(({ id }) => sameId(id, selectedId))
  // Setting state while rendering is safe from a loop here: the new id is either the first one in
  // the list or null, and both make this condition false in the next pass.
  if (data && !selected && selectedId !== null) {
    // After a conversation was closed none is selected, so that nobody writes to the wrong customer.
    select(selectedId === undefined ? (data[0]?.id ?? null) : null)
  }

  const update = (change: (held: StoreConversation[]) => StoreConversation[]) =>
    updateRead<StoreConversation[]>(queryClient, queryKey, (held = []) => change(held))
  const merge = (news: StoreConversation | undefined) => {
    if (!news?.id) return
    update((held) => mergeConversation(held, news))
    // Fills only an empty selection, so news from another customer doesn't replace the
    // conversation being answered. With an initial id, news never selects anything.
    if (initialId === undefined) select((current) => current ?? news.id)
  }

  useStaffRoom(storeId, [queryKey])
  useStoreEvent(storeId, 'store:conversation:customer-message', (event) =>
    merge(event.conversation),
  )
  useStoreEvent(storeId, 'store:conversation:staff-message', (event) => merge(event.conversation))
  useStoreEvent(storeId, 'store:conversation:accepted', (event) => merge(event.conversation))
  useStoreEvent(storeId, 'store:conversation:status-updated', (event) => {
    if (event.status !== 'closed' && event.status !== 'archived') {
      merge(event.conversation)
      return
    }
    // Null, not undefined: with undefined, the next render would select the first conversation in
    // the list.
    select((current) => (sameId(current, event.conversation_id) ? null : current))
    update((held) => held.filter(({ id }) => !sameId(id, event.conversation_id)))
  })

  return {
    conversations: data ?? [],
    read,
    selected,
    select,
    merge,
    reload: () => void queryClient.invalidateQueries({ queryKey }),
  }
}
