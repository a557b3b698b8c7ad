import { atName, withAside } from '@/core/format'
import { refuse } from './refusal.ts'
import type { StoredUser, World } from './world.ts'

type Id = string | null | undefined

/** Undefined if the account was deleted. */
export const userIn = ({ users }: World, id: Id): StoredUser | undefined =>
  users.find((user) => user.id === id)

export const personIn = (world: World, id: Id): StoredUser =>
  userIn(world, id) ?? refuse(404, 'Usuario no encontrado')

/**
 * "María Pérez (@maria)": a name can be copied, the user name can't. An "@" in the name itself is
 * left out.
 */
export const fullNameOf = ({ display_name, username }: StoredUser): string =>
  display_name ? withAside(display_name.replaceAll('@', ''), atName(username)) : atName(username)
