import { readStored, readStoredJson, storedKeys, writeStored } from '@/core/storage'

export const DRAFTS = 'tq_draft_v1:'

/** Drafts that began with neither `kept:` nor `left:` in earlier releases, by what they begin with today. */
const FORMER_NAMES = {
  'kept:': /^(awaited-purchases$|unanswered:|game-results:|game-money$|planet-towers$)/,
  'left:': /^(sale:|store-messages$|ride-chats-seen$)/,
}

/** Both may have grown: an old tab goes on writing its own. */
function joined(now: unknown, former: unknown): unknown {
  if (Array.isArray(now) && Array.isArray(former)) return [...now, ...former]
  return typeof now === 'number' && typeof former === 'number' ? now + former : former
}

/** Gives each draft that lies under a former name its name of today. */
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
