/** What a user can be in a store, as people read it. */
export const JOBS = {
  owner: 'Dueño',
  admin: 'Admin',
  manager: 'Gerente',
  seller: 'Vendedor',
  marketing: 'Marketing',
}
export type Job = keyof typeof JOBS

/** The name of a job. A role that the store has made for itself has only its key. */
export const jobName = (role: string): string =>
  Object.hasOwn(JOBS, role) ? JOBS[role as Job] : role
