import { useState } from 'react'
import { wholeNumber } from '@/ui/fields/NumberField'

/**
 * The text of a field for a whole amount: what is being typed, and `shown` once the field is left.
 * Rewritten at each key, an emptied field would turn a typed 50 into 150, and "12,5" become 125.
 */
export function useTypedAmount(shown: string, onChange: (amount: number) => void) {
  const [typed, setTyped] = useState<string>()
  return {
    text: typed ?? shown,
    type: (text: string) => {
      setTyped(text)
      onChange(wholeNumber(text))
    },
    endTyping: () => setTyped(undefined),
  }
}
