import { digitsOf } from '@/core/typedNumbers'
import type { Supplier } from '@/store/stock/purchaseRecords'

export const RIF_LETTERS = ['J', 'V', 'E', 'C', 'G', 'P']

/** A Venezuelan tax id in its two parts. */
export interface Rif {
  letter: string
  digits: string
}

export const NO_RIF: Rif = { letter: 'J', digits: '' }

/** Reads a RIF in any notation. One without a letter takes the given one. */
export function parseRif(text: string | null | undefined, letter = NO_RIF.letter): Rif {
  const written = text?.trim().toUpperCase() ?? ''
  return {
    letter: RIF_LETTERS.find((known) => written.startsWith(known)) ?? letter,
    digits: digitsOf(written),
  }
}

/** "30791524-8": the last digit is the check digit. */
export const typingForm = (digits: string) => digits.replace(/(\d)(\d)$/, '$1-$2')

/** "J307915248"; empty without digits. */
export const storedRif = ({ letter, digits }: Rif) => digits && letter + digits

/** "J-30791524-8" */
export function formatRifForDisplay(text: string | null | undefined): string {
  const { letter, digits } = parseRif(text, '')
  if (!digits) return text?.trim().toUpperCase() ?? ''
  return [letter, typingForm(digits)].filter(Boolean).join('-')
}

export function supplierWithRif(suppliers: readonly Supplier[], rif: Rif): Supplier | undefined {
  const key = storedRif(rif)
  if (!key) return undefined
  return suppliers.find(
    ({ tax_id }) =>
      typeof tax_id === 'string' && tax_id.replaceAll('-', '').trim().toUpperCase() === key,
  )
}

/** Whether a RIF was typed that no supplier has. */
export const isNewRif = (rif: Rif, suppliers: readonly Supplier[]): boolean =>
  rif.digits !== '' && !supplierWithRif(suppliers, rif)
