import { readdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress } from 'node:zlib'

const COMPRESSIBLE = /\.(html|js|css|svg|json|txt|xml|wasm)$/

export const compress = promisify(brotliCompress)

/** Writes `x.js.br` beside each `x.js`: this compression is too slow to do with each request. */
export async function compressFiles(folder: string): Promise<void> {
  const names = await readdir(folder, { recursive: true })
  await Promise.all(
    names
      .filter((name) => COMPRESSIBLE.test(name))
      .map((name) => join(folder, name))
      .map(async (file) => writeFile(`${file}.br`, await compress(await readFile(file)))),
  )
}
