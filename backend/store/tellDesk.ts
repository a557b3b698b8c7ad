import { paths } from '@/core/links/paths'
import type { WireId } from '@/core/wire'
import type { BackendCore } from '../server/backend.ts'
import { atTheDeskOf, storeIn } from '../server/stores.ts'
import { deliver, type NewMessage } from '../shell/inbox.ts'

/** Tells whoever runs a store's order desk, and leads them there. */
export function tellDesk(
  backend: BackendCore,
  storeId: WireId,
  { metadata, ...news }: NewMessage,
  /** Those who know, as they did it. */
  except: readonly (string | null | undefined)[] = [],
): void {
  const { world } = backend
  const url = paths.dashboard(storeIn(world, storeId).slug, 'orders')
  for (const id of atTheDeskOf(world, storeId)) {
    if (except.includes(id)) continue
    deliver(backend, id, { category: 'commerce', ...news, metadata: { url, ...metadata } })
  }
}
