import { useState } from 'react'
import { like } from '@/core/kept'
import { privateDraft } from '@/core/session/privateDraft'
import { type BuyerEntries, NO_ENTRIES } from './purchaseForm'

/**
 * What a buyer has typed for one raffle stays for the next numbers when a purchase is given up, and
 * outlasts a page that the phone drops meanwhile. Only the photo of the payment goes with the page.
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
