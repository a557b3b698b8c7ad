import { type AccountsState, accountsState } from '../accounts/accounts.ts'
import { type InventoryState, inventoryState } from '../catalogue/inventory.ts'
import { type ProductionState, productionState } from '../catalogue/production.ts'
import { type PurchasesState, purchasesState } from '../catalogue/purchases.ts'
import { type ShoppingListsState, shoppingListsState } from '../catalogue/shoppingLists.ts'
import { type SuppliersState, suppliersState } from '../catalogue/suppliers.ts'
import { type ChatsState, chatsState } from '../chat/chats.ts'
import { type StoreMessagingState, storeMessagingState } from '../chat/storeMessaging.ts'
import { type CvsState, cvsState } from '../documents/cvs.ts'
import { type DocumentsState, documentsState } from '../documents/documents.ts'
import { type BingoTournamentState, bingoTournamentState } from '../games/bingo/tournament.ts'
import { type GamesState, gamesState } from '../games/games.ts'
import { type GarageSalesState, garageSalesState } from '../market/garageSales.ts'
import { type MarketState, marketState } from '../market/market.ts'
import { type CashState, cashState } from '../pos/cash.ts'
import { type TablesState, tablesState } from '../pos/tables.ts'
import { type GiftLinksState, giftLinksState } from '../profile/giftLinks.ts'
import { type KycState, kycState } from '../profile/kyc.ts'
import { type MyDataState, myDataState } from '../profile/myData.ts'
import { type ReferralsState, referralsState } from '../profile/referrals.ts'
import { type SharingState, sharingState } from '../profile/sharing.ts'
import { type PublicSiteState, publicSiteState } from '../public_site/publicSite.ts'
import { rafflesState } from '../raffles/seed.ts'
import type { RafflesState } from '../raffles/state.ts'
import { type InboxState, inboxState } from '../shell/inbox.ts'
import { type LobbyState, lobbyState } from '../shell/lobby.ts'
import { type PushState, pushState } from '../shell/push.ts'
import { type OrdersState, ordersState } from '../store/orders.ts'
import { type StoreMoneyState, storeMoneyState } from '../store/storeMoney.ts'
import { type StoresState, storesState } from '../store/stores.ts'
import { type DashboardState, dashboardState } from '../store_dashboard/dashboard.ts'
import { type ReportsState, reportsState } from '../store_dashboard/reports.ts'
import { type SellersState, sellersState } from '../store_dashboard/sellers.ts'
import { type StoreDeliveryState, storeDeliveryState } from '../store_dashboard/storeDelivery.ts'
import { type BooksState, booksState } from '../store_finance/books.ts'
import { type CalendarsState, calendarsState } from '../store_finance/calendars.ts'
import { type CustomersState, customersState } from '../store_finance/customerSeed.ts'
import { type StoreAgentState, storeAgentState } from '../store_finance/storeAgent.ts'
import { type StoreRolesState, storeRolesState } from '../store_finance/storeRoles.ts'
import { type AppointmentsState, appointmentsState } from '../storefront/appointments.ts'
import { type FiresPaymentsState, firesPaymentsState } from '../storefront/firesPayments.ts'
import { type OffersState, offersState } from '../storefront/offers.ts'
import { type ShortLinksState, shortLinksState } from '../storefront/shortLinks.ts'
import { transportState } from '../transport/seed.ts'
import type { TransportState } from '../transport/state.ts'
import { type EconomyState, economyState } from '../wallet/economy.ts'
import { type PayoutsState, payoutsState } from '../wallet/payouts.ts'
import { type PromoterState, promoterState } from '../wallet/promoter.ts'
import { type PicturesState, picturesState } from './pictures.ts'

export type { StoredUser } from '../accounts/accounts.ts'

/** Everything that the back end remembers; each family of calls owns a slice and seeds it. */
export interface World
  extends
    OrdersState,
    OffersState,
    FiresPaymentsState,
    GarageSalesState,
    PicturesState,
    DocumentsState,
    AppointmentsState,
    CalendarsState,
    StoreRolesState,
    StoreAgentState,
    AccountsState,
    MyDataState,
    BooksState,
    SuppliersState,
    PurchasesState,
    KycState,
    InventoryState,
    ProductionState,
    CustomersState,
    MarketState,
    ShortLinksState,
    StoresState,
    DashboardState,
    CashState,
    ShoppingListsState,
    StoreDeliveryState,
    SellersState,
    TablesState,
    ReportsState,
    StoreMoneyState,
    EconomyState,
    PayoutsState,
    PromoterState,
    PublicSiteState,
    GiftLinksState,
    RafflesState,
    ReferralsState,
    SharingState,
    CvsState,
    GamesState,
    BingoTournamentState,
    LobbyState,
    TransportState,
    InboxState,
    ChatsState,
    StoreMessagingState,
    PushState {}

export const createWorld = (): World => ({
  ...ordersState(),
  ...offersState(),
  ...firesPaymentsState(),
  ...garageSalesState(),
  ...picturesState(),
  ...documentsState(),
  ...appointmentsState(),
  ...calendarsState(),
  ...storeRolesState(),
  ...storeAgentState(),
  ...accountsState(),
  ...myDataState(),
  ...booksState(),
  ...suppliersState(),
  ...purchasesState(),
  ...kycState(),
  ...inventoryState(),
  ...productionState(),
  ...customersState(),
  ...marketState(),
  ...shortLinksState(),
  ...storesState(),
  ...dashboardState(),
  ...cashState(),
  ...shoppingListsState(),
  ...storeDeliveryState(),
  ...sellersState(),
  ...tablesState(),
  ...reportsState(),
  ...storeMoneyState(),
  ...economyState(),
  ...payoutsState(),
  ...promoterState(),
  ...publicSiteState(),
  ...giftLinksState(),
  ...rafflesState(),
  ...referralsState(),
  ...sharingState(),
  ...cvsState(),
  ...gamesState(),
  ...bingoTournamentState(),
  ...lobbyState(),
  ...transportState(),
  ...inboxState(),
  ...chatsState(),
  ...storeMessagingState(),
  ...pushState(),
})
