/*
 * Keeps a form's entries as text and turns them into a movement to send, or into the message of
 * the first check that fails; callers tell the two apart by type.
 */
import type { Product } from '@/store/records'
import type { GiftLossMovement } from '@/store/stock/inventoryRecords'

export interface GiftLossValues {
  productId: string
  type: GiftLossMovement['type']
  qty: string
  note: string
  pin: string
}

export const FRESH_MOVEMENT: GiftLossValues = {
  productId: '',
  type: 'gift',
  qty: '1',
  note: '',
  pin: '',
}

/** The movement as it is sent, or a text that says what is missing. */
export function movementOf(
  { type, note, ...typed }: GiftLossValues,
  product: Product | undefined,
  rememberedPin: string | null,
): GiftLossMovement | string {
  // Decimals are dropped, so "2.7" counts as 2. Text without a leading number gives NaN, which the
  // negated test below refuses too.
  const qty = Number.parseInt(typed.qty, 10)
  const store_pin = rememberedPin ?? typed.pin.trim()
  if (!product) return 'Selecciona un producto'
  if (!(qty > 0)) return 'Cantidad inválida'
  if (!store_pin) return 'Clave de tienda requerida'
  return { product_id: product.id, qty, type, note: note || null, store_pin }
}
