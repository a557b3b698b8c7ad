import { formatFires } from '@/core/format'
import { paths } from '@/core/links/paths'
import type { BackendCore } from '../server/backend.ts'
import type { StoredUser } from '../server/world.ts'
import { deliver } from '../shell/inbox.ts'

/** Of Fires that a store gives somebody: their wallet alone shows it, which they don't watch. */
export function tellPaid(
  backend: BackendCore,
  { id }: StoredUser,
  amount: number,
  why: string,
): void {
  deliver(backend, id, {
    title: `Recibiste ${formatFires(amount)}`,
    content: `${why}. Ya están en tu billetera.`,
    category: 'commerce',
    message_type: 'fuegos recibidos',
    metadata: { url: paths.wallet({ tab: 'fires' }) },
  })
}
