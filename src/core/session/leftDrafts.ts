import { readKept, type Shape } from '@/core/kept'
import { storedKeys, writeStored } from '@/core/storage'
import { DRAFTS } from './formerNames'
import { tabArea } from './privateDraft'
import { draftKey } from './storedSession'

/** Offers the drafts that other users left in this tab under a name, and deletes those taken. */
export function takeLeftDrafts<Draft>(
  name: string,
  shape: Shape<Draft>,
  take: (left: Draft) => boolean,
): void {
  const area = tabArea()
  for (const key of storedKeys(DRAFTS, area)) {
    if (!key.endsWith(`:${name}`) || key === draftKey(name)) continue
    const left = readKept(key, shape, area)
    if (!left || take(left)) writeStored(key, null, area)
  }
}
