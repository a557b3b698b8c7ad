import { sameId } from '@/core/wire'
import { refuse } from './refusal.ts'
import { employmentOf } from './stores.ts'
import type { StoredUser, World } from './world.ts'

const LEVELS = {
  wallet: { from: 2, refusal: 'Acceso a billetera y tokens no permitido para tu nivel de tienda' },
  games: { from: 3, refusal: 'Acceso a juegos no permitido para tu nivel de tienda' },
}

/**
 * Refuses what the level of a user's home store doesn't allow. It binds only while they work there:
 * people who have left must still be able to withdraw their own Fires.
 */
export function checkStoreLevel(
  world: World,
  user: StoredUser | undefined,
  what: keyof typeof LEVELS,
): void {
  const home = world.stores.find(({ id }) => sameId(id, user?.home_store_id))
  const store_level = (user && home && employmentOf(world, user, home.id) && home.level) || 3
  const { from, refusal } = LEVELS[what]
  if (store_level < from) refuse(403, refusal, { store_level })
}
