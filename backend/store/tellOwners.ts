import { atName, formatFires, withAside } from '@/core/format'
import { paths } from '@/core/links/paths'
import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import type { Store } from '@/store/records'
import type { Backend } from '../server/backend.ts'
import { sumOf } from '../server/money.ts'
import { ownersOf } from '../server/stores.ts'
import type { StoredUser } from '../server/world.ts'
import { deliver } from '../shell/inbox.ts'

/** What touches a store's money or who decides about it, and its owners would learn only by chance. */
export function tellOwners(
  backend: Pick<Backend, 'world' | 'emit'>,
  { id, slug }: Pick<Store, 'id' | 'slug'>,
  news: { title: string; content: string; message_type?: string },
  /** Those who did it, or are told in other words. */
  except: readonly (StoredUser | undefined)[] = [],
): void {
  for (const owner of ownersOf(backend.world, id)) {
    if (except.some((one) => one?.id === owner)) continue
    deliver(backend, owner, {
      category: 'commerce',
      message_type: 'tienda',
      metadata: { url: paths.dashboard(slug) },
      ...news,
    })
  }
}

const called = ({ display_name, username }: StoredUser) =>
  withAside(display_name || username, atName(username))

/** Whoever owns a store takes its Fires out: whom nobody else had agreed to must not have days for it. */
export function tellOfNewOwner(
  backend: Pick<Backend, 'world' | 'emit'>,
  store: Store,
  user: StoredUser,
  by?: StoredUser,
): void {
  const news = {
    title: `${store.name} tiene un dueño más`,
    content: `${called(user)} ya decide sobre su personal y sus Fuegos. Si no lo acordaron, escribe a soporte.`,
  }
  tellOwners(backend, store, news, [user, by])
}

/** Who sells their store, or leaves it, may have asked for its Fires before. */
export function tellOfWaitingWithdrawal(
  backend: Pick<Backend, 'world' | 'emit'>,
  store: Store,
  userId: string,
): void {
  const { users, redeems } = backend.world
  const user = users.find(({ id }) => id === userId)
  const asked = redeems.filter(
    (one) => one.status === 'pending' && one.user_id === userId && sameId(one.store?.id, store.id),
  )
  if (!user || asked.length === 0) return
  const fires = sumOf(asked, ({ fires_amount }) => toNumber(fires_amount))
  tellOwners(backend, store, {
    title: `${called(user)} ya no trabaja en ${store.name}`,
    content: `Antes pidió retirar ${formatFires(fires)} de la tienda, y aún no se pagan. Mira a dónde van en su billetera; si no lo acordaron, escribe a soporte.`,
  })
}
