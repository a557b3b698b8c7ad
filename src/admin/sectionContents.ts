import type { ComponentType } from 'react'

/** Each section's code, by what follows "/admin/" in its address. It loads when it is first shown. */
export const SECTION_CONTENTS = {
  '': () => import('./statistics/AdminStatsPage').then((m) => m.AdminStatsPage),
  users: () => import('./users/AdminUsersPage').then((m) => m.AdminUsersPage),
  kyc: () => import('./identity/AdminKycPage').then((m) => m.AdminKycPage),
  stores: () => import('./stores/AdminStoresPage').then((m) => m.AdminStoresPage),
  places: () => import('./market/AdminPlacesPage').then((m) => m.AdminPlacesPage),
  'garage-sales': () =>
    import('./garageSales/AdminGarageSalesPage').then((m) => m.AdminGarageSalesPage),
  franchises: () => import('./market/AdminFranchisesPage').then((m) => m.AdminFranchisesPage),
  welcome: () => import('./gifts/WelcomeAdminPage').then((m) => m.WelcomeAdminPage),
  'fire-requests': () => import('./reviews/FireRequestsPage').then((m) => m.FireRequestsPage),
  redemptions: () => import('./reviews/RedemptionsPage').then((m) => m.RedemptionsPage),
  fiat: () => import('./rates/AdminFiatPage').then((m) => m.AdminFiatPage),
  marketing: () => import('./marketing/AdminMarketingPage').then((m) => m.AdminMarketingPage),
  ubicacion: () => import('./prices/AdminPricingPage').then((m) => m.AdminPricingPage),
  'platform-wallet': () =>
    import('./platformWallet/PlatformWalletPage').then((m) => m.PlatformWalletPage),
  referrals: () => import('./referrals/AdminReferralsPage').then((m) => m.AdminReferralsPage),
  'store-leads': () => import('./leads/StoreLeadsPage').then((m) => m.StoreLeadsPage),
  changelog: () => import('./changelog/AdminChangelogPage').then((m) => m.AdminChangelogPage),
} satisfies Record<string, () => Promise<ComponentType>>

export type SectionPath = keyof typeof SECTION_CONTENTS

/** Loads the section that an address opens, if it names one. */
export const loadSection = async (path = '') =>
  Object.hasOwn(SECTION_CONTENTS, path) && SECTION_CONTENTS[path as SectionPath]()
