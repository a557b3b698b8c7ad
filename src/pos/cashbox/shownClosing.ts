import { present, record, wireRecord } from '@/core/kept'
import { timedDraft } from '@/core/session/timedDraft'
import type { WireId } from '@/core/wire'
import type { CashClosing, CashSession } from '@/store/money/cashRecords'

/** The summary comes back for two hours: by then the money has been counted. */
const COUNTED_MS = 2 * 3_600_000

/**
 * The closing summary on the screen. It is kept, as a cashier counts by it with the phone's
 * calculator in front, and may have no right to open the report of closings.
 */
export const shownClosing = (storeId: WireId) =>
  timedDraft(
    `closing:${storeId}`,
    record<CashClosing>({ session: wireRecord<CashSession>({ id: present }) }),
    COUNTED_MS,
    'local',
  )
