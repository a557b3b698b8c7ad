import type { Family } from '../server/backend.ts'

/** What the console does with garage sales, the changelog and the platform's own offers. */
export const adminOffers: Family = {}
