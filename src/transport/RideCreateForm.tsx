import type { WireId } from '@/core/wire'
import { Unbuilt } from '@/ui/Unbuilt'

export interface RideCreateFormProps {
  /** Null where the host's own heading says it. */
  title?: string | null
  compact?: boolean
  /** Each new value but 0 takes the device's position as the origin, over what was set. */
  autoLocateOnOpenToken?: number
  storeId?: WireId | null
  onCreated?: () => void
  onQuoteActiveChange?: (holdsQuote: boolean) => void
}

export const RideCreateForm = (_: RideCreateFormProps) => <Unbuilt />
