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

/** Keeps the code of whoever brought this visitor, for 7 days. */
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
/** Many register on payday. Who comes by themselves months later isn't the promoter's any more. */
const INVITE_LASTS_MS = 30 * 86_400_000

function keepInvite(token: string | null): void {
  writeStored(INVITE, token)
  writeStored(INVITED_AT, token && Date.now())
}

/**
 * The invite of a promoter waits in the storage until its reader registers, or comes by a link of
 * somebody else, who would bring them for nothing: an invite counts before any other.
 */
export function captureInvite(params: URLSearchParams): void {
  const invite = params.get('ruvo')?.trim()
  if (invite || params.get('ref')?.trim()) keepInvite(invite || null)
  // The version before this one kept none of their days.
  else if (!readStored(INVITED_AT)) keepInvite(readStored(INVITE))
}

/** The token of a promoter's link: every call that may make an account brings it along. */
export const readInvite = (): string | undefined =>
  Date.now() - Number(readStored(INVITED_AT)) <= INVITE_LASTS_MS
    ? (readStored(INVITE) ?? undefined)
    : undefined
/** Whoever registers next on this device came by themselves. */
export const forgetInvite = () => keepInvite(null)

const JUST_MADE_MS = 3_600_000

/** Google and Telegram make an account for whoever has none, and don't say so. */
export function endUsedInvite({ created_at }: { created_at?: string }): void {
  if (Math.abs(Date.now() - timeHere(created_at)) < JUST_MADE_MS) forgetInvite()
}
