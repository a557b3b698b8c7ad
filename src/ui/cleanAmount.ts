/**
 * What is left of a typed amount: digits, one decimal point, at most `decimals` digits behind it.
 * "9,99" and "9.99" are the same; of "1.250,50" the last separator is the decimal one. A third
 * decimal is refused while typing, so nobody takes "1.000" for a thousand and sends one.
 */
export function cleanAmount(typed: string, decimals = 2): string {
  const text = typed.replace(/[^\d.,]/g, '')
  const point = Math.max(text.lastIndexOf('.'), text.lastIndexOf(','))
  if (point < 0) return text
  const separator = text[point]!
  const isGrouping = text.indexOf(separator) !== point
  const whole = text.slice(0, point).replace(/\D/g, '')
  const rest = text.slice(point + 1)
  if (isGrouping || decimals === 0) return whole + rest
  return `${whole || '0'}.${rest.slice(0, decimals)}`
}
