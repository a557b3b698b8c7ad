/*
 * Brings the back end's differing user records into the one `User` shape that is held and stored.
 * `normalizeUser` keeps the fields a record has and fills in the required ones, while
 * `profileRecord` builds a user from named fields only and takes roles and wallet address from its
 * caller. Both reduce the security answer to a boolean. The rest reads from such data whether a
 * user owns the platform, and which form field a refused registration concerns.
 */
import type { BackendError } from './failures'
import { toNumber } from './numbers'
import { OWNER_IDENTITIES } from './settings'

export type RoleName = 'user' | 'vip' | 'moderator' | 'admin' | 'mavo' | 'ruvo' | 'transportista'

export interface HomeStore {
  /**
   * Absent when the store is known by its slug alone.
   */
  id?: string
  slug: string | null
  name: string | null
}

/** The signed-in user, as held and as stored. Sign-in answers may carry further fields. */
export interface User {
  id: string
  username: string
  display_name?: string
  nickname?: string
  bio?: string
  email?: string
  phone?: string | null
  is_phone_verified?: boolean
  tg_id?: string | number | null
  avatar_url?: string | null
  locale?: string
  is_verified?: boolean
  created_at?: string
  last_seen_at?: string
  /**
   * Lower case once `normalizeRoles` has run, so compare with lower-case names. Names outside
   * `RoleName` pass through as well.
   */
  roles: string[]
  wallet_id?: string
  wallet_address?: string | null
  security_question?: string | null
  /** Only whether one is set: the answer itself never reaches the storage. */
  security_answer?: boolean
  must_change_password?: boolean
  my_referrer_code?: string | null
  /**
   * May be text: `profileRecord` passes both balances on as they came, whereas it turns the totals
   * into numbers.
   */
  coins_balance?: number | string
  fires_balance?: number | string
  total_coins_earned?: number
  total_fires_earned?: number
  total_coins_spent?: number
  total_fires_spent?: number
  experience?: number
  total_games_played?: number
  total_games_won?: number
  kyc_level?: number
  home_store_id?: string | null
  home_store_slug?: string | null
  home_store_name?: string | null
  home_store?: HomeStore | null
}

type WireRole = string | { name?: string } | null
/** A user as any answer gives it: roles as texts or records, the rest perhaps absent. */
export type UserRecord = Partial<Omit<User, 'roles' | 'security_answer'>> & {
  roles?: WireRole[] | WireRole
  security_answer?: unknown
  has_security_answer?: boolean
}

const roleName = (role: WireRole) => (typeof role === 'string' ? role : (role?.name ?? ''))

/**
 * Null and nameless roles become '' and drop out: [{ name: 'Admin' }, null, 'VIP'] gives ['admin',
 * 'vip']. Duplicates stay.
 */
export const normalizeRoles = (roles: WireRole[]): string[] =>
  roles
    .map(roleName)
    .filter(Boolean)
    .map((name) => name.toLowerCase())

export function normalizeUser(record: UserRecord): User {
  // Taken out of the spread so that the user carries only the boolean `security_answer`. That key
  // decides whenever the record has it, even as null; `has_security_answer` counts only without
  // it.
  const { has_security_answer, ...fields } = record
  // Missing or null roles mean a plain user, but an empty list stays empty. A single role is
  // wrapped into a list further down: 'Admin' ends as ['admin'].
  const roles = record.roles ?? ['user']
  const storeId = record.home_store_id ?? null
  const slug = record.home_store_slug ?? null
  const name = record.home_store_name ?? null
  // The spread comes first so that the defaults below win over null or missing values.
  // `home_store` is always rebuilt from the three flat fields: a slug 'centro' alone gives { slug:
  // 'centro', name: null }, and neither id nor slug gives null.
  return {
    ...fields,
    id: record.id ?? '',
    username: record.username ?? '',
    my_referrer_code: record.my_referrer_code || record.username || null,
    roles: normalizeRoles(Array.isArray(roles) ? roles : [roles]),
    security_answer: Boolean(
      'security_answer' in record ? record.security_answer : has_security_answer,
    ),
    security_question: record.security_question ?? null,
    wallet_address: record.wallet_address ?? null,
    must_change_password: Boolean(record.must_change_password),
    home_store_id: storeId,
    home_store_slug: slug,
    home_store_name: name,
    home_store: storeId ? { id: storeId, slug, name } : slug ? { slug, name } : null,
  }
}

/**
 * Balances and earned totals come inside `stats`, while the spent totals stand on the profile
 * itself.
 */
export type ProfileAnswer = UserRecord & {
  stats?: Partial<
    Pick<User, 'coins_balance' | 'fires_balance' | 'total_coins_earned' | 'total_fires_earned'>
  >
}

