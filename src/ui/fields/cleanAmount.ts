/** The digits and separators of a typed or pasted text. The point of "Bs." doesn't count. */
export const amountKeys = (typed: string): string => typed.replace(/\p{L}+\.?|[^\d.,]/gu, '')

/** Where the decimals begin in a text of digits and separators; -1 when it has none. */
function decimalMark(text: string, grouping: string): number {
  const last = Math.max(text.lastIndexOf('.'), text.lastIndexOf(','))
  if (last < 0 || (text.includes('.') && text.includes(','))) return last
  if (text.length - last - 1 !== 3) return last
  if (text.indexOf(text[last]!) !== last) return -1
  const isGroup = grouping.includes(text[last]!) && /^[1-9]\d{0,2}$/.test(text.slice(0, last))
  return isGroup ? -1 : last
}

/**
 * The amount in a typed text, with a decimal point: "2.941,20" is "2941.20", "24.510" and "10,000"
 * are thousands, "12,5" and "12.5" the same.
 * It needs the whole typed text and never its own result, since each key can change what an earlier
 * separator means. One separator before three digits means thousands if `grouping` contains it: by
 * default both do, unless three decimals are allowed.
 */
export function cleanAmount(
  typed: string,
  decimals = 2,
  grouping = decimals < 3 ? '.,' : '',
): string {
  const text = amountKeys(typed)
  const mark = decimalMark(text, grouping)
  if (mark < 0) return text.replace(/\D/g, '')
  const whole = text.slice(0, mark).replace(/\D/g, '') || '0'
  const fraction = text.slice(mark + 1, mark + 1 + decimals)
  return fraction ? `${whole}.${fraction}` : whole
}

/** An amount as Venezuelans write it: "2941.2" is "2.941,20". */
export function groupAmount(amount: string): string {
  const [whole = '', fraction] = amount.split('.')
  const grouped = whole.replace(/^0+(?=\d)/, '').replace(/\B(?=(\d{3})+$)/g, '.')
  return fraction ? `${grouped},${fraction.padEnd(2, '0')}` : grouped
}
