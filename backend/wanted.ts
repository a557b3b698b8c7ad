/*
 * Keeps two lists for each kind of record that passes between client and back end: the field names
 * that were agreed on, and those still wanted, with what goes wrong without them. `record` ties
 * both lists to a type, so a field added to that type doesn't compile until it stands in one of
 * them. Its result is a plain `WireRecord` that can be walked at run time: `wanted.test.ts` calls
 * the GET places in `answers` and compares the fields that come back. `calls` describes what the
 * client sends, and `events` holds live events with just a reason.
 */
import type { Redemption } from '@/admin/reviewRecords'
import type { AdminUserRow, CredentialsReset, ResetRequest } from '@/admin/userRecords'
import type { TravelPlanChange } from '@/catalogue/records'
import type { CardProduct } from '@/chat/productCard'
import type { ChatMessageRecord } from '@/chat/records'
import type { GeneratedDocument } from '@/documents/records'
import type { GarageSaleProduct } from '@/market/garageRecords'
import type { TableCartItem } from '@/pos/tillRecords'
import type { MyOrder } from '@/profile/records'
import type { PublicRaffleView, RaffleDetail, RaffleListItem } from '@/raffles/records'
import type { InboxMetadata } from '@/shell/records'
import type { CashSessionSummary } from '@/store/money/cashRecords'
import type { SalesTotals } from '@/store/money/reportRecords'
import type { StoreWallet } from '@/store/money/storeWallet'
import type {
  BulkOrder,
  Invoice,
  InvoiceEdit,
  Order,
  OrderCreateItem,
  OrderItem,
  QrPaymentSession,
  TransportPaymentSession,
} from '@/store/orders/orderRecords'
import type { HoldRequest } from '@/store/people/appointmentRecords'
import type { FoundCustomer } from '@/store/people/customers'
import type { Product } from '@/store/records'
import type { StoreDeliveryOrder, TransportRequest } from '@/transport/records'
import type { FireRequest, WalletLookup } from '@/wallet/records'

/**
 * The fields that this client needs and the real back end doesn't have yet, by kind of record.
 * `BARE=1 npm start` serves the site without them.
 *
 * Each says what happens without it. "Money" comes first: people pay twice, or lose something.
 * "Time" is next: texts, appointments or errands are lost. "Later" may wait.
 */
export interface WireRecord {
  /**
   * The places of the record, as "GET /store/:storeId/wallet: store": a call under "/api", and the
   * path into its answer (in `calls`: into its body). For a list, every row counts.
   */
  in: string[]
  /** The fields that were agreed on, separated by spaces. */
  agreed: string[]
  /**
   * Keys are field names, values are sentences for people. The compiler doesn't check how a
   * sentence opens, as its type is a plain string, so "Money", "Time" or "Later" has to be put
   * there by hand. Some sentences lean on the one before: `usdt_equivalent` of a withdrawal says
   * "the same" and means the rate explained at `fiat_amount_ves`. Keep such neighbours together
   * when fields move. Once a field is agreed on, its name goes over to `agreed` and its sentence
   * goes away.
   */
  wanted: Record<string, string>
}

/**
 * Splits a line at its first space and repeats that with the rest until no space is left: 'hold_id
 * start_at end_at' gives 'hold_id' and the rest 'start_at end_at', which gives 'start_at' and
 * 'end_at'. A union of lines is split line by line, so it doesn't matter where a long list is
 * wrapped. Words need exactly one space between them, because a second one adds an empty word. A
 * plain `string` comes back as `string`, which covers any field name, and then nothing would be
 * asked for.
 */
type Words<Line extends string> = Line extends `${infer Word} ${infer Rest}`
  ? Word | Words<Rest>
  : Line

