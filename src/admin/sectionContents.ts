/*
 * Maps each admin path to the page that draws it, wrapped so that its module is imported on
 * demand. `loadSection` works from the same table: it checks that the table itself has the path,
 * then waits for that page's code. Without a path it loads the statistics page under ''. An
 * unknown path gives false, and so does an inherited name such as 'toString', which a plain lookup
 * would have found.
 */
import { type LazyPart, lazyPart } from '@/core/screens/lazyPart'

/** The sections by their path after "/admin/". The code of each loads when it is first shown. */
export const SECTION_CONTENTS = {
  '': lazyPart(() => import('./statistics/AdminStatsPage').then((m) => m.AdminStatsPage)),
  users: lazyPart(() => import('./users/AdminUsersPage').then((m) => m.AdminUsersPage)),
  kyc: lazyPart(() => import('./identity/AdminKycPage').then((m) => m.AdminKycPage)),
  stores: lazyPart(() => import('./stores/AdminStoresPage').then((m) => m.AdminStoresPage)),
  places: lazyPart(() => import('./market/AdminPlacesPage').then((m) => m.AdminPlacesPage)),
  'garage-sales': lazyPart(() =>
    import('./garageSales/AdminGarageSalesPage').then((m) => m.AdminGarageSalesPage),
  ),
  franchises: lazyPart(() =>
    import('./market/AdminFranchisesPage').then((m) => m.AdminFranchisesPage),
  ),
  welcome: lazyPart(() => import('./gifts/WelcomeAdminPage').then((m) => m.WelcomeAdminPage)),
  'fire-requests': lazyPart(() =>
    import('./reviews/FireRequestsPage').then((m) => m.FireRequestsPage),
  ),
  redemptions: lazyPart(() => import('./reviews/RedemptionsPage').then((m) => m.RedemptionsPage)),
  fiat: lazyPart(() => import('./rates/AdminFiatPage').then((m) => m.AdminFiatPage)),
  marketing: lazyPart(() =>
    import('./marketing/AdminMarketingPage').then((m) => m.AdminMarketingPage),
  ),
  ubicacion: lazyPart(() => import('./prices/AdminPricingPage').then((m) => m.AdminPricingPage)),
  'platform-wallet': lazyPart(() =>
    import('./platformWallet/PlatformWalletPage').then((m) => m.PlatformWalletPage),
  ),
  referrals: lazyPart(() =>
    import('./referrals/AdminReferralsPage').then((m) => m.AdminReferralsPage),
  ),
  'store-leads': lazyPart(() => import('./leads/StoreLeadsPage').then((m) => m.StoreLeadsPage)),
  changelog: lazyPart(() =>
    import('./changelog/AdminChangelogPage').then((m) => m.AdminChangelogPage),
  ),
} satisfies Record<string, LazyPart<object>>

/**
 * Follows the table's keys, so a new entry widens this type by itself. `satisfies` checks the
 * entries yet keeps the literal keys; an annotation with Record<string, …> would turn this into
 * string.
 */
export type SectionPath = keyof typeof SECTION_CONTENTS

/** Loads the section that an address opens, if it names one. */
export const loadSection = async (path = '') =>
  Object.hasOwn(SECTION_CONTENTS, path) && SECTION_CONTENTS[path as SectionPath].whenLoaded()
