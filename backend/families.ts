/*
 * Gathers the route families from their folders into one flat, ordered list. Each entry is a
 * `Family`, whose members are all optional: one may bring routes, starting state, both, or
 * nothing, and still hold its place. The order of the imports has no effect on the list; only the
 * place inside the array counts. A new family therefore needs two changes, its import and an entry
 * at a place chosen with care, since an import alone adds nothing. The game families arrive as a
 * list of their own and are spread into this one.
 */
import { accounts } from './accounts/accounts.ts'
import { adminChangelog } from './admin/changelog.ts'
import { adminGarageSales } from './admin/garageSales.ts'
import { adminGifts } from './admin/gifts.ts'
import { consoleGuard } from './admin/guard.ts'
import { adminIdentities } from './admin/identities.ts'
import { adminMarket } from './admin/market.ts'
import { adminOffers } from './admin/offers.ts'
import { platformWallet } from './admin/platformWallet.ts'
import { adminPrices } from './admin/prices.ts'
import { purchaseReviews } from './admin/purchaseReviews.ts'
import { adminRates } from './admin/rates.ts'
import { adminReferrals } from './admin/referrals.ts'
import { adminStats } from './admin/stats.ts'
import { storeJobs } from './admin/storeJobs.ts'
import { adminStores } from './admin/stores.ts'
import { adminUsers } from './admin/users.ts'
import { withdrawalReviews } from './admin/withdrawalReviews.ts'
import { categories } from './catalogue/categories.ts'
import { inventory } from './catalogue/inventory.ts'
import { productImport } from './catalogue/productImport.ts'
import { production } from './catalogue/production.ts'
import { products } from './catalogue/products.ts'
import { purchases } from './catalogue/purchases.ts'
import { shoppingLists } from './catalogue/shoppingLists.ts'
import { suppliers } from './catalogue/suppliers.ts'
import { travelPlans } from './catalogue/travelPlans.ts'
import { chats } from './chat/chats.ts'
import { storeMessaging } from './chat/storeMessaging.ts'
import { cvs } from './documents/cvs.ts'
import { documents } from './documents/documents.ts'
import { documentTemplates } from './documents/documentTemplates.ts'
import { gameFamilies } from './games/games.ts'
import { garageSales } from './market/garageSales.ts'
import { market } from './market/market.ts'
import { cash } from './pos/cash.ts'
import { tables } from './pos/tables.ts'
import { giftLinks } from './profile/giftLinks.ts'
import { kyc } from './profile/kyc.ts'
import { myData } from './profile/myData.ts'
import { profileLists } from './profile/profileLists.ts'
import { referrals } from './profile/referrals.ts'
import { sharing } from './profile/sharing.ts'
import { marketing } from './public_site/marketing.ts'
import { platform } from './public_site/platform.ts'
import { publicSite } from './public_site/publicSite.ts'
import { raffles } from './raffles/routes.ts'
import type { Family } from './server/backend.ts'
import { pictures } from './server/pictures.ts'
import { inbox } from './shell/inbox.ts'
import { lobby } from './shell/lobby.ts'
import { push } from './shell/push.ts'
import { orders } from './store/orders.ts'
import { stores } from './store/stores.ts'
import { dashboard } from './store_dashboard/dashboard.ts'
import { invoiceTools } from './store_dashboard/invoiceTools.ts'
import { orderDesk } from './store_dashboard/orderDesk.ts'
import { reports } from './store_dashboard/reports.ts'
import { sellers } from './store_dashboard/sellers.ts'
import { storeDelivery } from './store_dashboard/storeDelivery.ts'
import { storeWallet } from './store_dashboard/storeWallet.ts'
import { subscription } from './store_dashboard/subscription.ts'
import { banksAndPayroll } from './store_finance/banksAndPayroll.ts'
import { books } from './store_finance/books.ts'
import { calendars } from './store_finance/calendars.ts'
import { customers } from './store_finance/customers.ts'
import { customerTiers } from './store_finance/customerTiers.ts'
import { storeAgent } from './store_finance/storeAgent.ts'
import { storeEconomy } from './store_finance/storeEconomy.ts'
import { storeOffers } from './store_finance/storeOffers.ts'
import { storeRoles } from './store_finance/storeRoles.ts'
import { storeSettings } from './store_finance/storeSettings.ts'
import { taxes } from './store_finance/taxes.ts'
import { appointments } from './storefront/appointments.ts'
import { firesPayments } from './storefront/firesPayments.ts'
import { offers } from './storefront/offers.ts'
import { reminders } from './storefront/remindCustomers.ts'
import { shortLinks } from './storefront/shortLinks.ts'
import { transportInvoices } from './transport/invoices.ts'
import { tripReminders } from './transport/remindTrips.ts'
import { transportRequests } from './transport/requests.ts'
import { waitingOrders } from './transport/storeOrders.ts'
import { whereabouts } from './transport/whereabouts.ts'
import { economy } from './wallet/economy.ts'
import { firePurchases } from './wallet/firePurchases.ts'
import { payouts } from './wallet/payouts.ts'
import { promoter } from './wallet/promoter.ts'

/**
 * The order matters wherever the addresses of two families overlap, as a router of the usual kind
 * tries its handlers in the order they were added. If one family has `/x/:id` and a later one
 * `/x/list`, a request for `/x/list` reaches the first, with "list" as its id. So a family with a
 * fixed word goes ahead of one that takes any word there. `consoleGuard` holds the first place;
 * look at what it registers before putting anything ahead of it. `gameFamilies` is spread because
 * an entry must be a single `Family`; its members keep their own order between `profileLists` and
 * `lobby`.
 */
export const families: Family[] = [
  consoleGuard,
  adminIdentities,
  purchaseReviews,
  withdrawalReviews,
  adminUsers,
  storeJobs,
  adminGifts,
  adminStores,
  adminMarket,
  adminGarageSales,
  adminChangelog,
  adminOffers,
  adminReferrals,
  adminPrices,
  adminRates,
  adminStats,
  platformWallet,
  myData,
  kyc,
  inventory,
  production,
  orders,
  offers,
  storeOffers,
  firesPayments,
  garageSales,
  pictures,
  documents,
  documentTemplates,
  appointments,
  reminders,
  tripReminders,
  calendars,
  storeSettings,
  storeRoles,
  storeAgent,
  accounts,
  platform,
  // Before `stores`: that takes any word in this place of an address for a store's slug.
  market,
  shortLinks,
  giftLinks,
  publicSite,
  stores,
  products,
  productImport,
  categories,
  travelPlans,
  customers,
  customerTiers,
  dashboard,
  orderDesk,
  invoiceTools,
  books,
  banksAndPayroll,
  taxes,
  suppliers,
  purchases,
  cash,
  shoppingLists,
  storeDelivery,
  sellers,
  tables,
  reports,
  storeEconomy,
  storeWallet,
  subscription,
  economy,
  firePurchases,
  payouts,
  promoter,
  raffles,
  referrals,
  sharing,
  cvs,
  profileLists,
  ...gameFamilies,
  lobby,
  whereabouts,
  transportRequests,
  transportInvoices,
  waitingOrders,
  inbox,
  chats,
  storeMessaging,
  marketing,
  push,
]
