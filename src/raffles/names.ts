import { plainText } from '@/core/search'

const wordsOf = (name: string) => plainText(name).match(/\p{L}+/gu) ?? []

/** "María P.": her neighbours know who that is, and nobody else does. */
export function shortName(name: string): string {
  const words = name.trim().split(/\s+/)
  // Of two given names and two surnames it is the first surname.
  const surname = words.length > 1 ? words[words.length >> 1] : undefined
  return surname ? `${words[0]} ${Array.from(surname)[0]}.` : words[0]!
}

const fits = (word: string, other: string) =>
  word === other || (Math.min(word.length, other.length) === 1 && word[0] === other[0])

/**
 * Whether a number runs in its account's own name. Hosts, and those who help them, also enter
 * numbers for people without an account. "María" and "María P." are María Pérez.
 */
export function isNamed(
  account: { display_name?: string | null; username?: string | null },
  written: string | null | undefined,
): boolean {
  const names = [wordsOf(account.display_name || account.username || ''), wordsOf(written ?? '')]
  const [fewer, more] = names.toSorted((one, other) => one.length - other.length)
  return fewer!.every((word) => more!.some((other) => fits(word, other)))
}
