/*
 * Decides whether a rule has a gift for a user at this moment. `reaches` reads the rule, the
 * user's earlier messages from it and the clock, and asks `belongsTo` last, which picks a test
 * from a table by the segment's type. Nothing is changed here, so an answer holds only until a
 * gift is delivered or claimed.
 */
import type { TargetSegment } from '@/admin/giftRecords'
import type { StoredUser, World } from '../server/world.ts'
import type { StoredMessage } from '../shell/inbox.ts'
import { isSoldOut, type StoredWelcomeEvent } from './giftBook.ts'

export const HOUR = 3_600_000
const DAY = 24 * HOUR
/** Users with fewer Fires than this count as short of money. */
const LOW_BALANCE = 50

/**
 * A date that can't be parsed counts as 0, the start of 1970, so such a user isn't new.
 */
const registeredAt = ({ created_at = '' }: StoredUser) => Date.parse(created_at) || 0
const isNew = (user: StoredUser) => registeredAt(user) > Date.now() - DAY
/**
 * Without a readable last visit, the registration date decides, so a fresh account isn't away.
 */
const isAwayFor = (user: StoredUser, days: number) =>
  (Date.parse(user.last_seen_at ?? '') || registeredAt(user)) < Date.now() - days * DAY

/**
 * A segment without a type means everybody, while a type that this table lacks reaches nobody.
 */
const SEGMENTS: Record<
  string,
  (user: StoredUser, segment: TargetSegment, world: World) => boolean
> = {
  all: () => true,
  first_time: isNew,
  inactive: (user, { days = 7 }) => isAwayFor(user, days),
  low_balance: ({ fires_balance }) => fires_balance < LOW_BALANCE,
  existing_users: (user, { registered_before = '' }) =>
    registeredAt(user) < Date.parse(registered_before),
  ruvo_referral: ({ id }, _, { referrals }) => referrals.some((one) => one.id === id),
}
/** Whether a user belongs to the group that a gift is for. */
export const belongsTo = (world: World, user: StoredUser, segment: TargetSegment) =>
  SEGMENTS[segment.type ?? 'all']?.(user, segment, world) ?? false

const HOURS_BETWEEN: Partial<Record<string, number>> = {
  daily: 24,
  weekly: 168,
  monthly: 720,
}

/** Whether a rule has a gift for a user who opens the platform now. */
export function reaches(world: World, event: StoredWelcomeEvent, user: StoredUser): boolean {
  const { id, event_type, max_per_user, cooldown_hours, target_segment } = event
  if (!event.is_active || isSoldOut(event)) return false
  // Accepted and expired gifts count as well, as long as their messages are stored.
  const earlier = world.inboxMessages.filter(
    ({ user_id, metadata }) => user_id === user.id && metadata?.event_id === id,
  )
  // Null means one gift in all, even for a daily rule.
  if (earlier.length >= (max_per_user ?? 1)) return false
  const isWaiting = ({ metadata, expires_at = Infinity }: StoredMessage) =>
    metadata?.type === 'welcome_event' && expires_at > Date.now()
  if (earlier.some(isWaiting)) return false
  // The longer pause wins: a weekly rule with a cooldown of 200 hours waits 200, not 168.
  const hours = Math.max(HOURS_BETWEEN[event_type] ?? 0, cooldown_hours ?? 0)
  const since = Date.now() - hours * HOUR
  if (earlier.some(({ created_at }) => Date.parse(created_at) > since)) return false
  if (event_type === 'first_login' && !isNew(user)) return false
  if (event_type === 'comeback' && !isAwayFor(user, 7)) return false
  return belongsTo(world, user, target_segment)
}
