import { TriangleAlert } from 'lucide-react'
import type { Shortage } from '@/store/stock/inventoryRecords'
import { cx } from '@/ui/cx'

/** A sign before the stock, for people who can't tell the row's tint. */
export const ShortageMark = ({ of: shortage }: { of: Shortage | null }) =>
  shortage && (
    <TriangleAlert
      className={cx('mr-1.5 mb-0.5 inline size-4', shortage === 'bad' ? 'text-bad' : 'text-coin')}
    />
  )
