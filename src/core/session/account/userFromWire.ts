/*
 * Builds the user that the session holds from what the back end sends. `normalizeUser` fills the
 * gaps of a single record with defaults, while `profileRecord` lays a profile answer over the user
 * known before, with roles and wallet address already chosen by the caller. A refreshed user
 * passes through both, in the order `profileRecord`, `normalizeUser`.
 */
import { toNumber } from '@/core/numbers'
import type { ProfileAnswer, User, UserRecord, WalletBalance } from '../user'
import { normalizeRoles } from './roles'

export function normalizeUser(record: UserRecord): User {
  // Taken out of the spread because it is folded into `security_answer`. That field wins whenever
  // it is present, even as null; `has_security_answer` counts only without it.
  const { has_security_answer, ...fields } = record
  // A single role outside an array is accepted as well. Missing roles become 'user', but an empty
  // array stays empty.
  const roles = record.roles ?? ['user']
  const storeId = record.home_store_id ?? null
  const slug = record.home_store_slug ?? null
  const name = record.home_store_name ?? null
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

/** The user from a profile answer. Fields that it lacks are taken from the user known before. */
export function profileRecord(
  profile: ProfileAnswer,
  previous: UserRecord | null,
  roles: string[],
  walletAddress: string | null | undefined,
): User & WalletBalance {
  // Without stats, both balances and the earned totals are read from an empty object; the balances
  // then become 0, not the previous values.
  const stats = profile.stats ?? {}
  const slug = profile.home_store_slug || previous?.home_store_slug || null
  // If the home store has changed, nothing known of the former one is kept: its id would bring its
  // rights along.
  const known = slug === (previous?.home_store_slug ?? null) ? previous : null
  // Example: the slug changes from 'a' to 'b' and the answer has no name. `known` is null, so the
  // name becomes null instead of staying that of 'a'.
  const name = profile.home_store_name || known?.home_store_name || null
  // Only the id, username, referrer code, KYC level, password flag and home store fall back to
  // `previous`. The other profile fields come from the answer alone: a missing `bio` becomes
  // undefined, even if one was known. Where `??` is used, a 0 or false from the answer is kept.
  return {
    id: profile.id ?? previous?.id ?? '',
    username: profile.username ?? previous?.username ?? '',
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
    home_store_id: profile.home_store_id ?? known?.home_store_id ?? null,
    home_store_slug: slug,
    home_store_name: name,
    home_store: profile.home_store_slug
      ? { slug: profile.home_store_slug, name }
      : (previous?.home_store ?? null),
  }
}
