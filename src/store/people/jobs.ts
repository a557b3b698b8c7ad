/** What somebody can be in a store, as the platform and the people themselves read it. */
export const JOBS = {
  owner: 'Dueño',
  admin: 'Admin',
  manager: 'Gerente',
  seller: 'Vendedor',
  marketing: 'Marketing',
}
export type Job = keyof typeof JOBS

/** A store's own kind of role has only its key. */
export const jobName = (role: string): string =>
  Object.hasOwn(JOBS, role) ? JOBS[role as Job] : role
