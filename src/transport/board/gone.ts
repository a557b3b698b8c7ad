import { statusOf } from '@/core/net/failures'

export const GONE = 'Ya no está disponible: la tomó otro transportista o fue cancelada.'

/** Whether a failed read means that the request is no longer there for this viewer. */
export const tellsGone = (failure: unknown): boolean => statusOf(failure) === 404