/** The user built from a profile answer; what the answer lacks comes from the user known before. */
export function profileRecord(
  profile: ProfileAnswer,
  previous: UserRecord | null,
  roles: string[],
  walletAddress: string | null | undefined,
): User {
  // An answer without `stats` yields 0 for the balances and earned totals, not the previous
  // amounts.
  const { stats = {} } = profile
  // With `||`, an empty slug also falls back to the previous one.
  const slug = profile.home_store_slug || previous?.home_store_slug || null
  const name = profile.home_store_name || previous?.home_store_name || null
  // Only the home store, referrer code, KYC level and password flag fall back to `previous`. A
  // field that isn't named here is lost, even if the profile has it, so a new `User` field needs
  // its own line.
  return {
    id: profile.id ?? '',
    username: profile.username ?? '',
    display_name: profile.display_name,
    nickname: profile.nickname,
    bio: profile.bio,
    email: profile.email,
    tg_id: profile.tg_id,
    avatar_url: profile.avatar_url,
    locale: profile.locale,
    is_verified: profile.is_verified,
    created_at: profile.created_at,
    last_seen_at: profile.last_seen_at,
    wallet_id: profile.wallet_id,
    roles,
    wallet_address: walletAddress ?? null,
    phone: profile.phone || null,
    is_phone_verified: Boolean(profile.is_phone_verified),
    security_answer: Boolean(profile.security_answer || profile.has_security_answer),
    security_question: profile.security_question || null,
    coins_balance: stats.coins_balance ?? 0,
    fires_balance: stats.fires_balance ?? 0,
    total_coins_earned: toNumber(stats.total_coins_earned),
    total_fires_earned: toNumber(stats.total_fires_earned),
    total_coins_spent: toNumber(profile.total_coins_spent),
    total_fires_spent: toNumber(profile.total_fires_spent),
    experience: toNumber(profile.experience),
    total_games_played: toNumber(profile.total_games_played),
    total_games_won: toNumber(profile.total_games_won),
    my_referrer_code: profile.my_referrer_code ?? previous?.my_referrer_code,
    kyc_level: profile.kyc_level ?? previous?.kyc_level,
    must_change_password: profile.must_change_password ?? previous?.must_change_password,
    home_store_id: profile.home_store_id ?? previous?.home_store_id ?? null,
    home_store_slug: slug,
    home_store_name: name,
    home_store: profile.home_store_slug
      ? { slug: profile.home_store_slug, name }
      : (previous?.home_store ?? null),
  }
}

/**
 * Entries of `owners` must be lower case to match a username, as only the username is lowered. The
 * `tg_id` is compared as text, so 42 matches '42'.
 */
export const isPlatformOwner = (user: User | null, owners = OWNER_IDENTITIES): boolean =>
  user !== null &&
  owners.some((owner) => owner === user.username.toLowerCase() || owner === String(user.tg_id))

/**
 * A row applies when the status is equal and the message contains all its parts. The parts must be
 * lower case, because the message is lowered before the search.
 */
const REGISTRATION_ERRORS: [status: number, parts: string[], field: string, text: string][] = [
  [400, ['formato de email inválido'], 'email', 'Email inválido'],
  [400, ['email inválido'], 'email', 'Email inválido'],
  [400, ['contraseña debe tener al menos 6'], 'password', 'Mínimo 6 caracteres'],
  [
    400,
    ['usuario debe tener entre 3 y 20'],
    'username',
    'El usuario debe tener entre 3 y 20 caracteres',
  ],
  [400, ['solo puede contener letras'], 'username', 'Solo letras, números y guiones bajos'],
  [
    400,
    ['todos los campos son requeridos'],
    'form',
    'Por favor completa todos los campos requeridos',
  ],
  [409, ['correo', 'ya está registrado'], 'email', 'Este correo ya está registrado'],
  [409, ['usuario', 'ya está registrado'], 'username', 'Este usuario ya está registrado'],
]

/** Puts a refused registration's text beside the field that it is about. */
export function registrationFieldErrors(
  status: number | undefined,
  body: BackendError | undefined,
  message: string,
): Record<string, string> {
  // A blank `error` counts as missing, so `message` is searched instead. Several rows may apply,
  // and the last one for a field wins: 'Formato de email inválido' with 400 fits the first two
  // rows and gives one `email` entry. No match gives an empty record.
  const text = (body?.error?.trim() || message).toLowerCase()
  return Object.fromEntries(
    REGISTRATION_ERRORS.filter(
      ([known, parts]) => known === status && parts.every((part) => text.includes(part)),
    ).map(([, , field, shown]) => [field, shown]),
  )
}