/** Makes the compiler ask for every field of a record: it must be either agreed or wanted. */
const record =
  <Fields>() =>
  <const Agreed extends string>(fields: {
    /**
     * Free text to the compiler, so a mistyped place shows up only when something calls it. The
     * test does that for places that begin with "GET " and reports those that yield no record;
     * other methods and live events, such as 'transport:chat_message', are passed over there. The
     * space after the colon matters: ': ' parts the address from the path into the answer, while
     * the colon in ':storeId' or 'transport:history' has none. A place may hold ': ' once at most,
     * as the test reads just the first two pieces.
     */
    in: string[]
    /**
     * `Agreed` is inferred from these lines as a union of their exact texts, which `Words` then
     * takes apart. That is why `Fields` is given in a call of its own: TypeScript doesn't infer
     * one type argument when another is written out. The names aren't held against `Fields`, so a
     * record may agree on more than its type has. 'a hand of poker' relies on that: its type has
     * only `min_raise`, yet 'total_pot' and 'flop_cards' are accepted. If a name is misspelt, the
     * field that it meant is asked for in `wanted`, provided the type has it.
     */
    agreed: Agreed[]
    /**
     * What `Fields` has beyond the agreed words, each with a required text, even where the field
     * is optional in its type. For 'an hour that is held', four keys less 'hold_id start_at
     * end_at' leave `expires_in_seconds`, and the entry doesn't compile without it. A key that was
     * agreed on, or that the type lacks, is refused as an excess property as long as some other
     * key is asked for. Only the names in `Fields` count, not the types of their values, so `{
     * ref: 1 }` is enough for a sign-in.
     */
    wanted: Record<Exclude<keyof Fields & string, Words<Agreed>>, string>
  }): WireRecord =>
    fields

/**
 * Leads each place one step deeper. One that has a path gets the name after a dot: with 'items',
 * 'GET /store/order/:storeId/orders/history: rows' ends in ': rows.items'. One without a path,
 * such as 'GET /store/order/:storeId/orders/active', gets ': items', which starts its path. The
 * test is for a colon with a space, because a bare colon is also found in ':storeId', and the name
 * would then end up in the address. Lists on the way need no mark, since their rows are gone
 * through one by one.
 */
const within = (places: string[], name: string) =>
  places.map((place) => (place.includes(': ') ? `${place}.${name}` : `${place}: ${name}`))

/**
 * Where whole orders are sent, for two entries of `answers`: 'an order' takes the places as they
 * are, and 'a line of an order' takes them through `within`, one step down at `items`. A place
 * added here counts for both, so its orders need to bring their `items` along, or the test reports
 * that it saw no lines there. 'recent.orders' is a path of two steps, and the place without a path
 * answers with the bare list. The test reads the five GET places and leaves out the two POST ones.
 */
const ORDERS = [
  'POST /store/order/create: order',
  'POST /store/order/create-bulk: orders',
  'GET /store/order/:storeId/orders/active',
  'GET /store/order/:storeId/orders/history: rows',
  'GET /store/:storeId/cash/sessions/:sessionId: orders',
  'GET /store/:storeId/economy/summary: recent.orders',
  'GET /store/:storeId/economy/orders-for-report: orders',
]
/**
 * Explains `is_payer` in two entries, a payment by QR and a driver's invoice. The agreed fields
 * there give the state of the payment, as `payment_status` or `status`, but none of them says who
 * has paid. Somebody whose connection broke off while paying, and who then finds the session paid,
 * can't tell their own payment from another person's by the state alone. A change to this sentence
 * shows in both entries.
 */
const PAID_BY_ANOTHER =
  'Money: after a lost connection, somebody reads that they have paid what another person paid'
/**
 * Kept out of `ORDERS`, since the order in this answer is described by another type, `Invoice`,
 * with agreed names of its own such as `subtotal_usdt` and `discount_usdt`. Among the orders, the
 * test would report those as 'an order: subtotal_usdt'. Its lines are of the same kind as those of
 * other orders, though, so 'a line of an order' adds this place to `ORDERS` before it goes down to
 * `items`. `:invoice` stands for the invoice's number and not the order's `id`: the test fills in
 * `invoice_number`.
 */
const INVOICE = 'GET /store/order/:storeId/invoice/:invoice: order'

/**
 * One entry for both directions, as a table's lines are read by GET and written by PUT: `answers`
 * and `calls` hold this same object, so a change here counts for both. `modifiers` is the one
 * field of `TableCartItem` outside the five agreed names, although a line of an order has it among
 * its agreed ones. The lists are kept apart by kind, and agreeing on a field for one says nothing
 * about another. A new field of `TableCartItem` has to be agreed on or explained once, here.
 */
