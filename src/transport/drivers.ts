/**
 * Any one of these roles makes a driver; no user or no roles means false.
 */
const DRIVER_ROLES = ['transportista', 'admin', 'mavo']

export const isDriver = (user: { roles?: readonly string[] } | null | undefined): boolean =>
  user?.roles?.some((role) => DRIVER_ROLES.includes(role)) ?? false
