import type { Family } from './backend.ts'
import { accounts } from './accounts.ts'
import { myData } from './myData.ts'
import { kyc } from './kyc.ts'
import { inventory } from './inventory.ts'
import { production } from './production.ts'
import { orders } from './orders.ts'
import { offers } from './offers.ts'
import { storeOffers } from './storeOffers.ts'
import { firesPayments } from './firesPayments.ts'
import { garageSales } from './garageSales.ts'
import { pictures } from './pictures.ts'
import { documents } from './documents.ts'
import { documentTemplates } from './documentTemplates.ts'
import { appointments } from './appointments.ts'
import { platform } from './platform.ts'
import { dashboard } from './dashboard.ts'
import { storeSettings } from './storeSettings.ts'
import { storeRoles } from './storeRoles.ts'
import { storeAgent } from './storeAgent.ts'
import { calendars } from './calendars.ts'
import { orderDesk } from './orderDesk.ts'
import { reports } from './reports.ts'
import { storeEconomy } from './storeEconomy.ts'
import { storeWallet } from './storeWallet.ts'
import { tables } from './tables.ts'
import { cash } from './cash.ts'
import { shoppingLists } from './shoppingLists.ts'
import { storeDelivery } from './storeDelivery.ts'
import { sellers } from './sellers.ts'
import { invoiceTools } from './invoiceTools.ts'
import { books } from './books.ts'
import { banksAndPayroll } from './banksAndPayroll.ts'
import { taxes } from './taxes.ts'
import { suppliers } from './suppliers.ts'
import { purchases } from './purchases.ts'
import { market } from './market.ts'
import { shortLinks } from './shortLinks.ts'
import { stores } from './stores.ts'
import { economy } from './economy.ts'
import { payouts } from './payouts.ts'
import { promoter } from './promoter.ts'
import { raffles } from './raffles/routes.ts'
import { giftLinks } from './giftLinks.ts'
import { referrals } from './referrals.ts'
import { sharing } from './sharing.ts'
import { cvs } from './cvs.ts'
import { profileLists } from './profileLists.ts'
import { gameFamilies } from './games/games.ts'
import { transportInvoices } from './transport/invoices.ts'
import { transportRequests } from './transport/requests.ts'
import { waitingOrders } from './transport/storeOrders.ts'
import { whereabouts } from './transport/whereabouts.ts'
import { lobby } from './lobby.ts'
import { inbox } from './inbox.ts'
import { chats } from './chats.ts'
import { storeMessaging } from './storeMessaging.ts'
import { marketing } from './marketing.ts'
import { publicSite } from './publicSite.ts'
import { push } from './push.ts'
import { products } from './products.ts'
import { productImport } from './productImport.ts'
import { categories } from './categories.ts'
import { travelPlans } from './travelPlans.ts'
import { customers } from './customers.ts'
import { customerTiers } from './customerTiers.ts'

export const families: Family[] = [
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
  calendars,
  storeSettings,
  storeRoles,
  storeAgent,
  accounts,
  platform,
  // Before `stores`, which would take the product search for a store's slug.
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
  economy,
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
