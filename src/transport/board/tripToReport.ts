import { isForLater } from '../activeRide'
import type { TransportRequest, TransportStatus } from '../records'

/**
 * The statuses of a trip under way. After the arrival the driver goes home, and the passenger
 * may never confirm.
 */
const ON_THE_ROAD: TransportStatus[] = ['accepted', 'arrived_at_store', 'picked_up']

/**
 * The trip to which this device's position is reported: the chosen one until it has arrived, else
 * the first that its user drives now, as its passenger or buyer waits.
 */
export function tripToReport(
  requests: readonly TransportRequest[],
  { userId, chosenId, now }: { userId?: string; chosenId?: string; now: number },
): string | null {
  const onTheRoad = requests.filter(({ status }) => ON_THE_ROAD.includes(status))
  const trip =
    onTheRoad.find(({ id }) => id === chosenId) ??
    onTheRoad.find((one) => one.driver_user_id === userId && !isForLater(one, now))
  return trip?.id ?? null
}
