import { downloadFile } from '@/core/net/downloadFile'
import { pause } from '@/core/pause'
import { isRecord, listOf } from '@/core/wire'

type Column = string | { key: string; label?: string | null }

export interface CsvOptions {
  fileName?: string
  mimeType?: string
  /** The columns in their order; without them, every key of every row gets one. */
  columns?: readonly (Column | false | null | undefined)[]
  delimiter?: string
  includeSepLine?: boolean
  includeBom?: boolean
}

function textOf(value: unknown): string {
  if (value === null || value === undefined) return ''
  try {
    if (value instanceof Date) return value.toISOString()
    if (typeof value === 'object') return JSON.stringify(value)
  } catch {
    // An impossible date, or a record that contains itself, has only its plain form.
  }
  // oxlint-disable-next-line typescript/no-base-to-string -- see above
  return String(value)
}

/** Numbers, percentages, phones and a lone "-" begin like a formula, but aren't one. */
const HARMLESS = /^(-|[-+][\d.,]+(e[-+]?\d+)?( ?%)?|\+[\d ().-]+)$/i

/** Whether a spreadsheet would calculate a text, such as a customer's name "=HYPERLINK(…)". */
function isFormula(text: string): boolean {
  // Texts that begin with "'" themselves get a further one, so that reading takes off only ours.
  const bare = text.replace(/^'+/, '')
  return /^[=+\-@\t\n]/.test(bare) && !HARMLESS.test(bare)
}
const withGuard = (text: string) => (isFormula(text) ? `'${text}` : text)
const withoutGuard = (text: string) =>
  text.startsWith("'") && isFormula(text.slice(1)) ? text.slice(1) : text

function cell(value: unknown, delimiter: string): string {
  const text = withGuard(textOf(value).replace(/\r\n?/g, '\n'))
  const needsQuotes = /["\n]/.test(text) || text.includes(delimiter)
  return needsQuotes ? `"${text.replaceAll('"', '""')}"` : text
}

/**
 * Rows as a CSV text that spreadsheets in Spanish open directly, and in which no text is a formula.
 * The product import reads the same format.
 */
export function toCsv(
  rows: readonly unknown[],
  { columns = [], delimiter = ';', includeSepLine = true, includeBom = true }: CsvOptions = {},
): string {
  const records = listOf(rows).map((row) => (isRecord(row) ? row : {}))
  const chosen =
    columns.length > 0
      ? columns.filter((column) => typeof column === 'string' || isRecord(column))
      : [...new Set(records.flatMap(Object.keys))]
  const named = chosen.map((column) =>
    typeof column === 'string' ? { key: column, label: column } : column,
  )
  const line = (values: unknown[]) => values.map((value) => cell(value, delimiter)).join(delimiter)
  return [
    includeBom ? '\u{FEFF}' : '',
    includeSepLine ? `sep=${delimiter}\n` : '',
    `${line(named.map(({ key, label }) => label ?? key))}\n`,
    records.map((record) => line(named.map(({ key }) => record[key]))).join('\n'),
  ].join('')
}

/** Saves rows as a CSV file. */
export function downloadCsv(rows: readonly unknown[], options: CsvOptions = {}): void {
  const { fileName = 'export.csv', mimeType = 'text/csv;charset=utf-8' } = options
  downloadFile(new Blob([toCsv(rows, options)], { type: mimeType }), fileName)
}

/** Without a pause between them, Safari keeps only the last of several files. */
const PAUSE_MS = 300

/** Saves one of several files; resolves when the next one may follow. */
export async function downloadCsvInTurn(...file: Parameters<typeof downloadCsv>): Promise<void> {
  downloadCsv(...file)
  await pause(PAUSE_MS)
}

/** A cell in quotes. A quote within a cell, as in `Tubo 1/2"`, is plain text. */
const QUOTED = / *"([^"]*(?:""[^"]*)*)" */y

export const isBlankRow = (cells: readonly string[]) => cells.length <= 1 && !cells[0]?.trim()

/** The rows of a CSV text, the header first, without blank lines. */
export const readCsv = (file: string, givenDelimiter?: string): string[][] =>
  readCsvLines(file, givenDelimiter).filter((cells) => !isBlankRow(cells))

/**
 * All rows, also blank ones, so that their numbers match a spreadsheet's. The delimiter comes from
 * a first line "sep=", else from `givenDelimiter`; else it is "," if the header has one, and ";" if
 * not.
 */
export function readCsvLines(file: string, givenDelimiter?: string): string[][] {
  const lines = file.trimStart().replace(/\r\n?/g, '\n')
  // A spreadsheet may have saved that line as a row, with its own delimiters.
  const [sepLine = '', named, resaved] = /^sep=(.?)([,;\t]?).*\n?/.exec(lines) ?? []
  const text = lines.slice(sepLine.length)
  const delimiter = resaved || named || givenDelimiter || (/^.*,/.test(text) ? ',' : ';')
  const endsCell = (at: number) => at >= text.length || text[at] === delimiter || text[at] === '\n'

  const rows: string[][] = [[]]
  for (let start = 0; start <= text.length;) {
    QUOTED.lastIndex = start
    const quoted = QUOTED.exec(text)
    const isQuoted = quoted !== null && endsCell(QUOTED.lastIndex)
    let end = isQuoted ? QUOTED.lastIndex : start
    while (!endsCell(end)) end++
    const written = isQuoted ? quoted[1]!.replaceAll('""', '"') : text.slice(start, end)
    rows.at(-1)!.push(withoutGuard(written))
    if (text[end] === '\n') rows.push([])
    start = end + 1
  }
  return rows
}
