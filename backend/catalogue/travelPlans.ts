import type { TravelPlanChange } from '@/catalogue/records'
import { countOf, formatInvoiceNumber } from '@/core/format'
import { plainText } from '@/core/search'
import { doneWith } from '@/core/writes/doneWith'
import { isCancelled } from '@/store/orders/orderStatus'
import { bookingOf } from '@/store/products/trips'
import type { Product, TravelPlan } from '@/store/records'
import type { Backend, Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { storeInstantOf, storeMomentOf } from '../server/storeDays.ts'
import type { StoredUser } from '../server/world.ts'
import { callsTo, deliver, ifSoon, noteSettled } from '../shell/inbox.ts'
import { isPast } from '../store/onSale.ts'
import { checkNobodyTravels, managedProduct, newTrip } from './products.ts'

const PLAN = '/store/product/:pid/travel-plan'

const planOf = (product: Product): TravelPlan =>
  product.travel_plan_details ?? refuse(404, 'Plan de viaje no encontrado')

/** A moment in whole minutes, as the form sends it: saving another field must not count as a new time. */
const minuteOf = (moment: string | null | undefined) =>
  storeInstantOf(moment)?.replace(/:[\d.]+Z$/, ':00Z')

/**
 * Tells travellers of a new departure, destination, meeting point or return: they don't look at
 * their order again before the day.
 */
function tellTravellers(
  backend: Backend,
  before: TravelPlan,
  plan: TravelPlan,
  by: StoredUser,
): void {
  const unreached: string[] = []
  const { metadata } = bookingOf(plan, [])
  const departureOf = ({ departure_at }: TravelPlan) => minuteOf(departure_at)
  const departure = departureOf(plan)
  const leadsElsewhereThan = (known = '') => plainText(plan.destination ?? '') !== plainText(known)
  const meetingPoint = plan.meeting_point?.trim()
  const isElsewhere = Boolean(meetingPoint) && meetingPoint !== before.meeting_point?.trim()
  const comesBack = minuteOf(plan.return_at)
  const isBackAnew = comesBack && comesBack !== minuteOf(before.return_at)
  for (const order of backend.world.orders) {
    const bookings = order.items.flatMap(({ travel_booking }) => travel_booking ?? [])
    const onIt = bookings.filter((one) => one.metadata.plan_id === plan.id)
    const isMoved = onIt.some(
      ({ metadata: known }) =>
        leadsElsewhereThan(before.destination) ||
        isElsewhere ||
        isBackAnew ||
        departureOf(known) !== departure,
    )
    for (const booking of onIt) booking.metadata = metadata
    if (!isMoved || isCancelled(order.status)) continue
    const { invoice_number, store_id, invoice } = order
    const number = `#${formatInvoiceNumber(invoice_number)}`
    if (!order.customer_id) {
      const { name, phone } = invoice.customer ?? {}
      unreached.push(`• ${[name, phone, number].filter(Boolean).join(' · ')}`)
      continue
    }
    // A hotel may book for several guests.
    const names = onIt.flatMap(({ passengers }) => passengers.map(({ full_name }) => full_name))
    // A trip there and a trip back may be in one order.
    const replaces = `departure:${order.id}:${plan.id}`
    const [unread] = callsTo(backend.world, replaces, order.customer_id)
    const known_destination = unread?.known_destination ?? before.destination
    const leadsElsewhere = leadsElsewhereThan(known_destination)
    deliver(backend, order.customer_id, {
      title: doneWith(
        `Cambió ${isBackAnew || leadsElsewhere ? '' : 'la salida de '}tu viaje a ${known_destination}`,
        leadsElsewhere && `ahora a ${plan.destination}`,
        departure ? storeMomentOf(departure) : 'fecha por definir',
        // All times and places, also unchanged ones: this message replaces an unread one about an
        // earlier change.
        meetingPoint,
        comesBack && `retorno ${storeMomentOf(comesBack)}`,
      ),
      content: [
        departure ? `Sales el ${storeMomentOf(departure)}.` : 'La nueva fecha está por definir.',
        meetingPoint && `Punto de encuentro: ${meetingPoint}`,
        comesBack && `Retorno: ${storeMomentOf(comesBack)}`,
        [`Pedido ${number}`, names.filter(Boolean).join(', ')].filter(Boolean).join(' · '),
      ],
      category: 'commerce',
      message_type: 'reserva_cambiada',
      metadata: {
        store_slug: backend.storeOf(store_id).slug,
        invoice_number,
      },
      sayFor: ifSoon(departureOf(before), departure),
      known_destination,
      replaces,
    })
  }
  if (unreached.length === 0) return
  const waiting = `untold:${plan.id}`
  noteSettled(backend, waiting)
  deliver(backend, by.id, {
    title: `Avisa tú a ${countOf(unreached.length, 'cliente')} que cambió el viaje a ${plan.destination}`,
    content: ['No tienen cuenta, y no les llega ningún mensaje:', ...unreached],
    category: 'commerce',
    message_type: 'viajeros sin cuenta',
    waiting,
  })
}

function attach(
  backend: Backend,
  product: Product,
  before: TravelPlan,
  { keeps_travellers, ...typed }: TravelPlanChange,
  by: StoredUser,
): TravelPlan {
  // Without the space that many keyboards add, which would look like another destination.
  const body = { ...typed, destination: typed.destination?.trim() }
  if (!body.destination) return refuse(400, 'El destino es obligatorio')
  // A boat that stayed in port hasn't left, even if its time is over.
  const hasLeft = isPast(before.departure_at) && !keeps_travellers
  // A new departure after the last one is a new trip without any bookings.
  const isNext = hasLeft && !isPast(body.departure_at)
  const { id, booked_count } = isNext ? newTrip() : before
  // Travellers who are on the trip still read of changes to their return.
  const isOver = hasLeft && (isNext || isPast(before.return_at || before.departure_at))
  if (!isOver) tellTravellers(backend, before, { ...body, id }, by)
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
      const user = backend.userOf(req)
      if (product.product_type !== 'service') return refuse(400, 'El producto no es un servicio')
      if (product.travel_plan_details) return refuse(409, 'Este producto ya tiene un plan de viaje')
      res.json(attach(backend, product, newTrip(), req.body, user))
    })
    router.put(PLAN, (req, res) => {
      const { product } = managedProduct(backend, req, req.params.pid)
      res.json(attach(backend, product, planOf(product), req.body, backend.userOf(req)))
    })
    router.delete(PLAN, (req, res) => {
      const { product } = managedProduct(backend, req, req.params.pid)
      checkNobodyTravels(product.name, planOf(product))
      Object.assign(product, { service_subtype: null, travel_plan_details: null })
      res.json({ success: true })
    })
  },
}
