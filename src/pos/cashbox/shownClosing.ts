import { record, wireRecord } from '@/core/kept'
import { lastingDraft } from '@/core/session/lastingDraft'
import type { WireId } from '@/core/wire'
import type { CashClosing, CashSession } from '@/store/money/cashRecords'

/** By then the money has been counted. */
const COUNTED_MS = 2 * 3_600_000

/**
 * The summary that is on screen. A cashier counts by it, with the phone's calculator in front, and may open
 * no report of closings afterwards.
 */
export const shownClosing = (storeId: WireId) =>
  lastingDraft(
    `closing:${storeId}`,
    record<CashClosing>({ session: wireRecord<CashSession>() }),
    COUNTED_MS,
    'local',
  )
