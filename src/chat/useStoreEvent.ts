import type { ReadKey } from '@/core/net/queryClient'
import { useSocketEvent, useSocketRoom } from '@/core/net/socket'
import { sameId, type WireId } from '@/core/wire'
import type { StoreConversationEvents } from './records'

/** Listens to one kind of live event of one store's conversations. */
export function useStoreEvent<Name extends keyof StoreConversationEvents>(
  storeId: WireId | undefined,
  name: Name,
  handler: (event: StoreConversationEvents[Name]) => void,
  refreshes?: ReadKey[],
): void {
  useSocketEvent(
    name,
    (event: StoreConversationEvents[Name] | null) => {
      if (event && sameId(event.store_id, storeId)) handler(event)
    },
    refreshes,
  )
}

/**
 * Keeps the user in a store's staff room, where all of these events arrive. `refreshes` are
 * read again after a lost connection.
 */
export const useStaffRoom = (storeId: string, refreshes: [ReadKey, ...ReadKey[]]): void =>
  useSocketRoom(
    storeId ? ['store:join_staff_room', { storeId }] : null,
    ['store:leave_staff_room', { storeId }],
    refreshes,
  )
