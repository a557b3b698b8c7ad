/*
 * Asks the transport service for a delivery quote and keeps the outcome for one card. The store id
 * and kind are added here, so callers give just the places.
 */
import { useState } from 'react'
import { getBackendErrorMessage } from '@/core/net/failures'
import type { WireId } from '@/core/wire'
import { useWrite } from '@/core/writes/useWrite'
import { transportOperations } from '@/transport/operations'
import type { TransportQuote, TransportQuoteRequest } from '@/transport/records'

/**
 * The origin may be left out, as the first card does when it sends a destination alone.
 */
type Way = Pick<TransportQuoteRequest, 'from_location' | 'to_location'>

/** A card's last quote, or a text that says why there is none. */
export function useRouteQuote(
  store_id: WireId,
  failure: string,
  onQuote?: (quote: TransportQuote | null) => void,
) {
  const [quote, setQuote] = useState<TransportQuote | null>(null)
  const [error, setError] = useState('')
  // Takes an optional error text, so a click handler has to wrap it, or the event would arrive as
  // that text.
  const clear = (text = '') => {
    setQuote(null)
    setError(text)
  }
  const quoting = useWrite({
    send: async (way: Way) => {
      setError('')
      const answer = await transportOperations.quote({ kind: 'delivery', store_id, ...way })
      return answer?.quote ?? null
    },
    refreshes: { nothingBecause: 'a quote changes nothing' },
    failure: null,
    // An answer without a quote also ends here, with null, and onQuote must cope with that.
    onSuccess: (answer) => {
      setQuote(answer)
      onQuote?.(answer)
    },
    // Drops the earlier quote too, so its figures do not stand beside the message.
    onFailure: (cause) => clear(getBackendErrorMessage(cause, failure)),
  })
  return { quote, error, setError, clear, ask: quoting.run, isRunning: quoting.isRunning }
}
