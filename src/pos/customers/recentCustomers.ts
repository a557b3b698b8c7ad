/*
 * Keeps a short list of recent customers in the device's storage, newest first and without
 * repeats.
 */
import { like, rowsOf, readKept } from '@/core/kept'
import { writeStored } from '@/core/storage'

interface PosRecentCustomer {
  name: string
  phone: string
}

const KEY = 'pos_recent_customers'
const MOST_KEPT = 20

/** Puts a sale's customer first among this device's recent ones. */
export function rememberCustomer(
  customer: { name: string | null; phone: string | null } | undefined,
) {
  if (!customer) return
  const [name, phone] = [customer.name ?? '', customer.phone ?? '']
  const known = readKept(KEY, rowsOf(like<PosRecentCustomer>({ name: '', phone: '' }))) ?? []
  // Name and phone must both match to count as the same customer: one name with two phones stays
  // as two entries.
  const others = known.filter((one) => one.name !== name || one.phone !== phone)
  writeStored(KEY, [{ name, phone }, ...others].slice(0, MOST_KEPT))
}
