import { readKept, type Shape } from '@/core/kept'
import { storedKeys, writeStored } from '@/core/storage'
import { DRAFTS } from './formerNames'
import { tabArea } from './privateDraft'
import { draftKey } from './storedSession'

/**
 * Offers the drafts that other users left in this tab under a name, each with its owner's id, and
 * deletes those taken.
 */
export function takeLeftDrafts<Draft>(
  name: string,
  shape: Shape<Draft>,
  take: (left: Draft, owner: string) => boolean,
): void {
  const area = tabArea()
  for (const key of storedKeys(DRAFTS, area)) {
    if (!key.endsWith(`:${name}`) || key === draftKey(name)) continue
    const left = readKept(key, shape, area)
    const owner = key.slice(DRAFTS.length, -name.length - 1)
    if (!left || take(left, owner)) writeStored(key, null, area)
  }
}
