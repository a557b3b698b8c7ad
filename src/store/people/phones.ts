/** "0412-555 01 02" is "+584125550102"; what is no phone only loses its punctuation. */
export function normalizeVenezuelanPhone(text: unknown): string {
  const bare = typeof text === 'string' ? text.replace(/[\s\-.()]/g, '') : ''
  if (bare.startsWith('0')) return `+58${bare.slice(1)}`
  if (/^58\d{10}$/.test(bare)) return `+${bare}`
  return /^\d{10,}$/.test(bare) ? `+58${bare}` : bare
}
