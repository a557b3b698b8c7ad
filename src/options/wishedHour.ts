import { randomId } from '@/core/numbers'
import { tabArea } from '@/core/session/privateDraft'
import { readStored, writeStored } from '@/core/storage'
import type { AppointmentHold } from '@/store/orders/cartRecords'

const KEY = 'tq_wished_hour_v1'

/**
 * Names the next hour before it is held, until an answer has. One whose answer got lost would else
 * read as taken, to nobody but whom it is kept for.
 */
export function wishedHour(): string {
  const id = readStored(KEY, tabArea()) ?? randomId()
  writeStored(KEY, id, tabArea())
  return id
}

/** One that is held, and is in no order: the next choice changes it, or it would read as taken. */
export function spareHour({ hold_id, isMoved }: AppointmentHold): void {
  // The hour that it was to replace would be free for others with it.
  if (!isMoved) writeStored(KEY, hold_id, tabArea())
}

export function forgetWishedHour(id: string): void {
  if (readStored(KEY, tabArea()) === id) writeStored(KEY, null, tabArea())
}
