import { sameId, type WireId } from '@/core/wire'
import { hasDeliveryManage, isAtTheDesk } from '@/store/people/staffRights'
import type { StoreStaffMember } from '@/store/records'
import { takesOrders } from '@/store/storeTraits'
import { refuse } from './refusal.ts'
import type { StoredStore, StoredUser, World } from './world.ts'

export const storeIn = ({ stores }: World, id: WireId): StoredStore =>
  stores.find((store) => sameId(store.id, id)) ?? refuse(404, 'Tienda no encontrada')

/** Whether people come upon it who don't have its link. */
export const isListed = (store: StoredStore) => !store.is_hidden && takesOrders(store)

/** A product of the store, also one that it has deleted since. */
export const soldProductIn = ({ products, archived = [] }: StoredStore, productId: WireId) =>
  [...products, ...archived].find(({ id }) => sameId(id, productId))

/** A store's staff, with their names. Who has left is still among them: hours were sold with them. */
export const membersOf = (world: World, storeId: WireId) =>
  world.staff
    .filter(({ store_id }) => sameId(store_id, storeId))
    .map((member): StoreStaffMember => {
      const { username, display_name, email } =
        world.users.find(({ id }) => id === member.user_id) ?? {}
      return { ...member, username, display_name, email }
    })

/** Whoever brought them to the platform shares in what their store pays, whoever presses the button. */
export const ownersOf = ({ staff }: World, storeId: WireId): string[] =>
  staff
    .filter((one) => one.is_active && one.role === 'owner' && sameId(one.store_id, storeId))
    .map(({ user_id }) => user_id)

export const atTheDeskOf = ({ staff }: World, storeId: WireId): string[] =>
  staff
    .filter((one) => one.is_active && sameId(one.store_id, storeId))
    .filter(isAtTheDesk)
    .map(({ user_id }) => user_id)

/** Employees who bring its orders, and don't see them at the desk. */
export const couriersOf = ({ staff }: World, storeId: WireId): string[] =>
  staff
    .filter((one) => one.is_active && sameId(one.store_id, storeId))
    .filter((one) => hasDeliveryManage(one) && !isAtTheDesk(one))
    .map(({ user_id }) => user_id)

/** Who owns a store has a role on the platform too: without it, they could only read its books. */
export const rolesOnPlatform = ({ staff }: World, { id, roles }: StoredUser): string[] =>
  staff.some((one) => one.is_active && one.role === 'owner' && one.user_id === id)
    ? [...roles, 'store_owner']
    : roles

/** A user's place on a store's staff; a dismissed member has none. */
export const employmentOf = ({ staff }: World, user: Pick<StoredUser, 'id'>, storeId: WireId) =>
  staff.find(
    ({ store_id, user_id, is_active }) =>
      is_active && sameId(store_id, storeId) && user_id === user.id,
  )
