import { statusOf } from '@/core/net/failures'

export const GONE = 'Ya no está disponible: la tomó otro transportista o fue cancelada.'

/** Whether the failed read of a request says that it is no longer there for the viewer. */
export const tellsGone = (failure: unknown): boolean => statusOf(failure) === 404
