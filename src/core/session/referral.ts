import { readStored, readStoredJson, writeStored } from '@/core/storage'

const KEY = 'tq_referral_code'
const LIFETIME_MS = 604_800_000

interface StoredReferral {
  code?: string
  ts?: number
}

const isFresh = (stored: StoredReferral) => Date.now() - (stored.ts ?? 0) <= LIFETIME_MS

/** Keeps the code of whoever brought this visitor, for 7 days. */
export function captureReferral(code: string | null): void {
  const trimmed = code?.trim()
  if (trimmed) writeStored(KEY, { code: trimmed, ts: Date.now() })
  const stored = readStoredJson<StoredReferral>(KEY)
  if (stored && !isFresh(stored)) writeStored(KEY, null)
}

export function readReferral(): string | null {
  const stored = readStoredJson<StoredReferral>(KEY)
  return stored?.code && isFresh(stored) ? stored.code : null
}

/**
 * The invite of a promoter waits in the storage until its reader registers, or comes by a link of
 * somebody else, who would bring them for nothing: an invite counts before any other.
 */
export function captureInvite(params: URLSearchParams): void {
  const invite = params.get('ruvo')?.trim()
  if (invite || params.get('ref')?.trim()) writeStored('ruvo_token', invite || null)
}

/** The token of a promoter's link: every call that may make an account brings it along. */
export const readInvite = (): string | undefined => readStored('ruvo_token') ?? undefined
/** Whoever registers next on this device came by themselves. */
export const forgetInvite = () => writeStored('ruvo_token', null)
