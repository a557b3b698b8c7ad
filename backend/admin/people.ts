import type { Family } from '../server/backend.ts'

/** What the console does with people: their roles, jobs and identities, and the gifts they get. */
export const adminPeople: Family = {}
