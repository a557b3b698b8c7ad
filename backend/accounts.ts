/*
 * Seeds a set of users with ready-made session tokens and answers the requests for signing in,
 * signing out, roles, profile and password checks. Signing in looks a user up in the shared world,
 * stores a new random token under their id and sends both token and user back. The later routes
 * get the user from the request through backend.userOf, so they depend on that token being in
 * world.tokens. Whatever leaves here as a user goes through publicUser first, which keeps the
 * password and the security answer out.
 */
import { randomUUID } from 'node:crypto'
import type { User } from '@/core/user'
import type { Family } from './backend.ts'
import { PASSWORD, PEOPLE, STORES, walletOf } from './people.ts'
import { refuse } from './refusal.ts'

/** A user with what only the back end knows. */
export interface StoredUser extends Omit<
  User,
  'security_answer' | 'coins_balance' | 'fires_balance'
> {
  /**
   * Null means that the account has no password yet, which the password check answers differently
   * from a wrong one.
   */
  password: string | null
  security_answer: string | null
  has_google: boolean
  coins_balance: number
  fires_balance: number
}

export interface AccountsState {
  users: StoredUser[]
  /** Bearer tokens and whose they are. */
  tokens: Map<string, string>
  /** One-time codes that were verified: "<user id>:<purpose>". */
  verifiedCodes: Set<string>
}

export const ONE_TIME_CODE = '123456'

/** Who belongs to which store; everybody else belongs to none. */
const HOME_STORES = new Map([
  [PEOPLE.luis.id, STORES.espiga],
  [PEOPLE.sofia.id, STORES.espiga],
])

/**
 * Builds a new array, map and set on each call, so two states share none of them. The position in
 * PEOPLE ends the phone number: the first person gets +584145550100, the second +584145550101.
 */
export const accountsState = (): AccountsState => ({
  users: Object.entries(PEOPLE).map(([username, { id, name, roles }], index) => ({
    id,
    username,
    display_name: name,
    email: `${username}@example.com`,
    phone: `+58414555010${index}`,
    is_phone_verified: true,
    tg_id: username === 'maria' ? 700100 : null,
    avatar_url: null,
    created_at: '2025-03-01T12:00:00Z',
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
    kyc_level: 1,
    home_store_id: HOME_STORES.get(id)?.id ?? null,
    home_store_slug: HOME_STORES.get(id)?.slug ?? null,
    home_store_name: HOME_STORES.get(id)?.name ?? null,
  })),
  // A token that is known beforehand, so that a test can begin signed in.
  tokens: new Map(Object.entries(PEOPLE).map(([username, { id }]) => [`token-${username}`, id])),
  verifiedCodes: new Set(),
})

/** A user as the answers show it. */
export function publicUser(user: StoredUser) {
  // The three names are taken out just to keep them from `fields`. Any field added to StoredUser
  // later is shown in answers unless it is listed here too.
  const { password, security_answer, has_google, ...fields } = user
  return { ...fields, has_security_answer: security_answer !== null }
}

export const accounts: Family = {
  routes(router, backend) {
    const { world } = backend
    // Just the typed text is trimmed and lower-cased, so " Maria " finds "maria", but a stored
    // name or e-mail with capitals would not be found.
    const find = (identifier: string) =>
      world.users.find((user) =>
        [user.username, user.email, user.phone].includes(identifier.trim().toLowerCase()),
      )
    // Adds a token without removing earlier ones, so a user can be signed in on several devices.
    const signIn = (user: StoredUser) => {
      const token = randomUUID()
      world.tokens.set(token, user.id)
      return { token, user: publicUser(user) }
    }

    router.post('/auth/login-email', (req, res) => {
      const user = find(String(req.body.email))
      // An unknown user and a wrong password get the same answer, which doesn't tell whether the
      // account exists.
      if (!user || user.password !== req.body.password) return refuse(401, 'Credenciales inválidas')
      res.json(signIn(user))
    })
    router.post('/auth/logout', (req, res) => {
      backend.userOf(req)
      // The map is keyed by the bare token, hence the prefix is cut off. Other sessions of the
      // same user go on.
      world.tokens.delete(String(req.headers.authorization).replace('Bearer ', ''))
      res.json({ success: true })
    })
    router.get('/roles/me', (req, res) => {
      const { roles, wallet_address } = backend.userOf(req)
      res.json({ roles, wallet_address })
    })
    router.get('/profile/:id', (req, res) => {
      const user = backend.userOf(req)
      if (user.id !== req.params.id) return refuse(403, 'Solo puedes ver tu propio perfil')
      // The balances move from the top level into `stats`, and the profile doesn't repeat them.
      const { coins_balance, fires_balance, ...profile } = publicUser(user)
      res.json({
        ...profile,
        stats: {
          coins_balance,
          fires_balance,
          total_coins_earned: 4200,
          total_fires_earned: 900,
        },
      })
    })
    router.post('/profile/:id/check-password', (req, res) => {
      const user = backend.userOf(req)
      if (user.id !== req.params.id) return refuse(403, 'No autorizado')
      // Has to come before the comparison: otherwise an account without a password would get a 401
      // and the client would miss the flag to create one.
      if (user.password === null) {
        return refuse(400, 'La cuenta no tiene contraseña', { requiresPasswordCreation: true })
      }
      if (user.password !== req.body.password) return refuse(401, 'Contraseña incorrecta')
      res.json({ valid: true })
    })
  },
}
