import { useEffect, useState } from 'react'
import { listOf } from '@/core/wire'
import type { AnsweredProduct } from '@/options/StorefrontDocFormModal'
import type {
  AppointmentHold,
  CartLine,
  DocFormEntry,
  OfferPricing,
  Passenger,
} from '@/store/orders/cartRecords'
import {
  defaultModifierSelection,
  type ModifierSelection,
  selectionOfLine,
} from '@/store/products/modifierSelection'
import { passengersFor, tripOf } from '@/store/products/trips'
import type { Product } from '@/store/records'
import { forgetChosen, keepChosen, keepEntered, readChosen, readEntered } from './product/entered'

/** A product with everything that the buyer has chosen of it so far. */
export interface ShownProduct extends AnsweredProduct {
  /** The number of seats on a trip. Counted variants have their own numbers. */
  quantity: number
  modifiers: ModifierSelection
  appointment: AppointmentHold | null
  /** One for each seat. */
  passengers: Passenger[]
  /** The claimed offer that gives its price. */
  offer: OfferPricing | null
  /** The signature of the cart's line that is being corrected; null for a new one. */
  line: string | null
}

export interface ProductDialog {
  /** The product that is open. */
  product: Product | null
  /** What the dialog shows, also while it is closing. */
  shown: ShownProduct | null
  change: (changes: Partial<ShownProduct>) => void
  /** Opens a product with its usual options, and with what was typed or claimed for it before. */
  open: (product: Product, quantity?: number) => void
  /** Opens a line of the cart with its options, at the form of one of its documents. */
  reopenDocument: (line: CartLine, entry: DocFormEntry) => void
  close: () => void
}

export function useProductDialog(): ProductDialog {
  const [shown, setShown] = useState<ShownProduct | null>(null)
  const [isOpen, setIsOpen] = useState(false)
  useEffect(() => {
    if (shown) keepEntered(shown)
  }, [shown])
  useEffect(() => {
    // Kept for the next page, too, such as the store's calendar after the market.
    if (shown && isOpen) keepChosen(shown)
  }, [shown, isOpen])
  const show = (next: ShownProduct) => {
    setShown(next)
    setIsOpen(true)
  }
  return {
    product: isOpen && shown ? shown.product : null,
    shown,
    change: (changes) => setShown((current) => current && { ...current, ...changes }),
    open: (product, wanted) => {
      const { typed, offer, appointment, ...entered } = readEntered(product.id)
      const chosen = readChosen(product, wanted)
      const quantity = wanted ?? chosen.quantity ?? entered.passengers.length
      const passengers = passengersFor(quantity, entered.passengers)
      show({
        product,
        quantity,
        // An offer for several units leaves the options to its buyer.
        modifiers:
          chosen.modifiers ??
          defaultModifierSelection(product, { units: tripOf(product) ? quantity : 1 }),
        documents: [],
        typed,
        appointment,
        passengers,
        offer,
        line: null,
        form: { isOpen: false, templateId: null },
      })
    },
    reopenDocument: (line, entry) => {
      const { product, quantity, doc_forms, appointment, extra } = line
      show({
        product,
        quantity,
        modifiers: selectionOfLine(product, line),
        documents: listOf(doc_forms),
        typed: {},
        appointment,
        passengers: passengersFor(quantity, extra?.travel_booking?.passengers),
        offer: extra?.ogt ?? null,
        line: line.signature,
        form: { isOpen: true, templateId: entry.template_id },
      })
    },
    close: () => {
      if (isOpen) forgetChosen()
      setIsOpen(false)
    },
  }
}
