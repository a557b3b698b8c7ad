import { timeHere } from '@/core/dates/backendClock'
import { like, readKept } from '@/core/kept'
import { readStored, writeStored } from '@/core/storage'

const KEY = 'tq_referral_code'
const LIFETIME_MS = 604_800_000

interface StoredReferral {
  code?: string
  ts?: number
}

const readReferrer = () => readKept(KEY, like<StoredReferral>({}))
const isFresh = (stored: StoredReferral) => Date.now() - (stored.ts ?? 0) <= LIFETIME_MS

/** Keeps the code of the user who has invited this visitor, for 7 days. */
export function captureReferral(code: string | null): void {
  const trimmed = code?.trim()
  if (trimmed) writeStored(KEY, { code: trimmed, ts: Date.now() })
  const stored = readReferrer()
  if (stored && !isFresh(stored)) writeStored(KEY, null)
}

export function readReferral(): string | null {
  const stored = readReferrer()
  return stored?.code && isFresh(stored) ? stored.code : null
}

const INVITE = 'ruvo_token'
const INVITED_AT = 'tq_invited_at'
/** Long enough for the next payday, when many register. Later a visitor counts as uninvited. */
const INVITE_LASTS_MS = 30 * 86_400_000

function keepInvite(token: string | null): void {
  writeStored(INVITE, token)
  writeStored(INVITED_AT, token && Date.now())
}

/**
 * Keeps a promoter's invitation until the visitor registers, or follows another user's link. It
 * counts before any such link, so if it stayed, the other user would have invited them for nothing.
 */
export function captureInvite(params: URLSearchParams): void {
  const invite = params.get('ruvo')?.trim()
  if (invite || params.get('ref')?.trim()) keepInvite(invite || null)
  // An older release has stored the invitation without its day.
  else if (!readStored(INVITED_AT)) keepInvite(readStored(INVITE))
}

/** The token of a promoter's invitation. Every call that may create an account sends it. */
export const readInvite = (): string | undefined =>
  Date.now() - Number(readStored(INVITED_AT)) <= INVITE_LASTS_MS
    ? (readStored(INVITE) ?? undefined)
    : undefined
/** Ends the invitation: the next user who registers on this device wasn't invited. */
export const forgetInvite = () => keepInvite(null)

const JUST_MADE_MS = 3_600_000

/** Google and Telegram don't say when they create an account: a new one ends the invitation. */
export function endUsedInvite({ created_at }: { created_at?: string }): void {
  if (Math.abs(Date.now() - timeHere(created_at)) < JUST_MADE_MS) forgetInvite()
}
