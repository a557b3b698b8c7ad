/*
 * Joins the state of the separate back-end modules into one flat object, both as a type and as a
 * value. `World` inherits the fields of the slice types, and `createWorld` calls the matching seed
 * functions and spreads their results, so callers read a field straight from the world, as in
 * `world.stores`, with no level for the module in between. The two lists have to stay in step. A
 * slice with required fields that is named in the interface but not spread fails type checking;
 * one that is spread but not named gives no such error, and its fields then exist at run time
 * without being visible through `World`.
 */
import { type OrdersState, ordersState } from './orders.ts'
import { type OffersState, offersState } from './offers.ts'
import { type FiresPaymentsState, firesPaymentsState } from './firesPayments.ts'
import { type GarageSalesState, garageSalesState } from './garageSales.ts'
import { type PicturesState, picturesState } from './pictures.ts'
import { type DocumentsState, documentsState } from './documents.ts'
import { type AppointmentsState, appointmentsState } from './appointments.ts'
import { type CalendarsState, calendarsState } from './calendars.ts'
import { type StoreRolesState, storeRolesState } from './storeRoles.ts'
import { type StoreAgentState, storeAgentState } from './storeAgent.ts'
import { type AccountsState, accountsState } from './accounts.ts'
import { type DashboardState, dashboardState } from './dashboard.ts'
import { type ReportsState, reportsState } from './reports.ts'
import { type TablesState, tablesState } from './tables.ts'
import { type CashState, cashState } from './cash.ts'
import { type StoreMoneyState, storeMoneyState } from './storeMoney.ts'
import { type SellersState, sellersState } from './sellers.ts'
import { type StoreDeliveryState, storeDeliveryState } from './storeDelivery.ts'
import { type ShoppingListsState, shoppingListsState } from './shoppingLists.ts'
import { type MyDataState, myDataState } from './myData.ts'
import { type BooksState, booksState } from './books.ts'
import { type SuppliersState, suppliersState } from './suppliers.ts'
import { type PurchasesState, purchasesState } from './purchases.ts'
import { type KycState, kycState } from './kyc.ts'
import { type InventoryState, inventoryState } from './inventory.ts'
import { type ProductionState, productionState } from './production.ts'
import { type CustomersState, customersState } from './customerSeed.ts'
import { type MarketState, marketState } from './market.ts'
import { type ShortLinksState, shortLinksState } from './shortLinks.ts'
import { type StoresState, storesState } from './stores.ts'
import { type EconomyState, economyState } from './economy.ts'
import { type PayoutsState, payoutsState } from './payouts.ts'
import { type PromoterState, promoterState } from './promoter.ts'
import { type PublicSiteState, publicSiteState } from './publicSite.ts'
import { type GiftLinksState, giftLinksState } from './giftLinks.ts'
import { rafflesState } from './raffles/seed.ts'
import type { RafflesState } from './raffles/state.ts'
import { type ReferralsState, referralsState } from './referrals.ts'
import { type SharingState, sharingState } from './sharing.ts'
import { type CvsState, cvsState } from './cvs.ts'
import { type BingoTournamentState, bingoTournamentState } from './games/bingo/tournament.ts'
import { type GamesState, gamesState } from './games/games.ts'
import { type LobbyState, lobbyState } from './lobby.ts'
import { type InboxState, inboxState } from './inbox.ts'
import { type ChatsState, chatsState } from './chats.ts'
import { type StoreMessagingState, storeMessagingState } from './storeMessaging.ts'
import { transportState } from './transport/seed.ts'
import type { TransportState } from './transport/state.ts'
import { type PushState, pushState } from './push.ts'

export type { StoredUser } from './accounts.ts'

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

/**
 * The seed functions run again on every call, in this order and without arguments, so none of them
 * is handed another's slice here. Field names share one namespace: if two slices returned the same
 * key, the later spread would silently replace the earlier value, and the interface objects only
 * when the two declared types conflict. The spread copies just the top level. An array in a slice
 * is therefore the same array in the world, while assigning a new value to a world's field leaves
 * the object that the seed function returned unchanged. If one seed function throws, no world is
 * returned.
 */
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
