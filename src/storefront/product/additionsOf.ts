import { answersFor } from '@/options/whatOptionsAsk'
import type { DocFormEntry, Passenger } from '@/store/orders/cartRecords'
import { priceOfLines } from '@/store/products/modifierSelection'
import { bookingOf, tripOf } from '@/store/products/trips'
import type { CartAddition } from '../globalCart/cartLines'
import type { ShownProduct } from '../useProductDialog'
import type { nextStepOf } from './nextStep'

/** What a product's dialog puts into the cart: a line for each variant, with its travellers and answers. */
export function additionsOf(
  { product, offer }: ShownProduct,
  { lines, appointment }: ReturnType<typeof nextStepOf>,
  { passengers, answers }: { passengers: readonly Passenger[]; answers: readonly DocFormEntry[] },
): Omit<CartAddition, 'store'>[] {
  const plan = tripOf(product)
  return lines.map((line, index) => {
    // Each line takes the travellers who are left by the lines before it.
    const from = priceOfLines(product, lines.slice(0, index)).units
    const seated = passengers.slice(from, from + line.quantity)
    return {
      product,
      ...line,
      docForms: answersFor(line.modifiers, answers),
      appointment,
      extra: (plan || offer) && {
        travel_booking: plan ? bookingOf(plan, seated) : undefined,
        // Each of several lines keeps to its own units, so that together they don't exceed the offer.
        ogt: offer ? { ...offer, ...(lines.length > 1 && { quantity: line.quantity }) } : undefined,
      },
    }
  })
}
