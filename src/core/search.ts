/** Whoever types "cafe" looks for "Café", and for "Lay's" with "lays" or an iPhone's "lay’s". */
export const plainText = (text: string) =>
  text
    .normalize('NFD')
    .replace(/[\p{M}'’‘´`]/gu, '')
    .toLowerCase()

/** What a search asks for. People leave words out: "losartán calox" is "Losartán 50 mg x 30 Calox". */
export const searchedWords = (search: string) => plainText(search).split(/\s+/).filter(Boolean)

/**
 * A search through some texts of each row: every typed word must stand in one of them. Make it once,
 * outside the component, as it remembers the rows' texts: `keeps={customerSearch(filters.q)}`.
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
