import { readFile } from 'node:fs/promises'
import { inflateSync } from 'node:zlib'
import type { Download, Locator } from '@playwright/test'
import { readCsv } from '../src/core/files/csv.ts'
import { expect } from './app.ts'

/** Presses a button, and gives the files that it saves. */
export async function savedBy(button: Locator, count = 1): Promise<Download[]> {
  const files: Download[] = []
  const keep = (file: Download) => files.push(file)
  button.page().on('download', keep)
  await button.click()
  await expect.poll(() => files.length, { timeout: 30_000 }).toBe(count)
  button.page().off('download', keep)
  return files
}

/** The rows of the CSV file with `name` in its own name, each as an object by column title. */
export async function recordsOf(files: Download[], name: string) {
  const file = files.find((one) => one.suggestedFilename().includes(name))!
  const [head = [], ...rows] = readCsv(await readFile(await file.path(), 'utf8'))
  return rows.map((row) => Object.fromEntries(head.map((title, at) => [title, row[at]!])))
}

/**
 * The texts of one of our PDF files in the order in which they were drawn, with "|" between them.
 */
export async function textOfPdf(file: Download): Promise<string> {
  const bytes = await readFile(await file.path(), 'latin1')
  const content = [...bytes.matchAll(/FlateDecode\n>>\nstream\n(.*?)\nendstream/gs)]
    .map(([, stream]) => inflateSync(Buffer.from(stream!, 'latin1')).toString('latin1'))
    .join('\n')
  // A text is stored as glyph numbers. The fonts say which letter each one is.
  const signs = new Map(
    [...content.matchAll(/^<(\w{4})><(\w{4})>$/gm)].map(([, glyph, code]) => [
      glyph!,
      String.fromCharCode(Number.parseInt(code!, 16)),
    ]),
  )
  return [...content.matchAll(/<(\w+)> Tj/g)]
    .map(([, glyphs]) => glyphs!.replace(/.{4}/g, (glyph) => signs.get(glyph) ?? '?'))
    .join('|')
}
