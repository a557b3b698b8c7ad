/*
 * Seeds the accounts part of the shared world and puts together the routes that work on it. The
 * state starts with the people from PEOPLE and those from invitedPeople, all turned into full
 * users by the same mapping. Signing in and passwords are registered by their own modules on the
 * same router, and they read and change the same tokens, codes and users. Here remain the two
 * routes with which users read their own roles and profile.
 */
import type { ProfileAnswer } from '@/core/session/user'
import type { Family } from '../server/backend.ts'
import { OWNER_TG_ID, PASSWORD, PEOPLE, STORES, UNVERIFIED, walletOf } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { rolesOnPlatform } from '../server/stores.ts'
import type { StoredUser } from '../server/world.ts'
import { invitedPeople } from './invitedPeople.ts'
import { passwordRoutes } from './passwords.ts'
import { publicUser, signInRoutes } from './signIn.ts'

/**
 * Tokens, codes and password checks refer to a user by id, so an id must not change while the
 * state lives.
 */
export interface AccountsState {
  users: StoredUser[]
  /** The user ids by session token. */
  tokens: Map<string, string>
  /** The one-time codes that were sent: "<user id>:<purpose>", or the phone that signs in. */
  sentCodes: Set<string>
  /** The one-time codes that were checked: "<user id>:<purpose>". */
  verifiedCodes: Set<string>
  /** When each user last confirmed their password, by user id. */
  passwordChecks: Map<string, number>
}

/**
 * Merges these fields into World, so that `world.users` or `world.tokens` is typed wherever a
 * World is used.
 */
declare module '../server/world.ts' {
  interface World extends AccountsState {}
}

/**
 * Whoever isn't listed gets null for all three home store fields.
 */
const HOME_STORES = new Map([
  [PEOPLE.luis.id, STORES.espiga],
  [PEOPLE.sofia.id, STORES.espiga],
  [PEOPLE.daniela.id, STORES.aurora],
  [PEOPLE.teresa.id, STORES.pluma],
])

/**
 * A `created_at` in PEOPLE wins over the default, because the person is spread after it. Phone
 * numbers come from the position in the joined list, padded to four digits: position 7 gives 107,
 * then "0107", then +584145550107. Without the padding, the number would be too short for
 * phoneNumber to recognise. Invited people get the same password as the others but no ready-made
 * token, so they have to sign in first.
 */
export const accountsState = (): AccountsState => ({
  users: [
    ...Object.entries(PEOPLE).map(([username, person]) => ({
      username,
      created_at: '2025-03-01T12:00:00Z',
      ...person,
    })),
    ...invitedPeople().map((person) => ({ ...person, roles: ['user'] })),
  ].map(({ id, username, name, roles, created_at }, index) => ({
    id,
    username,
    display_name: name,
    email: `${username}@example.com`,
    phone: `+58414555${String(100 + index).padStart(4, '0')}`,
    is_phone_verified: true,
    tg_id: { maria: 700100, mavo: Number(OWNER_TG_ID) }[username] ?? null,
    avatar_url: null,
    created_at,
    roles,
    wallet_id: walletOf(id),
    wallet_address: walletOf(id),
    password: PASSWORD,
    security_question: '¿Cómo se llamaba tu primera mascota?',
    security_answer: 'canela',
    has_google: username === 'rosa',
    must_change_password: false,
    my_referrer_code: username,
    coins_balance: 2500,
    fires_balance: 500,
    experience: 120,
    total_games_played: 14,
    total_games_won: 5,
    kyc_level: UNVERIFIED.has(id) ? 0 : 1,
    home_store_id: HOME_STORES.get(id)?.id ?? null,
    home_store_slug: HOME_STORES.get(id)?.slug ?? null,
    home_store_name: HOME_STORES.get(id)?.name ?? null,
  })),
  // Known tokens, so that a test can begin signed in.
  tokens: new Map(Object.entries(PEOPLE).map(([username, { id }]) => [`token-${username}`, id])),
  sentCodes: new Set(),
  verifiedCodes: new Set(),
  passwordChecks: new Map(),
})

export const accounts: Family = {
  state: accountsState,
  routes(router, backend) {
    const { world } = backend
    signInRoutes(router, backend)
    passwordRoutes(router, backend)

    router.get('/roles/me', (req, res) => {
      const user = backend.userOf(req)
      // The roles are worked out for each request by rolesOnPlatform, as publicUser does too, so
      // `user.roles` alone may differ from this answer.
      res.json({ roles: rolesOnPlatform(world, user), wallet_address: user.wallet_address })
    })
    router.get('/profile/:id', (req, res) => {
      const user = backend.userOf(req)
      if (user.id !== req.params.id) return refuse(403, 'Solo puedes ver tu propio perfil')
      // Takes the balances out of the top level, since ProfileAnswer carries them in `stats`.
      const { coins_balance, fires_balance, ...profile } = publicUser(world, user)
      res.json({
        ...profile,
        stats: {
          coins_balance,
          fires_balance,
          total_coins_earned: 4200,
          total_fires_earned: 900,
        },
      } satisfies ProfileAnswer)
    })
  },
}
