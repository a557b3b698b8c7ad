export interface WantedFields {
  /**
   * Where they stand: an address under "/api" or a live event, then the way into its answer. Lists on
   * the way count for each of their rows.
   */
  in: string[]
  /** Each with what people lose without it. */
  fields: Record<string, string>
}

/**
 * What the client wants in answers and live events beyond what was agreed: the list of what a back end has
 * to add. `BARE=1 npm start` serves the site without all of it.
 */
export const wantedInAnswers: Record<string, WantedFields> = {
  'an order, as its store lists it': {
    in: [
      'GET /store/order/:storeId/orders/active',
      'GET /store/order/:storeId/orders/history rows',
      'GET /store/order/:storeId/invoice/:number order',
    ],
    fields: {
      change_fires: 'the change that goes back in Fires is also given in cash',
      scheduled_order: "Saturday's cake is baked today",
      rates: 'nobody reads the change of an order that is paid partly in Fires',
      'items.answers': 'nobody knows what to write on the cake',
      'items.travel_booking': 'nobody knows who travels',
      'items.holds_discount': "a customer's discount comes off twice",
      'items.ogt_claim_id': 'an offer counts for more units than it is for',
      appointments: 'a booking for May is ended at one press',
      corrected_by: 'an invoice and the one that corrects it are both collected',
      same_reference: 'one transfer pays two orders',
      'customer.phone': 'nobody can call who ordered',
    },
  },
  'an invoice': {
    in: ['GET /store/order/:storeId/invoice/:number order'],
    fields: {
      payment_status: 'what was paid is charged again',
      payment_method: 'a correction asks for what was paid already',
      total_bsv: 'a paid invoice changes its bolívares every morning',
      customer_id: 'the till forgets the discount of whoever returns something',
      discount_percentage: 'a correction takes another discount off',
    },
  },
  'an order, as its buyer lists it': {
    in: ['GET /store/order/my orders'],
    fields: { scheduled_order: 'a cake for the 30th reads as one for now' },
  },
  'a customer found at the till': {
    in: ['GET /store/:id/customers/search'],
    fields: {
      tier_id: 'products for their tier alone can be sold to nobody',
      discount_percentage: 'they pay without their discount',
      is_store_customer: 'they are registered a second time',
    },
  },
  'a ride or delivery': {
    in: ['GET /transport/requests requests', 'GET /transport/requests/:id request'],
    fields: {
      driver_username: "two who drive for one store can't tell whose a delivery is",
      cancelled_by_user_id: 'nobody reads who called it off',
      notes: "the driver doesn't know what to collect",
    },
  },
  'an order that waits for a driver': {
    in: ['GET /store/order/delivery/active'],
    fields: {
      notes: "the driver doesn't know what to collect",
      scheduled_at: "Friday's bread is brought today",
    },
  },
  "a store's wallet": {
    in: ['GET /store/:id/wallet store'],
    fields: {
      fires_payable_drivers: 'it pays out what it owes to drivers who are under way',
    },
  },
  'the totals of a sales report': {
    in: ['GET /store/:id/reports/kpi totals'],
    fields: { total_sales_bsv: "last month's bolívares change every morning" },
  },
}

/** Live events that nobody had agreed on. */
export const wantedEvents: Record<string, string> = {
  'transport:request_gone': 'a driver goes for a trip that somebody else has taken',
}

/** The same for what the client sends; an address alone means the call's own body or query. */
export const wantedInCalls: Record<string, WantedFields> = {
  "an invoice's edit": {
    in: ['PATCH /store/order/:id/invoice'],
    fields: { payment_seen: 'two enter a part of the money each, and one part is lost' },
  },
  'an hour that replaces another': {
    in: ['GET /store/:id/appointments/availability', 'POST /store/:id/appointments/hold'],
    fields: { replaces_hold_id: 'the hour that its holder changes reads as taken' },
  },
}
