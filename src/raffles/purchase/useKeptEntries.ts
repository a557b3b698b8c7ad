import { useState } from 'react'
import { like } from '@/core/kept'
import { privateDraft } from '@/core/session/privateDraft'
import { type BuyerEntries, NO_ENTRIES } from './purchaseForm'

/**
 * What a buyer has typed for one raffle. It stays for the next purchase when one is given up, and
 * when the phone drops the page. Only the photo of the payment is lost with the page.
 */
export function useKeptEntries(code: string) {
  const draft = privateDraft(`raffle-request:${code}`, like(NO_ENTRIES))
  const [entries, setEntries] = useState(() => ({ ...NO_ENTRIES, ...draft.read() }))
  return {
    entries,
    keep(next: BuyerEntries) {
      setEntries(next)
      draft.write(Object.values(next).some(Boolean) ? { ...next, proof: null } : null)
    },
    forget() {
      setEntries(NO_ENTRIES)
      draft.write(null)
    },
  }
}
export type KeptEntries = ReturnType<typeof useKeptEntries>
