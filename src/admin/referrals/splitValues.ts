import { toNumber } from '@/core/numbers'
import type { WireNumber } from '@/core/wire'
import { type CommissionSplit, ROLE_BUCKETS } from '../referralRecords'

type Stored = Partial<Record<keyof CommissionSplit, WireNumber | null>> | null | undefined

/** A stored split for the form, with the usual share where one is missing. */
export const splitValuesOf = (stored: Stored): CommissionSplit =>
  Object.fromEntries(
    ROLE_BUCKETS.map(({ share, usual }) => [share, toNumber(stored?.[share] ?? usual)]),
  ) as CommissionSplit

/** The sum of all shares in percent, normally 100. */
export const totalOf = (split: CommissionSplit): number =>
  ROLE_BUCKETS.reduce((sum, { share }) => sum + toNumber(split[share]), 0)

/** The payer's share of a commission in percent: half of `pot` goes to those above, half to those below. */
export const shareOfPayer = (pot: number, above: number, below: number): number =>
  pot / 2 / above + pot / 2 / below
