/*
 * Supplies the gifts' state at the start: three rules and the book of what was given before.
 * `event` fills in the defaults of a rule. The book has to agree with the rules: their 500, 318
 * and 94 claims make the 912 in `byEvents`, and their coins add up to 252,800. `giftsState` is a
 * function, so each call builds new objects, which matters because `noteGift` changes them in
 * place.
 */
import type { GiftsState, StoredWelcomeEvent } from './giftBook.ts'

/**
 * The given fields are spread last, so they replace the defaults. A rule that says nothing else is
 * inactive, is for everybody, has no maximum and gives each user one gift.
 */
const event = (
  fields: Pick<StoredWelcomeEvent, 'id' | 'name' | 'message' | 'event_type'> &
    Partial<StoredWelcomeEvent>,
): StoredWelcomeEvent => ({
  coins_amount: 0,
  fires_amount: 0,
  target_segment: { type: 'all' },
  max_claims: null,
  max_per_user: 1,
  cooldown_hours: null,
  require_claim: true,
  auto_send: false,
  expires_hours: 72,
  priority: 0,
  is_active: false,
  total_claims: 0,
  total_coins_claimed: 0,
  ...fields,
})

/**
 * Of the two active rules, one has no gifts left. The other welcomes new users, with the gift that
 * the tour names.
 */
export const giftsState = (): GiftsState => ({
  welcomeEvents: [
    event({
      id: 'domingo-de-juegos',
      name: 'Domingo de juegos',
      message: 'Monedas para la mesa que quieras. ¡Suerte!',
      event_type: 'weekly',
      coins_amount: 150,
      max_claims: 500,
      is_active: true,
      total_claims: 500,
      total_coins_claimed: 75_000,
    }),
    event({
      id: 'welcome-2026',
      name: 'Bienvenida 2026',
      message: 'Un regalo para que estrenes las mesas, las rifas y las tiendas.',
      event_type: 'first_login',
      target_segment: { type: 'first_time' },
      coins_amount: 500,
      fires_amount: 100,
      tutorial_id: 'welcome',
      is_active: true,
      total_claims: 318,
      total_coins_claimed: 159_000,
    }),
    event({
      id: 'te-extranamos',
      name: 'Te extrañamos',
      message: 'Volviste, y eso se celebra.',
      event_type: 'comeback',
      target_segment: { type: 'inactive', days: 30 },
      coins_amount: 200,
      fires_amount: 10,
      max_claims: 1000,
      total_claims: 94,
      total_coins_claimed: 18_800,
    }),
  ],
  giftBook: {
    byEvents: { claims: 912, coins: 252_800, fires: 32_740 },
    byStaff: { claims: 46, coins: 9200, fires: 1150 },
    receivers: new Map(),
    returned: new Set(),
  },
})
