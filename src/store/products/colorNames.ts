const COLORS: Record<string, string> = {
  rojo: '#ef4444',
  azul: '#3b82f6',
  verde: '#22c55e',
  amarillo: '#eab308',
  naranja: '#f97316',
  morado: '#a855f7',
  rosa: '#ec4899',
  negro: '#000000',
  blanco: '#ffffff',
  gris: '#6b7280',
  dorado: '#facc15',
  plateado: '#9ca3af',
}

const colorOf = (word: string): string | null =>
  Object.hasOwn(COLORS, word) ? COLORS[word]! : null

export interface NamedColor {
  label: string
  /** "#" and lower-case hex digits. */
  color: string | null
}

const NOTHING: NamedColor = { label: '', color: null }
const textOf = (value: unknown) => (typeof value === 'string' ? value.trim() : '')

/** Reads a colour that ends a name as a tag, which the label leaves out: "Camisa #rojo". */
export function parseColorTag(value: unknown): NamedColor {
  const text = textOf(value)
  if (!text) return NOTHING
  const words = text.split(/\s+/)
  const last = words.pop()!
  const tag = last.startsWith('#') ? last.slice(1).toLowerCase() : ''
  const isHex = /^([\da-f]{3}|[\da-f]{6})$/.test(tag)
  const color = isHex ? `#${tag}` : colorOf(tag)
  if (!color) return { label: text, color: null }
  const nameOfColor = isHex ? text : tag[0]!.toUpperCase() + tag.slice(1)
  return { label: words.join(' ') || nameOfColor, color }
}

/** Whether a name stands for a colour, as "Rojo" and "Camisa #rojo" do; "Queso amarillo" is a cheese. */
export function isColorName(name: unknown): boolean {
  const text = textOf(name)
  const tags = text.match(/#\w+/g) ?? []
  const isOneWord = !/\s/.test(text)
  return (
    tags.some((tag) => parseColorTag(tag).color !== null) ||
    (isOneWord && parseModifierColorFromName(text).color !== null)
  )
}

/** Finds a colour anywhere in an option's name, which stays whole: "Camisa roja #F00". */
export function parseModifierColorFromName(value: unknown): NamedColor {
  const label = textOf(value)
  if (!label) return NOTHING
  const hex = /#(?:[\da-f]{6}|[\da-f]{3})\b/i.exec(label)?.[0]
  // Accents belong to the word, so that "Azulón" isn't read as "azul".
  const words = label.toLowerCase().match(/[\p{L}\p{M}\p{N}_]+/gu) ?? []
  const named = words.find((word) => colorOf(word))
  return { label, color: hex?.toLowerCase() ?? (named ? colorOf(named) : null) }
}