const TABLE_LINE = record<TableCartItem>()({
  in: [
    'GET /store/:storeId/tables/:label: cart_items',
    'PUT /store/:storeId/tables/:label: cart_items',
  ],
  agreed: ['id name price_usdt accepts_fires quantity'],
  wanted: {
    modifiers:
      "Money: a table's extras are neither cooked nor charged when another till charges it",
  },
})

/**
 * The agreed names that two lists of raffles share. `myNumbers` and `isWinner` stay out, because
 * they are agreed for the lobby and a host's own raffles but still wanted for those that somebody
 * plays in. The first entry adds both and `participants`, which leaves `firesPaid` to explain; the
 * second adds just `participants`, which leaves three. `as const` is needed: without it these
 * lines would be plain `string`, `Words` would give `string` too, and `record` would stop asking
 * for fields in both entries.
 */
const RAFFLE = [
  'id code name description status mode visibility hostId hostUsername entryPriceFire',
  'entryPriceCoin potFires potCoins numbersRange numbersSold numbersReserved drawMode',
  'scheduledDrawAt startsAt endsAt createdAt termsConditions prizeMeta prizeImageBase64',
  'allowFiresPayment companyConfig winnerId winnerUsername winnerDisplayName winnerNumber',
] as const

/**
 * The test puts the key before a field that is on neither list, as 'a product: colour', so it
 * should read well there. Entries don't share their lists: `transport_status` is agreed for an
 * order and wanted for an invoice. A nested record has its own entry: 'a poker table' lists
 * `currentHand` as one name, and 'a hand of poker' lists what is inside. Where the type is written
 * out, such as `{ lastHand: object }`, the compiler can't ask for further fields; at GET places
 * the test finds them once a record brings them.
 */
