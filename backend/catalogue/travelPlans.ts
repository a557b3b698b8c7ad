import { randomUUID } from 'node:crypto'
import type { Product, TravelPlan } from '@/store/records'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { managedProduct } from './products.ts'

const PLAN = '/store/product/:pid/travel-plan'

const planOf = (product: Product): TravelPlan =>
  product.travel_plan_details ?? refuse(404, 'Plan de viaje no encontrado')

function attach(product: Product, { id, booked_count }: TravelPlan, body: TravelPlan): TravelPlan {
  if (!body.destination?.trim()) return refuse(400, 'El destino es obligatorio')
  product.service_subtype = 'travel_plan'
  return (product.travel_plan_details = { ...body, id, booked_count })
}

export const travelPlans: Family = {
  routes(router, backend) {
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
      res.json(attach(product, { id: randomUUID(), booked_count: 0 }, req.body as TravelPlan))
    })
    router.put(PLAN, (req, res) => {
      const { product } = managedProduct(backend, req, req.params.pid)
      res.json(attach(product, planOf(product), req.body as TravelPlan))
    })
    router.delete(PLAN, (req, res) => {
      const { product } = managedProduct(backend, req, req.params.pid)
      planOf(product)
      Object.assign(product, { service_subtype: null, travel_plan_details: null })
      res.json({ success: true })
    })
  },
}
