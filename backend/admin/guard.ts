import type { Family } from '../server/backend.ts'

/** What only the console calls, wherever its routes are written. */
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
/** What other people call too; these routes ask for themselves who it is. */
const FOR_OTHERS_TOO = [/^\/admin\/store-staff\/user\//, /^\/gifts\/(links|claim)\b/]

/** Stands before all other families: whoever is no administrator gets no further. */
export const consoleGuard: Family = {
  routes(router, backend) {
    router.use(CONSOLE, (req, _res, next) => {
      const path = req.baseUrl.replace(/^\/api/, '') + req.path
      if (!FOR_OTHERS_TOO.some((pattern) => pattern.test(path))) backend.adminOf(req)
      next()
    })
  },
}