export const answers: Record<string, WireRecord> = {
  'an order': record<Order>()({
    in: ORDERS,
    agreed: [
      'id code store_id invoice_number status payment_status payment_method type table_number',
      'created_at updated_at total_usdt total_bsv items notes customer customer_id customer_name',
      'customer_ci customer_address seller seller_id seller_display_name seller_username',
      'delivery_address delivery_info transport_status transport_driver_username',
      'transport_driver_user_id pickup_photo_url delivery_photo_url qr_session_id qr_expires_at total_fires',
    ],
    wanted: {
      change_fires: 'Money: the change that goes back in Fires is also given in cash',
      rates: "Money: staff don't see the change of an order that is paid partly in Fires",
      corrected_by: 'Money: an invoice and the one that corrects it are both collected',
      money_passed_on: 'Money: a payment that counts for the correction is given back as well',
      same_reference: 'Money: one transfer pays two orders, the second after the first has ended',
      scheduled_order: "Time: Saturday's cake is baked today",
      appointments: 'Time: one press completes a booking for May',
    },
  }),
  'a line of an order': record<OrderItem>()({
    in: within([...ORDERS, INVOICE], 'items'),
    agreed: ['id product_id product_name name quantity price_usdt modifiers'],
    wanted: {
      holds_discount: 'Money: a discount comes off twice when the sale is corrected',
      ogt_claim_id: 'Money: a corrected sale loses the offer that its buyer had claimed',
      answers: 'Time: nobody knows what to write on the cake',
      photos: 'Time: nobody sees the picture for a shirt until its second half is paid',
      travel_booking: "Time: the store doesn't know who travels",
    },
  }),
  "a line of a table's account": TABLE_LINE,
  'an invoice': record<Invoice>()({
    in: [INVOICE],
    agreed: [
      'id store_name created_at status payment_status payment_method customer customer_id type',
      'table_number seller customer_cv delivery_info items pickup_photo_url delivery_photo_url',
      'subtotal_usdt tax_usdt delivery_fee_usdt discount_usdt total_usdt total_bsv qr_session_id',
      'qr_expires_at total_fires',
    ],
    wanted: {
      change_fires: 'Money: a void gives back the change in Fires a second time',
      rates: 'Money: a buyer who has paid a part in Fires reads a wrong sum to pay',
      corrected_by: 'Money: the buyer pays both the invoice and its correction',
      money_passed_on: 'Money: the buyer asks for money back that counts for the correction',
      same_reference: 'Money: one transfer pays two orders, the second after the first has ended',
      discount_percentage: "Money: a correction uses today's discount, not that of the sale",
      scheduled_order: "Time: the buyer doesn't see the day",
      transport_status:
        'Time: a buyer who has confirmed a delivery is asked for it again on a second device',
      appointments: "Time: the buyer doesn't see the time",
    },
  }),
  'an order, as its buyer lists it': record<MyOrder>()({
    in: ['GET /store/order/my: orders'],
    agreed: ['id store_name store_slug status payment_status total_usdt invoice_number created_at'],
    wanted: { scheduled_order: 'Time: a cake for the 30th reads as one for now' },
  }),
  'a customer, as the till finds them': record<FoundCustomer>()({
    in: ['GET /store/:storeId/customers/search'],
    agreed: ['id full_name display_name username ci_full phone email is_cai is_store_customer'],
    wanted: {
      discount_percentage: 'Money: they pay the full price',
      tier_id: "Time: the till can't sell products that are only for their tier",
    },
  }),
  'a ride or a delivery': record<TransportRequest>()({
    in: [
      'GET /transport/requests: requests',
      'GET /transport/requests/:rideId: request',
      'GET /transport/requests/by-order/:orderId',
      'POST /transport/create: request',
      'POST /transport/:rideId/:step: request',
    ],
    agreed: [
      'id kind status requester_user_id requester_username requester_display_name driver_user_id',
      'store_id store_name order_id order_items from_location to_location scheduled_at route_snapshot',
      'pricing_snapshot fare_fires fare_usdt pickup_photo_url delivery_photo_url created_at',
    ],
    wanted: {
      notes: "Money: a delivery's driver doesn't know what to collect, nor a ride's where to wait",
      driver_username: "Time: two drivers of one store can't tell which delivery is whose",
      cancelled_by_user_id: "Later: it doesn't say who cancelled",
      driver_seen_at: 'Time: a passenger waits for a car whose phone died a quarter of an hour ago',
    },
  }),
  'an order that waits for a driver': record<StoreDeliveryOrder>()({
    in: ['GET /store/order/delivery/active'],
    agreed: [
      'id code status store_name store_location delivery_info delivery_fee_usdt items created_at',
    ],
    wanted: {
      notes: "Money: the driver doesn't know what to collect",
      scheduled_at: "Time: Friday's bread is brought today",
    },
  }),
  "a store's wallet": record<NonNullable<StoreWallet['store']>>()({
    in: ['GET /store/:storeId/wallet: store'],
    agreed: [
      'name fires_wallet_balance fires_commission_payable fires_commission_payable_platform',
      'fires_commission_payable_sellers store_wallet_address',
    ],
    wanted: {
      fires_payable_drivers: 'Money: an owner withdraws the Fires that the next driver is owed',
    },
  }),
  'the totals of sales': record<SalesTotals>()({
    in: ['GET /store/:storeId/reports/kpi: totals'],
    agreed: [
      'total_sales_usdt avg_ticket_usdt order_count_completed order_count_cancelled completion_rate',
      'commission_usdt',
    ],
    wanted: { total_sales_bsv: "Time: last month's bolívares change every morning" },
  }),
  "a shift's sum": record<CashSessionSummary>()({
    in: [
      'GET /store/:storeId/cash/sessions/:sessionId: summary',
      'POST /store/:storeId/cash/close: summary',
    ],
    agreed: ['order_count items_sold commission_usdt total_sales_usdt'],
    wanted: { total_sales_bsv: 'Time: its bolívares change every morning' },
  }),
  'a product': record<Product>()({
    in: ['GET /store/by-slug/:slug: products', 'GET /store/:storeId/products'],
    agreed: [
      'id name description category_id category_name price_usdt price price_fires stock',
      'override_stock min_stock_alert is_available unit sku is_menu_item has_modifiers',
      'default_duration_minutes assigned_tiers tier_visibility_affects_pos conjunto_users',
      'conjunto_user_id conjunto_user_name product_type service_subtype travel_plan_details',
      'accepts_fires is_active has_calendar image_url image_thumb_url image_urls images gallery',
      'updated_at links modifiers currency store_id store_slug store_name store_location',
      'store_contact_phone store_contact_email',
    ],
    wanted: {
      list_price_usdt: 'Later: a customer with a discount shares a price that holds only for them',
    },
  }),
  'an hour that is held': record<{ hold_id: 1; start_at: 1; end_at: 1; expires_in_seconds: 1 }>()({
    in: ['POST /store/:storeId/appointments/hold'],
    agreed: ['hold_id start_at end_at'],
    wanted: {
      expires_in_seconds: 'Time: a cart shows an appointment that somebody else has booked since',
    },
  }),
  'a raffle in a list': record<RaffleListItem>()({
    in: ['GET /raffles/v2: raffles', 'GET /raffles/v2/user/my-raffles: raffles'],
    agreed: [...RAFFLE, 'myNumbers isWinner participants'],
    wanted: { firesPaid: 'Later: "Mis Rifas" counts cash payments as Fires' },
  }),
  'a raffle that somebody plays in': record<RaffleListItem>()({
    in: ['GET /raffles/v2/user/participated-raffles: raffles'],
    agreed: [...RAFFLE, 'participants'],
    wanted: {
      myNumbers:
        'Later: "Mis Rifas" misses numbers and wins of raffles beyond the first page of the lobby',
      isWinner: 'Later: the same',
      firesPaid: 'Later: as in a list',
    },
  }),
  'a raffle in its room': record<RaffleDetail>()({
    in: ['GET /raffles/v2/:raffle'],
    agreed: ['raffle stats userNumbers winner winnerContact'],
    wanted: {
      pendingRequests:
        'Time: a host who has read the message of a payment finds it nowhere else, and its buyer waits',
    },
  }),
  'a raffle on its public page': record<PublicRaffleView['raffle']>()({
    in: ['GET /raffles/v2/public/:raffle: raffle'],
    agreed: [
      'id code name description hostUsername status mode visibility entryPriceFire entryPriceCoin',
      'potFires potCoins numbersRange numbersSold numbersReserved drawMode startsAt createdAt',
      'prizeImageBase64 prizeMeta',
    ],
    wanted: {
      scheduledDrawAt: "Time: buyers without an account don't see the day, and have no other page",
      winnerNumber: "Time: buyers without an account don't see who has won",
    },
  }),
  'what a message is about': record<InboxMetadata>()({
    in: ['GET /messages: messages.metadata'],
    agreed: [
      'type raffleCode winningNumber prizeAmount currency event_id gift_id coins_amount',
      'fires_amount amount claimed request_id kind pdf_url',
    ],
    wanted: {
      say_until:
        "Time: somebody who plays or works at the till doesn't notice that a guest, a buyer or a driver waits",
      store_slug: 'Time: a press on "Tu pedido está listo" opens nothing',
      invoice_number: 'Time: the same',
      url: 'Time: a press on "Nuevo pedido" opens nothing, nor one on a customer\'s question',
    },
  }),
  "a line of a ride's chat": record<ChatMessageRecord>()({
    in: ['transport:chat_message', 'transport:history'],
    agreed: ['id message_id userId user_id username message timestamp created_at isBot isError'],
    wanted: {
      requestId: "Later: the chats of a driver's two rides can mix until the page is loaded again",
    },
  }),
  'a product in a chat with its store': record<CardProduct>()({
    in: ['GET /store/messaging/:storeId/customer/conversation: messages.metadata.product'],
    agreed: ['id name description sku price image_url category_name'],
    wanted: { sold_out: 'Time: a customer comes for a product that has sold out since' },
  }),
  'a document that was made': record<GeneratedDocument>()({
    in: [
      'GET /documents/my-generated: documents',
      'GET /documents/store/:storeId/generated: documents',
    ],
    agreed: [
      'id order_item_id status pdf_url template_name store_name store_slug customer_name',
      'customer_email order_invoice_number completed_at created_at',
    ],
    wanted: {
      answers: 'Time: two letters look the same in the list, and the wrong one is handed in',
    },
  }),
  "a neighbour's own post": record<GarageSaleProduct>()({
    in: ['GET /user-garage-sales/dashboard: products'],
    agreed: [
      'id name description price_usdt product_type type stock image_url image_urls location_id',
      'community_name links views created_at',
    ],
    wanted: { moderation_status: 'Later: a seller waits for buyers of a post that was refused' },
  }),
  'whose wallet an address is': record<WalletLookup>()({
    in: ['GET /economy/wallet-lookup/:destination'],
    agreed: ['is_store_wallet store_name'],
    wanted: { owner_name: 'Money: one wrong digit sends Fires to a stranger, who keeps them' },
  }),
  "a purchase of Fires, as the platform's staff checks it": record<FireRequest>()({
    in: ['GET /economy/fire-requests: requests'],
    agreed: [
      'id username email amount reference status created_at review_notes reviewer_username',
      'reviewed_at',
    ],
    wanted: {
      fiat_amount_ves: "Money: staff don't see how many bolívares must have come",
      usdt_equivalent: "Money: staff don't see how many dollars must have come",
      tx_hash: "Money: staff can't look up a payment in USDT",
    },
  }),
  "a withdrawal, as the platform's staff pays it": record<Redemption>()({
    in: ['GET /market/redeems/list: redemptions'],
    agreed: [
      'id username email fires_amount created_at status cedula phone bank_name bank_code',
      'bank_account processed_by_username processed_at notes transaction_id proof_url reason',
    ],
    wanted: {
      payout_method: 'Money: a user who asked for USDT is paid at the bank',
      wallet_address: "Money: staff don't know where to pay it",
      network: 'Money: USDT sent over the wrong network is lost',
      verified_cedula:
        "Money: staff don't see that the payment goes to another person, as a thief with an unlocked phone",
      taken_by: 'Money: two administrators pay the same withdrawal, each at a bank',
      payout_notes: "Money: a store's withdrawal is paid into another account",
      fiat_amount_ves: 'Money: it is paid at the rate of the day of payment, not of the request',
      usdt_equivalent: 'Money: the same',
    },
  }),
  "an account, as the platform's staff lists it": record<AdminUserRow>()({
    in: ['GET /admin/users: users'],
    agreed: ['id username display_name tg_id coins_balance fires_balance roles'],
    wanted: {
      email:
        "Money: staff can't reset a stolen account to its owner's e-mail alone, and its thief is paid",
      phone: 'Money: the same. Null for an account without one',
    },
  }),
  'a reset account': record<CredentialsReset>()({
    in: ['POST /admin/users/:userId/reset-credentials'],
    agreed: ['success'],
    wanted: {
      temporary_password: "Time: staff have no password to give the owner, who can't sign in",
    },
  }),
  'a payment by QR': record<QrPaymentSession>()({
    in: ['GET /store/order/qr/:qrId'],
    agreed: [
      'qr_session_id store_id store_slug store_name total_fires qr_expires_at is_expired payment_status',
      'invoice_number',
    ],
    wanted: { is_payer: PAID_BY_ANOTHER },
  }),
  "a driver's invoice": record<TransportPaymentSession>()({
    in: ['GET /transport/payments/:rideBill: session'],
    agreed: ['total_fires status is_expired'],
    wanted: { is_payer: PAID_BY_ANOTHER },
  }),
  'a poker table in the lobby': record<{ is_own: boolean }>()({
    in: ['GET /poker/tables: tables'],
    agreed: [
      'id code name currency_type betting_structure small_blind big_blind max_seats seats_occupied',
      'host_username host_avatar status',
    ],
    wanted: { is_own: 'Later: a host who closed the page has to look for their table' },
  }),
  'a poker table': record<{ lastHand: object }>()({
    in: ['GET /poker/tables/:table'],
    agreed: ['table seats currentHand mySeat isHost'],
    wanted: { lastHand: "Later: players don't see how a hand ended" },
  }),
  'a hand of poker': record<{ min_raise: number }>()({
    in: ['GET /poker/tables/:table: currentHand'],
    agreed: ['total_pot current_bet current_round flop_cards turn_card river_card action_on_seat'],
    wanted: { min_raise: 'Later: a raise is refused as too small' },
  }),
  'who won a hand': record<{ hand_name: string; cards: object[] }>()({
    in: ['poker:hand_winner: winners'],
    agreed: ['username amount'],
    wanted: {
      hand_name: "Later: the losers don't see why",
      cards: 'Later: the same',
    },
  }),
  'a room of La Vieja': record<{ turn_seconds_left: number; rematch_player_ids: string[] }>()({
    in: ['GET /tictactoe/room/:room: room'],
    agreed: [
      'code status mode visibility bet_amount host_id pot_coins pot_fires prize_coins prize_fires',
      'player_x_id player_o_id player_x_username player_o_username player_x_ready player_o_ready',
      'player_x_left player_o_left opponent_type current_turn board winning_line winner_id',
      'is_participant rematch_count',
    ],
    wanted: {
      turn_seconds_left: 'Later: a player who comes back sees the countdown start again',
      rematch_player_ids: 'Later: a player who has asked for another game can ask again',
    },
  }),
}

