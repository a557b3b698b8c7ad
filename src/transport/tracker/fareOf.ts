import { toNumber } from '@/core/numbers'
import type { TransportRequest } from '../records'

/** What a ride costs its passenger, including what was added to the offer. */
export const fareOf = ({ pricing_snapshot, fare_fires }: TransportRequest): number | null =>
  toNumber(pricing_snapshot?.gross_fare_fires, null) ?? toNumber(fare_fires, null)
