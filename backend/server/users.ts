import { atName, withAside } from '@/core/format'
import { refuse } from './refusal.ts'
import type { StoredUser, World } from './world.ts'

type Id = string | null | undefined

/** Nobody, if the account is gone. */
export const userIn = ({ users }: World, id: Id): StoredUser | undefined =>
  users.find((user) => user.id === id)

export const personIn = (world: World, id: Id): StoredUser =>
  userIn(world, id) ?? refuse(404, 'Usuario no encontrado')

/** "María Pérez (@maria)": anybody can take her name, and nobody her user name. Only that has an "@". */
export const fullNameOf = ({ display_name, username }: StoredUser): string =>
  display_name ? withAside(display_name.replaceAll('@', ''), atName(username)) : atName(username)
