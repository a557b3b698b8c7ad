import type { DocumentTemplate } from '@/documents/records'
import { type Missing, onePressOf, whatIsMissing } from '@/options/whatIsMissing'
import { answersFor, asksForAppointment } from '@/options/whatOptionsAsk'
import type { DocFormEntry } from '@/store/orders/cartRecords'
import { chosenLines, isGivenAway } from '@/store/products/modifierSelection'
import { tripOf } from '@/store/products/trips'
import { soldOutWord } from '@/store/stock/stock'
import { hasLapsed } from '../globalCart/cartLines'
import type { ShownProduct } from '../useProductDialog'

type Choice = Pick<
  ShownProduct,
  'product' | 'modifiers' | 'quantity' | 'appointment' | 'documents' | 'offer'
>

interface Surroundings {
  /** Where an hour is chosen; absent if no appointments are made. */
  calendar?: 'here' | 'elsewhere'
  /** The store's forms: undefined until they are read, null if there are none. */
  templates: readonly DocumentTemplate[] | null | undefined
  /** The answers that still match what their forms show. */
  answers: readonly DocFormEntry[]
  /** Whether a line of the cart is being corrected. */
  isCorrection: boolean
  /** When the button was pressed: a held hour may have lapsed while the dialog was open. */
  now?: number
}

/** What is missing before the product can go into the cart. */
export type Step = Missing | { first: 'stock' } | { first: 'price' }

/** What the button of a product's dialog says and leads to. Without a `step`, it adds the lines. */
export function nextStepOf(choice: Choice, around: Surroundings) {
  const { product, modifiers, documents, offer } = choice
  const { calendar, templates, answers, isCorrection, now = 0 } = around
  const asksForHour =
    calendar !== undefined &&
    chosenLines(product, modifiers, 1).some((line) => asksForAppointment(product, line.modifiers))
  const isBookedElsewhere = asksForHour && calendar === 'elsewhere'
  // An appointment is for one person: each companion needs their own.
  const most = asksForHour ? 1 : offer?.quantity
  const quantity = Math.min(choice.quantity, most ?? Infinity)
  const lines = chosenLines(product, modifiers, quantity)
  const asking = templates === null ? lines.map((line) => ({ ...line, modifiers: [] })) : lines
  // A buyer who chooses to come without an appointment holds no hour.
  const appointment = asksForHour ? choice.appointment : null
  // A link can open a sold-out product, although the store's page no longer lists it.
  const soldOut = isCorrection ? null : soldOutWord(product)

  const findStep = (): Step | null => {
    if (soldOut) return { first: 'stock' }
    if (isBookedElsewhere) return { first: 'hour' }
    if (isGivenAway(product, lines)) return { first: 'price' }
    // For a corrected line, the checkout checks the hour: its buyer must not lose what they have just written.
    const isHeld = appointment !== null && (isCorrection || !hasLapsed(appointment, now))
    return whatIsMissing(product, asking, {
      templates: templates ?? undefined,
      answers,
      hasHour: isHeld || !asksForHour,
    })
  }
  const step = findStep()
  const inProgress = answersFor(
    asking.flatMap((line) => line.modifiers),
    documents,
  )
  return {
    step,
    label:
      soldOut ??
      (isCorrection
        ? 'Guardar cambios'
        : isBookedElsewhere
          ? 'Reservar en la tienda'
          : 'Agregar al carrito'),
    /** The highest quantity. */
    most,
    /**
     * Whether one unit can be added at once: nothing is missing, and the quantity changes no price or seat.
     */
    canAddAtOnce:
      onePressOf(product).asked === null &&
      !(step || inProgress.length > 0 || asksForHour || isCorrection || tripOf(product) || offer),
    quantity,
    lines,
    appointment,
    inProgress,
  }
}
