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
  /** Where an hour is chosen; absent where no appointments are taken. */
  calendar?: 'here' | 'elsewhere'
  /** The store's forms: undefined until they are read, null where nobody asks for any. */
  templates: readonly DocumentTemplate[] | null | undefined
  /** The answers that stand as their forms show them. */
  answers: readonly DocFormEntry[]
  /** A line of the cart is corrected. */
  isCorrection: boolean
  /** When the button was pressed: a held hour may have run out while the dialog stood open. */
  now?: number
}

/** What has to come before the cart. */
export type Step = Missing | { first: 'stock' } | { first: 'price' }

/** What the button of a product's dialog says and leads to; without a `step`, it adds the lines. */
export function nextStepOf(choice: Choice, around: Surroundings) {
  const { product, modifiers, documents, offer } = choice
  const { calendar, templates, answers, isCorrection, now = 0 } = around
  const asksForHour =
    calendar !== undefined &&
    chosenLines(product, modifiers, 1).some((line) => asksForAppointment(product, line.modifiers))
  const isBookedElsewhere = asksForHour && calendar === 'elsewhere'
  // An hour is held for one: whoever comes along needs their own.
  const most = asksForHour ? 1 : offer?.quantity
  const quantity = Math.min(choice.quantity, most ?? Infinity)
  const lines = chosenLines(product, modifiers, quantity)
  const asking = templates === null ? lines.map((line) => ({ ...line, modifiers: [] })) : lines
  // Who then chooses to come without one takes up nobody's hour.
  const appointment = asksForHour ? choice.appointment : null
  // Its page doesn't list it any more, but a link still opens it.
  const soldOut = isCorrection ? null : soldOutWord(product)

  const findStep = (): Step | null => {
    if (soldOut) return { first: 'stock' }
    if (isBookedElsewhere) return { first: 'hour' }
    if (isGivenAway(product, lines)) return { first: 'price' }
    // The hour of a line that is corrected is the checkout's to judge: its buyer must not lose what
    // they have just written.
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
    /** Nothing else must be chosen or given, and no price or seat is for so many only. */
    canAddAtOnce:
      onePressOf(product).asked === null &&
      !(step || inProgress.length > 0 || asksForHour || isCorrection || tripOf(product) || offer),
    quantity,
    lines,
    appointment,
    inProgress,
  }
}
