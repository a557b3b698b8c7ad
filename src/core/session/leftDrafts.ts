import { readStoredJson, storedKeys, writeStored } from '@/core/storage'
import { tabArea } from './privateDraft'
import { DRAFTS, draftKey } from './storedSession'

/** Offers what others left in this tab under a name, and forgets what was taken. */
export function takeLeftDrafts<Draft>(name: string, take: (left: Draft) => boolean): void {
  const area = tabArea()
  for (const key of storedKeys(DRAFTS, area)) {
    if (!key.endsWith(`:${name}`) || key === draftKey(name)) continue
    const left = readStoredJson<Draft>(key, area)
    if (!left || take(left)) writeStored(key, null, area)
  }
}
