import type { TransportRequest } from './records'

/** The name of who asked for it, where the back end tells. */
export const requesterOf = (request: TransportRequest) =>
  request.requester_display_name || request.requester_username

/** Whom a ride's passenger or driver has to do with, by name where the back end tells. */
export const companionOn = (ride: TransportRequest, viewerId: string | undefined) =>
  ride.requester_user_id === viewerId
    ? ride.driver_username || 'tu transportista'
    : requesterOf(ride) || 'tu pasajero'

/** Many a driver is a passenger at night: taken by themselves, nobody would come. */
export const isOwnRide = (request: TransportRequest, userId: string | undefined): boolean =>
  request.kind === 'ride' && request.requester_user_id === userId
