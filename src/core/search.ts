/** A text without accents, apostrophes and capitals: "cafe" finds "Café", and "lays" "Lay's". */
export const plainText = (text: string) =>
  text
    .normalize('NFD')
    .replace(/[\p{M}'’‘´`]/gu, '')
    .toLowerCase()

/** The words of a search. People leave some out: "losartán calox" finds "Losartán 50 mg Calox". */
export const searchedWords = (search: string) => plainText(search).split(/\s+/).filter(Boolean)

/**
 * A search through some texts of each row: every typed word must be in one of them. Create it once,
 * outside the component, since it remembers the rows' texts: `keeps={customerSearch(filters.q)}`.
 */
export function searchIn<Row extends object>(
  textsOf: (row: Row) => readonly (string | number | null | undefined)[],
) {
  const known = new WeakMap<Row, string>()
  const textOf = (row: Row) => {
    if (!known.has(row)) known.set(row, plainText(textsOf(row).join('\n')))
    return known.get(row)!
  }
  return (search: string) => {
    const words = searchedWords(search)
    return (row: Row) => words.every((word) => textOf(row).includes(word))
  }
}
