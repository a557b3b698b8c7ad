import { isInApp } from '@/core/inApp'
import { randomId } from '@/core/numbers'
import { privateDraft } from '@/core/session/privateDraft'
import { draftKey } from '@/core/session/storedSession'
import { readStoredJson, storedKeys, writeStored } from '@/core/storage'
import type { Store } from '@/store/records'
import type { Counter, Sale } from './sale'

const PAGE = randomId()
const copiesOf = ({ id }: Store) => `shop:counter:${id}:`

/**
 * As the light goes, a browser dies with what its tabs kept. So the device has a copy of each open page's
 * sale, and the page a lock of its own: a copy without one was lost.
 */
export function outlastBrowser(store: Store, counter: Counter): void {
  // An application keeps its sale on the device anyway.
  if (isInApp()) return
  const name = copiesOf(store) + PAGE
  const copy = privateDraft<Sale>(name)
  void navigator.locks?.request(PAGE, { mode: 'shared' }, () => {
    const keep = () => copy.write(counter.sale())
    keep()
    counter.watch(keep)
    // Whoever closes the page, or loads it anew, has lost nothing; nor has whose session ended there.
    window.addEventListener('pagehide', () => writeStored(draftKey(name), null))
    return new Promise(() => undefined)
  })
}

/** Offers what pages had on the counter that died so, and forgets what was taken. */
export function takeLostSales(store: Store, take: (left: Sale) => boolean): void {
  const copies = draftKey(copiesOf(store))
  for (const key of storedKeys(copies)) {
    void navigator.locks?.request(key.slice(copies.length), { ifAvailable: true }, (lock) => {
      const left = lock && readStoredJson<Sale>(key)
      if (left && take(left)) writeStored(key, null)
    })
  }
}
