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

/** Whether a store is shown to people who don't have its link. */
export const isListed = (store: StoredStore) => !store.is_hidden && takesOrders(store)

/** A product of the store, even if it was deleted since. */
export const soldProductIn = ({ products, archived = [] }: StoredStore, productId: WireId) =>
  [...products, ...archived].find(({ id }) => sameId(id, productId))

/** A store's staff with their names. People who have left are included, as past appointments name them. */
export const membersOf = (world: World, storeId: WireId) =>
  ofStore(world.staff, storeId).map((member): StoreStaffMember => {
    const { username, display_name, email } = userIn(world, member.user_id) ?? {}
    return { ...member, username, display_name, email }
  })

/** The people who work in a store now. */
export const staffIn = ({ staff }: World, storeId: WireId) =>
  ofStore(staff, storeId).filter(({ is_active }) => is_active)

/** The user ids of a store's owners. What it pays the platform counts for their promoters, whoever pays it. */
export const ownersOf = (world: World, storeId: WireId): string[] =>
  staffIn(world, storeId)
    .filter(({ role }) => role === 'owner')
    .map(({ user_id }) => user_id)

export const atTheDeskOf = (world: World, storeId: WireId): string[] =>
  staffIn(world, storeId)
    .filter(isAtTheDesk)
    .map(({ user_id }) => user_id)

/** The user ids of employees who deliver a store's orders but don't work at its desk. */
export const couriersOf = (world: World, storeId: WireId): string[] =>
  staffIn(world, storeId)
    .filter((one) => hasDeliveryManage(one) && !isAtTheDesk(one))
    .map(({ user_id }) => user_id)

/** A user's roles. Owners of a store also get `store_owner`: without it, they could only read its books. */
export const rolesOnPlatform = ({ staff }: World, { id, roles }: StoredUser): string[] =>
  staff.some((one) => one.is_active && one.role === 'owner' && one.user_id === id)
    ? [...roles, 'store_owner']
    : roles

/** A user's job in a store. People who have left have none. */
export const employmentOf = (world: World, user: Pick<StoredUser, 'id'>, storeId: WireId) =>
  staffIn(world, storeId).find(({ user_id }) => user_id === user.id)
