/*
 * Manages the customer tiers of a store and assigns customers to them. A customer holds the id of
 * one tier at most, while a product can list several tiers in its rules on who sees it. New and
 * changed tiers pass through checked before they are stored, and tierIn finds a tier within its
 * own store or refuses. As ids of tiers are kept in both products and customers, deleting a tier
 * also has to clear them there.
 */
import { randomUUID } from 'node:crypto'
import { sameId, type WireId } from '@/core/wire'
import { type CustomerTier, OLD_CUSTOMERS_TIER } from '@/store/people/customers'
import { hasCustomersAccess, hasSettingsManage } from '@/store/people/staffRights'
import type { Product } from '@/store/records'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { storeIn } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { customerIn, customersOf } from '../store/register.ts'

/**
 * The empty list is stored at first use, not just returned, so that a tier pushed to it is kept.
 */
const tiersOf = (world: World, storeId: WireId) => (world.customerTiers[storeId] ??= [])

/**
 * Only the store's own tiers are searched, so a tier of another store counts as not found.
 */
export const tierIn = (world: World, storeId: WireId, tierId: WireId) =>
  tiersOf(world, storeId).find(({ id }) => sameId(id, tierId)) ?? refuse(404, 'Nivel no encontrado')

/** The tier for imported customers. It is made with a store's first import. */
export function defaultTierOf(world: World, storeId: WireId): CustomerTier {
  // The tier is recognised by its name alone, which is why a system tier can't be renamed: the
  // next call would make a second one.
  const tiers = tiersOf(world, storeId)
  const known = tiers.find(({ name }) => name === OLD_CUSTOMERS_TIER)
  if (known) return known
  tiers.push({
    id: randomUUID(),
    name: OLD_CUSTOMERS_TIER,
    discount_percentage: 0,
    is_internal: true,
  })
  return tiers.at(-1)!
}

/**
 * Returns a copy and changes nothing itself, so a refused change leaves the stored tier as it was.
 */
function checked(tier: CustomerTier, tiers: CustomerTier[]): CustomerTier {
  const discount = Number(tier.discount_percentage)
  const name = tier.name.trim()
  if (!name) return refuse(400, 'El nivel necesita un nombre')
  // Written as a negation so that NaN is refused as well. A missing discount becomes NaN, so a
  // change of name has to send the discount along.
  if (!(discount >= 0 && discount <= 100))
    return refuse(400, 'El descuento debe estar entre 0 y 100')
  // The tier itself is left out, or it could not be saved under its present name.
  if (tiers.some((other) => other.id !== tier.id && other.name === name)) {
    return refuse(409, 'Ya existe un nivel con ese nombre')
  }
  return { ...tier, name }
}

/** A store's tiers of customers, and the members of each. */
export const customerTiers: Family = {
  routes(router, backend) {
    const { world } = backend

    router.get('/store/:id/customer-tiers', (req, res) => {
      backend.staffOf(req, req.params.id)
      res.json(tiersOf(world, req.params.id))
    })

    router.post('/store/:id/customer-tiers', (req, res) => {
      backend.staffOf(req, req.params.id, hasSettingsManage)
      const { name = '', discount_percentage } = req.body as Partial<CustomerTier>
      const tiers = tiersOf(world, req.params.id)
      // The check runs before the push, so a refused tier never enters the list.
      tiers.push(checked({ id: randomUUID(), name, discount_percentage }, tiers))
      res.json(tiers.at(-1))
    })

    router.patch('/store/:id/customer-tiers/:tier', (req, res) => {
      backend.staffOf(req, req.params.id, hasSettingsManage)
      const tier = tierIn(world, req.params.id, req.params.tier)
      const { name = tier.name, discount_percentage } = req.body as Partial<CustomerTier>
      if (tier.is_internal && name !== tier.name)
        return refuse(400, 'Un nivel del sistema conserva su nombre')
      // The stored object is changed in place, and only after the check has passed.
      res.json(
        Object.assign(
          tier,
          checked({ ...tier, name, discount_percentage }, tiersOf(world, req.params.id)),
        ),
      )
    })

    router.delete('/store/:id/customer-tiers/:tier', (req, res) => {
      backend.staffOf(req, req.params.id, hasSettingsManage)
      const tier = tierIn(world, req.params.id, req.params.tier)
      if (tier.is_internal) return refuse(400, 'Un nivel del sistema no se puede eliminar')
      // Finds products whose include rules all name this tier, which would be left with none. The
      // length is tested because every() is true for an empty list: without it, a product with no
      // such rules would block the deletion.
      const isForThemAlone = ({ assigned_tiers }: Product) => {
        const shownTo = (assigned_tiers ?? []).filter(({ mode }) => mode === 'include')
        return shownTo.length > 0 && shownTo.every(({ tier_id }) => sameId(tier_id, tier.id))
      }
      const { products } = storeIn(world, req.params.id)
      const left = products.find(isForThemAlone)
      // This comes before the first change, so a refused deletion leaves tiers, products and
      // customers untouched.
      if (left) {
        return refuse(409, `Solo este nivel ve ${left.name}: cambia antes a quién se muestra.`)
      }
      world.customerTiers[req.params.id] = tiersOf(world, req.params.id).filter(
        (one) => one !== tier,
      )
      // Products drop the deleted tier, so that they don't seem visible to more tiers than there are.
      for (const product of products) {
        product.assigned_tiers = product.assigned_tiers?.filter(
          ({ tier_id }) => !sameId(tier_id, tier.id),
        )
      }
      for (const customer of customersOf(world, req.params.id)) {
        if (customer.tier_id === tier.id) customer.tier_id = null
      }
      res.json({ success: true })
    })

    router.post('/store/:id/customers/bulk-tier', (req, res) => {
      backend.staffOf(req, req.params.id, hasCustomersAccess)
      const { tier_id, user_ids } = req.body as { tier_id: WireId; user_ids: WireId[] }
      // An unknown tier is refused before any customer is changed.
      const tier = tierIn(world, req.params.id, tier_id)
      const chosen = customersOf(world, req.params.id).filter(({ user_id }) =>
        user_ids.includes(user_id),
      )
      // Ids that belong to no customer of the store are passed over. The count returned also
      // includes customers who already had this tier.
      for (const customer of chosen) customer.tier_id = tier.id
      res.json({ affected: chosen.length })
    })

    router.patch('/store/:id/customers/:user/tier', (req, res) => {
      backend.staffOf(req, req.params.id, hasCustomersAccess)
      const customer =
        customerIn(world, req.params.id, req.params.user) ?? refuse(404, 'Cliente no encontrado')
      // An empty tier id takes the customer out of their tier. Otherwise the tier's own id is
      // stored, not the one sent, as deleting a tier compares the two strictly.
      customer.tier_id = req.body.tier_id ? tierIn(world, req.params.id, req.body.tier_id).id : null
      // Overwritten at each call, so a body without this field clears the customer's own discount.
      customer.discount_override_percentage = req.body.discount_override_percentage
      res.json({ success: true })
    })
  },
}
