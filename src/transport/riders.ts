import type { TransportRequest } from './records'

/** The requester's name, if the back end tells it. */
export const requesterOf = (request: TransportRequest) =>
  request.requester_display_name || request.requester_username

/** The other person of a ride, by name if the back end tells it. */
export const companionOn = (ride: TransportRequest, viewerId: string | undefined) =>
  ride.requester_user_id === viewerId
    ? ride.driver_username || 'tu transportista'
    : requesterOf(ride) || 'tu pasajero'

/**
 * Whether a user has asked for this ride. Drivers can be passengers, too, and mustn't take
 * their own rides: nobody comes then.
 */
export const isOwnRide = (request: TransportRequest, userId: string | undefined): boolean =>
  request.kind === 'ride' && request.requester_user_id === userId
