import { storeClock } from '@/core/dates/venezuela'
import { formatDate } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { Passenger, TravelBooking } from '@/store/orders/cartRecords'
import type { Product, TravelPlan } from '@/store/records'

/** The plan of a trip; null for any other product. */
export const tripOf = ({ service_subtype, travel_plan_details }: Product): TravelPlan | null =>
  service_subtype === 'travel_plan' && typeof travel_plan_details === 'object'
    ? travel_plan_details
    : null

export const freeSeats = ({ total_capacity, booked_count }: TravelPlan): number =>
  Math.max(0, toNumber(total_capacity) - toNumber(booked_count))

/** The day on which a trip leaves. It tells apart trips that are repeated every week. */
export const departureDay = (product: Product): string =>
  formatDate(storeClock(tripOf(product)?.departure_at))

/** One passenger for each seat; those already entered keep theirs. */
export const passengersFor = (seats: number, known: readonly Passenger[] = []): Passenger[] =>
  Array.from({ length: seats }, (_, seat) => known[seat] ?? { full_name: '', document_id: '' })

export const bookingOf = (plan: TravelPlan, passengers: Passenger[]): TravelBooking => ({
  seats: passengers.length,
  passengers,
  metadata: {
    plan_id: plan.id ?? null,
    destination: plan.destination ?? '',
    departure_at: plan.departure_at ?? null,
  },
})
