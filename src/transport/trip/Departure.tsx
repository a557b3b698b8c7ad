import { hourInVenezuela } from '@/core/dates/venezuela'
import { formatDateTime } from '@/core/format'
import type { TransportRequest } from '../records'

/** When a ride for later begins. Abroad, the hour in Venezuela is shown, too. */
export const Departure = ({
  of: { scheduled_at },
}: {
  of: Pick<TransportRequest, 'scheduled_at'>
}) => (
  <span className="font-semibold">
    Programado: {formatDateTime(scheduled_at)}
    <span className="block text-note font-normal text-soft empty:hidden">
      {hourInVenezuela(scheduled_at)}
    </span>
  </span>
)
