import { plainText } from '@/core/search'

const wordsOf = (name: string) => plainText(name).match(/\p{L}+/gu) ?? []

/** "María P.": her neighbours know who that is, strangers don't. */
export function shortName(name: string): string {
  const words = name.trim().split(/\s+/)
  // Of four words, two are given names and two are surnames: the third is the first surname.
  const surname = words.length > 1 ? words[words.length >> 1] : undefined
  return surname ? `${words[0]} ${Array.from(surname)[0]}.` : words[0]!
}

const fits = (word: string, other: string) =>
  word === other || (Math.min(word.length, other.length) === 1 && word[0] === other[0])

/**
 * Whether a number runs in the name of the account that holds it. Hosts and their helpers also
 * enter numbers for people without an account. "María" and "María P." both count as María Pérez.
 */
export function isNamed(
  account: { display_name?: string | null; username?: string | null },
  written: string | null | undefined,
): boolean {
  const names = [wordsOf(account.display_name || account.username || ''), wordsOf(written ?? '')]
  const [fewer, more] = names.toSorted((one, other) => one.length - other.length)
  return fewer!.every((word) => more!.some((other) => fits(word, other)))
}
