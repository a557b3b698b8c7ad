import { toNumber } from '@/core/numbers'
import type { WireNumber } from '@/core/wire'
import { type CommissionSplit, ROLE_BUCKETS } from '../referralRecords'

type Stored = Partial<Record<keyof CommissionSplit, WireNumber | null>> | null | undefined

/** What the form holds of a stored split: the usual share where it has none. */
export const splitValuesOf = (stored: Stored): CommissionSplit =>
  Object.fromEntries(
    ROLE_BUCKETS.map(({ share, usual }) => [share, toNumber(stored?.[share] ?? usual)]),
  ) as CommissionSplit

/** In percent, 100 as a rule. */
export const totalOf = (split: CommissionSplit): number =>
  ROLE_BUCKETS.reduce((sum, { share }) => sum + toNumber(split[share]), 0)

/** The payer's percent of a commission: half of the pot is shared among those above, half below. */
export const shareOfPayer = (pot: number, above: number, below: number): number =>
  pot / 2 / above + pot / 2 / below
