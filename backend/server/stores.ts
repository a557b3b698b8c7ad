import { sameId, type WireId } from '@/core/wire'
import { hasDeliveryManage, isAtTheDesk } from '@/store/people/staffRights'
import type { StoreStaffMember } from '@/store/records'
import { takesOrders } from '@/store/storeTraits'
import { refuse } from './refusal.ts'
import { userIn } from './users.ts'
import type { StoredStore, StoredUser, World } from './world.ts'

export const storeIn = ({ stores }: World, id: WireId): StoredStore =>
  stores.find((store) => sameId(store.id, id)) ?? refuse(404, 'Tienda no encontrada')

export const ofStore = <Row extends { store_id: WireId }>(rows: readonly Row[], storeId: WireId) =>
  rows.filter(({ store_id }) => sameId(store_id, storeId))

/** Whether people come upon it who don't have its link. */
export const isListed = (store: StoredStore) => !store.is_hidden && takesOrders(store)

/** A product of the store, also one that it has deleted since. */
export const soldProductIn = ({ products, archived = [] }: StoredStore, productId: WireId) =>
  [...products, ...archived].find(({ id }) => sameId(id, productId))

/** A store's staff, with their names. Who has left is still among them: hours were sold with them. */
export const membersOf = (world: World, storeId: WireId) =>
  ofStore(world.staff, storeId).map((member): StoreStaffMember => {
    const { username, display_name, email } = userIn(world, member.user_id) ?? {}
    return { ...member, username, display_name, email }
  })

/** Who works in a store today. */
export const staffIn = ({ staff }: World, storeId: WireId) =>
  ofStore(staff, storeId).filter(({ is_active }) => is_active)

/** Whoever brought them to the platform shares in what their store pays, whoever presses the button. */
export const ownersOf = (world: World, storeId: WireId): string[] =>
  staffIn(world, storeId)
    .filter(({ role }) => role === 'owner')
    .map(({ user_id }) => user_id)

export const atTheDeskOf = (world: World, storeId: WireId): string[] =>
  staffIn(world, storeId)
    .filter(isAtTheDesk)
    .map(({ user_id }) => user_id)

/** Employees who bring its orders, and don't see them at the desk. */
export const couriersOf = (world: World, storeId: WireId): string[] =>
  staffIn(world, storeId)
    .filter((one) => hasDeliveryManage(one) && !isAtTheDesk(one))
    .map(({ user_id }) => user_id)

/** Who owns a store has a role on the platform too: without it, they could only read its books. */
export const rolesOnPlatform = ({ staff }: World, { id, roles }: StoredUser): string[] =>
  staff.some((one) => one.is_active && one.role === 'owner' && one.user_id === id)
    ? [...roles, 'store_owner']
    : roles

/** A user's place on a store's staff; a dismissed member has none. */
export const employmentOf = (world: World, user: Pick<StoredUser, 'id'>, storeId: WireId) =>
  staffIn(world, storeId).find(({ user_id }) => user_id === user.id)
