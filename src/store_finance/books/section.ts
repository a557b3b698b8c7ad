import type { DayRange } from '@/core/dates/dayRange'
import type { WireId } from '@/core/wire'
import type { Read } from '@/ui/lists/Loaded'
import type { AccountingAccount } from '../bookRecords'

/** The props of every section of the books. */
export interface SectionProps {
  storeId: WireId
  period: DayRange
  accounts: Read<AccountingAccount[]>
  canManageAccounting: boolean
}
