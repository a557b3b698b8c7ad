import type { Family } from '../server/backend.ts'

/** The addresses that only administrators may call. */
const CONSOLE = [
  '/admin',
  '/economy/fire-requests',
  '/gifts',
  '/kyc/admin',
  '/gran-tarvo-offers/mavo',
  '/market/redeems',
  '/market/store-plans',
  '/referrals/commission-split',
  '/referrals/config',
  '/referrals/settlements',
  '/referrals/stats',
  '/store/create',
  '/store/list',
]
/** Exceptions that other people call as well. These routes check their callers themselves. */
const FOR_OTHERS_TOO = [/^\/admin\/store-staff\/user\//, /^\/gifts\/(links|claim)\b/]

/** Refuses all callers but administrators. Stands before all other families. */
export const consoleGuard: Family = {
  routes(router, backend) {
    router.use(CONSOLE, (req, _res, next) => {
      const path = req.baseUrl.replace(/^\/api/, '') + req.path
      if (!FOR_OTHERS_TOO.some((pattern) => pattern.test(path))) backend.adminOf(req)
      next()
    })
  },
}
