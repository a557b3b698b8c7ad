import { randomUUID } from 'node:crypto'
import { bookingOf } from '@/store/products/trips'
import type { Product, TravelPlan } from '@/store/records'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import type { World } from '../server/world.ts'
import { isPast } from '../store/onSale.ts'
import { checkNobodyTravels, managedProduct } from './products.ts'

const PLAN = '/store/product/:pid/travel-plan'

const planOf = (product: Product): TravelPlan =>
  product.travel_plan_details ?? refuse(404, 'Plan de viaje no encontrado')

const newTrip = (): TravelPlan => ({ id: randomUUID(), booked_count: 0 })

/** Travellers read on their own orders where and when they leave. */
function tellTravellers({ orders }: World, plan: TravelPlan): void {
  const { metadata } = bookingOf(plan, [])
  for (const { travel_booking: booking } of orders.flatMap(({ items }) => items)) {
    if (booking && booking.metadata.plan_id === plan.id) booking.metadata = metadata
  }
}

function attach(world: World, product: Product, before: TravelPlan, body: TravelPlan): TravelPlan {
  if (!body.destination?.trim()) return refuse(400, 'El destino es obligatorio')
  const hasLeft = isPast(before.departure_at)
  // Another departure is then another trip, on which nobody has a seat yet.
  const { id, booked_count } = hasLeft && !isPast(body.departure_at) ? newTrip() : before
  if (!hasLeft) tellTravellers(world, { ...body, id })
  product.service_subtype = 'travel_plan'
  return (product.travel_plan_details = { ...body, id, booked_count })
}

export const travelPlans: Family = {
  routes(router, backend) {
    const { world } = backend
    router.get('/store/:id/travel-plans', (req, res) => {
      backend.staffOf(req, req.params.id)
      const plans = backend
        .storeOf(req.params.id)
        .products.flatMap(({ id, name, travel_plan_details: plan }) =>
          plan ? [{ ...plan, product_id: id, product_name: name }] : [],
        )
      res.json(plans satisfies TravelPlan[])
    })
    router.post(PLAN, (req, res) => {
      const { product } = managedProduct(backend, req, req.params.pid)
      if (product.product_type !== 'service') return refuse(400, 'El producto no es un servicio')
      if (product.travel_plan_details) return refuse(409, 'Este producto ya tiene un plan de viaje')
      res.json(attach(world, product, newTrip(), req.body as TravelPlan))
    })
    router.put(PLAN, (req, res) => {
      const { product } = managedProduct(backend, req, req.params.pid)
      res.json(attach(world, product, planOf(product), req.body as TravelPlan))
    })
    router.delete(PLAN, (req, res) => {
      const { product } = managedProduct(backend, req, req.params.pid)
      checkNobodyTravels(product.name, planOf(product))
      Object.assign(product, { service_subtype: null, travel_plan_details: null })
      res.json({ success: true })
    })
  },
}
