import { isForLater } from '../activeRide'
import type { TransportRequest, TransportStatus } from '../records'

/** Whoever has arrived goes home from there, and a passenger may never confirm. */
const ON_THE_ROAD: TransportStatus[] = ['accepted', 'arrived_at_store', 'picked_up']

/**
 * The trip whose other person is told where this device is: the one that was chosen, until it has
 * arrived, else the first that its user drives now. Somebody else may still wait for them.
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
