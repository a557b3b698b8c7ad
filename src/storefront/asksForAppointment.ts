import { triggerKeywordOf } from '@/documents/triggers'
import type { Product, ProductModifier } from '@/store/records'

/** Whether one of these options of a product opens its calendar. */
export const asksForAppointment = (product: Product, options: readonly ProductModifier[]) =>
  Boolean(product.has_calendar) &&
  options.some(({ name }) => triggerKeywordOf(name) === 'calendario')
