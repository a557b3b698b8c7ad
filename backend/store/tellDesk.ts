import { paths } from '@/core/links/paths'
import type { WireId } from '@/core/wire'
import type { BackendCore } from '../server/backend.ts'
import { atTheDeskOf, storeIn } from '../server/stores.ts'
import { deliver, type NewMessage } from '../shell/inbox.ts'

/** Sends a message to all at a store's order desk, with a link to it. */
export function tellDesk(
  backend: BackendCore,
  storeId: WireId,
  { metadata, ...news }: NewMessage,
  /** People who know already, as they did it themselves. */
  except: readonly (string | null | undefined)[] = [],
): void {
  const { world } = backend
  const url = paths.dashboard(storeIn(world, storeId).slug, 'orders')
  for (const id of atTheDeskOf(world, storeId)) {
    if (except.includes(id)) continue
    deliver(backend, id, { category: 'commerce', ...news, metadata: { url, ...metadata } })
  }
}
