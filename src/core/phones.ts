/**
 * A phone number without punctuation, without the invisible marks of a copied one, and without the
 * zero that many write behind the country code.
 */
export const barePhone = (text: string): string =>
  text
    .replace(/[\s\p{Cf}\p{Pd}.()]/gu, '')
    .replace(/^00(?=[1-9]\d{8})/, '+')
    .replace(/^(\+?58)0(?=\d{10}$)/, '$1')

/** "0412-555 01 02" becomes "+584125550102". Any other text only loses its punctuation. */
export function normalizeVenezuelanPhone(text: unknown): string {
  const bare = typeof text === 'string' ? barePhone(text) : ''
  if (bare.startsWith('0')) return `+58${bare.slice(1)}`
  if (/^58\d{10}$/.test(bare)) return `+${bare}`
  return /^\d{10,}$/.test(bare) ? `+58${bare}` : bare
}
