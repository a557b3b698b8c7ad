import { or, rowsOf } from '@/core/kept'
import { CARTS } from '@/core/session/storedSession'
import { readStored, writeStored } from '@/core/storage'
import type { CartLine } from '@/store/orders/cartRecords'
import { createListeners } from '@/ui/listeners'
import { isOfStore } from './cartLines'
import { keptLine } from './keptLine'

/**
 * The carts in this browser: one for each user, and one ("anon") for visitors. Changes apply to
 * the latest list, are stored at once, and reach other tabs by the storage event.
 */
export const VISITOR = 'anon'
export const SIGN_IN_TO_BUY = 'Debes iniciar sesión o registrarte para comprar'

const carts = new Map<string, CartLine[]>()
const { watch, tell } = createListeners()

const keptCart = or(rowsOf(keptLine), [])

function load(owner: string): CartLine[] {
  try {
    return keptCart(JSON.parse(readStored(CARTS + owner) ?? '[]'))
  } catch (error) {
    console.warn('[CartContext] Error loading cart:', String(error))
    return []
  }
}

export function readCart(owner: string): CartLine[] {
  const lines = carts.get(owner) ?? load(owner)
  carts.set(owner, lines)
  return lines
}

/** Returns whether the device could store it: many photos may need more room than there is. */
export function changeCart(owner: string, change: (lines: CartLine[]) => CartLine[]): boolean {
  const lines = change(readCart(owner))
  carts.set(owner, lines)
  const isKept = writeStored(CARTS + owner, lines)
  if (!isKept) console.warn('[CartContext] Error saving cart:', owner)
  tell()
  return isKept
}

/**
 * Moves a visitor's lines, of all stores, to the user who signs in while buying. They replace
 * older lines with the same choice, and older deliveries of the same stores.
 */
export function adoptVisitorLines(owner: string): void {
  const moving = readCart(VISITOR)
  if (moving.length === 0) return
  const chosen = new Set(moving.map(({ signature }) => signature))
  const isReplaced = (line: CartLine) =>
    moving.some(isOfStore(line.store_id)) && (line.is_delivery || chosen.has(line.signature))
  changeCart(owner, (lines) => [...lines.filter((line) => !isReplaced(line)), ...moving])
  changeCart(VISITOR, () => [])
}

export function subscribeToCarts(listener: () => void): () => void {
  const onStorage = ({ key }: StorageEvent) => {
    if (key !== null && !key.startsWith(CARTS)) return
    // Another tab has written a cart: it is read again when it is next needed.
    carts.clear()
    listener()
  }
  const leave = watch(listener)
  window.addEventListener('storage', onStorage)
  return () => {
    leave()
    window.removeEventListener('storage', onStorage)
  }
}
