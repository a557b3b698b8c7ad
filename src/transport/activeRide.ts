import type { TransportRequest, TransportStatus } from './records'

const ONGOING: TransportStatus[] = ['open', 'accepted', 'delivered_pending']

/** The ride that a person has asked for and that isn't over. */
export const activeRideOf = (
  requests: TransportRequest[] | undefined,
  userId: string | undefined,
): TransportRequest | null =>
  requests?.find(
    ({ kind, requester_user_id, status }) =>
      kind === 'ride' && requester_user_id === userId && ONGOING.includes(status),
  ) ?? null
