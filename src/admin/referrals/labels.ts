/*
 * Looks up the label for a commission source or role bucket, and returns an unknown key unchanged.
 */
import { COMMISSION_SOURCES, ROLE_BUCKETS } from '../referralRecords'

const labelIn =
  (rows: readonly { key: string; label: string }[]) =>
  (key: string): string =>
    rows.find((row) => row.key === key)?.label ?? key

export const labelOfSource = labelIn(COMMISSION_SOURCES)
export const labelOfBucket = labelIn(ROLE_BUCKETS)
