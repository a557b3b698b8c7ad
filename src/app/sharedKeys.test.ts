/*
 * Searches the source text under `src` for constants built with `sharedKey(` and checks that each
 * is spread at the start of a `queryKey` or of another shared key.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

test('every shared key is the beginning of a query’s key', () => {
  const code = readdirSync('src', { recursive: true })
    .map(String)
    .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
    .map((file) => readFileSync(`src/${file}`, 'utf8'))
    .join('')
  // Any other key that belongs to no query fails to compile in `refreshes`.
  const shared = [...code.matchAll(/const (\w+) =[^=]*(?:=>\s*)?sharedKey\(/g)].map(
    ([, name]) => name!,
  )
  // Without this floor, a pattern that matches nothing would leave an empty list, and the last
  // check would pass.
  expect(shared.length).toBeGreaterThan(20)
  const begins = (name: string) =>
    new RegExp(`(queryKey: \\[|sharedKey\\()\\.\\.\\.${name}\\b`).test(code)
  expect(shared.filter((name) => !begins(name))).toEqual([])
})
