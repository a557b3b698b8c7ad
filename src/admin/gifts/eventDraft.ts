import { toNumber } from '@/core/numbers'
import type { TargetSegment, WelcomeEvent, WelcomeEventFields } from '../giftRecords'

export const NEW_EVENT: WelcomeEventFields = {
  name: '',
  message: '',
  coins_amount: 0,
  fires_amount: 0,
  event_type: 'manual',
  target_segment: { type: 'all' },
  max_claims: null,
  max_per_user: 1,
  cooldown_hours: null,
  require_claim: true,
  auto_send: false,
  expires_hours: 72,
  priority: 0,
}

/** A stored rule as its form holds it. Fields that an older rule lacks get the values of a new one. */
export const draftOf = (event: Partial<WelcomeEvent>): WelcomeEventFields => ({
  name: event.name || '',
  message: event.message || '',
  coins_amount: toNumber(event.coins_amount),
  fires_amount: toNumber(event.fires_amount),
  event_type: event.event_type ?? NEW_EVENT.event_type,
  target_segment: event.target_segment ?? NEW_EVENT.target_segment,
  max_claims: event.max_claims ?? null,
  max_per_user: event.max_per_user ?? NEW_EVENT.max_per_user,
  cooldown_hours: event.cooldown_hours ?? null,
  require_claim: event.require_claim ?? true,
  auto_send: event.auto_send ?? false,
  expires_hours: event.expires_hours ?? NEW_EVENT.expires_hours,
  priority: event.priority ?? 0,
})

/** Whether a stored rule equals what was sent. */
export const holds = (event: WelcomeEvent, sent: WelcomeEventFields): boolean =>
  JSON.stringify(draftOf(event)) === JSON.stringify(draftOf(sent))

/** Changes the kind of receivers. "Existing" users are those registered at this moment. */
export const segmentOf = (type: string, earlier: TargetSegment = {}): TargetSegment => ({
  ...earlier,
  type,
  ...(type === 'existing_users' && { registered_before: new Date().toISOString() }),
})
