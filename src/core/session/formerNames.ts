import { readStored, readStoredJson, storedKeys, writeStored } from '@/core/storage'

export const DRAFTS = 'tq_draft_v1:'

/**
 * Drafts that an earlier release named without `kept:` or `left:`, by the beginning of their names
 * today.
 */
const FORMER_NAMES = {
  'kept:': /^(awaited-purchases$|purchase$|unanswered:|game-results:|game-money$|planet-towers$)/,
  'left:': /^(sale:|store-messages$|ride-chats-seen$)/,
}

/** Joins two versions of a draft: an old tab goes on writing its own. */
function joined(now: unknown, former: unknown): unknown {
  if (Array.isArray(now) && Array.isArray(former)) return [...now, ...former]
  return typeof now === 'number' && typeof former === 'number' ? now + former : former
}

/** Moves each draft with a former name to its name of today. */
export function carryOverFormerNames(): void {
  for (const area of ['local', 'session'] as const) {
    for (const key of storedKeys(DRAFTS, area)) {
      const [, owner, name = ''] = /^([^:]*):(.*)$/s.exec(key.slice(DRAFTS.length)) ?? []
      const prefix = Object.entries(FORMER_NAMES).find(([, names]) => names.test(name))?.[0]
      if (!prefix || owner === 'shop') continue
      const today = `${DRAFTS}${owner}:${prefix}${name}`
      const isAlone = readStored(today, area) === null
      const former = isAlone
        ? readStored(key, area)
        : joined(readStoredJson(today, area), readStoredJson(key, area))
      writeStored(today, former, area)
      writeStored(key, null, area)
    }
  }
}