/** The same for calls: fields that the client sends. */
export const calls: Record<string, WireRecord> = {
  'a move at a poker table': record<{ turn: string }>()({
    in: ['POST /poker/tables/:table/action'],
    agreed: ['action_type amount'],
    wanted: {
      turn: 'Money: a "Call" held up by a lost connection calls a higher bet in a later turn. Refuse it',
    },
  }),
  "an invoice's edit": record<InvoiceEdit>()({
    in: ['PATCH /store/order/:orderId/invoice'],
    agreed: ['notes table_number customer_id payment_method delivery_info'],
    wanted: { payment_seen: 'Money: when two people enter a part payment at once, one is lost' },
  }),
  'a line of a new order': record<OrderCreateItem>()({
    in: ['POST /store/order/create: items'],
    agreed: ['product_id quantity modifiers doc_forms cv_builder_id travel_booking appointment'],
    wanted: { ogt_claim_id: 'Money: only one of two offers in an order counts' },
  }),
  "a line of a table's account": TABLE_LINE,
  'one of several orders that are placed together': record<BulkOrder>()({
    in: ['POST /store/order/create-bulk: orders'],
    agreed: ['store_id subtotal_usdt delivery_fee_usdt total_usdt items delivery_info'],
    wanted: {
      client_request_id: 'Money: two tabs that order at the same time order everything twice',
    },
  }),
  "a trip's plan": record<Pick<TravelPlanChange, 'keeps_travellers'>>()({
    in: ['PUT /store/product/:productId/travel-plan'],
    agreed: [],
    wanted: {
      keeps_travellers: 'Money: travellers of a cancelled boat have no seat on the next one',
    },
  }),
  'an hour that is asked for': record<HoldRequest>()({
    in: ['GET /store/:storeId/appointments/availability', 'POST /store/:storeId/appointments/hold'],
    agreed: ['staff_id service_product_id start_at from to'],
    wanted: {
      replaces_hold_id:
        'Time: a customer who changes their appointment sees their own time as taken',
    },
  }),
  'a sign-in': record<{ ref: 1; ruvoToken: 1 }>()({
    in: ['POST /auth/otp/phone/verify-login'],
    agreed: ['phone code'],
    wanted: {
      ref: 'Money: the person who invited them earns nothing',
      ruvoToken: 'Money: their promoter earns nothing',
    },
  }),
  'a sign-in elsewhere': record<{ ref: 1; ruvoToken: 1 }>()({
    in: ['GET /auth/google/url', 'POST /auth/login-telegram'],
    agreed: ['mode next initData ref'],
    wanted: { ruvoToken: 'Money: their promoter earns nothing' },
  }),
  'a purchase of Fires': record<{ corrects: string }>()({
    in: ['POST /economy/request-fires'],
    agreed: ['payment_method amount bank_reference usdt_amount tx_hash network'],
    wanted: {
      corrects: 'Time: a request with a wrong amount waits for hours until staff reject it',
    },
  }),
  'a linked Telegram': record<{ initData: string }>()({
    in: ['POST /profile/:userId/link-telegram-manual'],
    agreed: ['tg_id'],
    wanted: { initData: 'Time: "Telegram" goes on opening a second, empty account' },
  }),
  'a reset': record<ResetRequest>()({
    in: ['POST /admin/users/:userId/reset-credentials'],
    agreed: [],
    wanted: { only: 'Money: a thief signs in again by the e-mail that they had linked' },
  }),
}

/** Live events that were not agreed on. */
export const events: Record<string, string> = {
  'transport:request_gone': 'Time: a driver sets out for a trip that somebody else has taken',
}
