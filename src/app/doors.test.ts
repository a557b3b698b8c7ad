/*
 * Checks the borders between the top folders, called rooms, by reading source files as text. One
 * list of files and the `@/` names in them serves the first three tests; the last reads relative
 * imports within the till. Names are found by pattern, without parsing, so a quoted `@/` path
 * counts wherever it stands. Several tests first check that enough was found, since a pattern that
 * matches nothing would pass unnoticed.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

/** Rooms whose files are open to all others, or to none. */
const WITHOUT_DOORS = ['app', 'core', 'store', 'ui']
/** Files that a room's own screens share may also lie directly in it. */
const ROOM_DATA = /(records|queries|writes)$/i
/**
 * Rooms whose imports each room refuses: a change to the web shop must not change the till unseen,
 * even through a room that both share.
 */
const STRANGERS: Record<string, string[]> = {
  pos: ['storefront'],
  storefront: ['pos'],
  invoices: ['pos', 'storefront'],
  options: ['pos', 'storefront'],
}

/**
 * Takes both forms: `src/pos/sale/a.ts` and the imported name `pos/sale/a` give `pos`. A backend
 * path gives `backend`, so callers must sort those out first.
 */
const roomOf = (path: string) => /^(?:src\/)?(\w+)\//.exec(path)?.[1]

/** Every file, with the modules that it names from other rooms. */
const files = ['src', 'backend']
  .flatMap((top) => readdirSync(top, { recursive: true }).map((file) => `${top}/${String(file)}`))
  .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
  .map((file) => ({
    path: file.replaceAll('\\', '/'),
    named: [...readFileSync(file, 'utf8').matchAll(/['"`]@\/([^'"`?]+)/g)].map(([, name]) => name!),
  }))

test('a file directly in a room is used by another room', () => {
  const named = new Set(files.flatMap((file) => file.named))
  // `src/games/chess/Board.tsx` gives the name `games/chess/Board` and the room `chess`. Files in
  // deeper folders don't match and aren't checked here.
  const onTop = files
    .map(({ path }) => /^src\/((?:games\/)?(\w+)\/\w+)\.tsx?$/.exec(path))
    .filter((match) => match !== null)
    .filter(([, , room]) => !WITHOUT_DOORS.includes(room!))
    .map(([, name]) => name!)
  expect(onTop.length).toBeGreaterThan(50)
  expect(onTop.filter((name) => !named.has(name) && !ROOM_DATA.test(name))).toEqual([])
})

test('the till and the web shop know nothing of each other', () => {
  const crossings = Object.entries(STRANGERS).flatMap(([room, strangers]) => {
    const own = files.filter(({ path }) => path.startsWith(`src/${room}/`))
    // A renamed or emptied room fails here, as its rule would otherwise hold for no files.
    expect(own, room).not.toEqual([])
    return own.flatMap(({ path, named }) =>
      named
        .filter((name) => strangers.some((stranger) => name.startsWith(`${stranger}/`)))
        .map((name) => `${path} names ${name}`),
    )
  })
  expect(crossings).toEqual([])
})

test('rooms know each other one way only', () => {
  const known = new Map<string, Set<string>>()
  for (const { path, named } of files) {
    const room = path.startsWith('src/') && roomOf(path)
    if (!room) continue
    const others = named.flatMap((name) => roomOf(name) ?? []).filter((other) => other !== room)
    known.set(room, new Set([...(known.get(room) ?? []), ...others]))
  }
  expect(known.size).toBeGreaterThan(20)
  // The starting room isn't put into `reached`, so it turns up there only if a path leads back to
  // it: with a → b → a, the walk from a gives b and a. Skipping rooms already reached ends the
  // walk on such circles.
  const reachedFrom = (room: string, reached = new Set<string>()) => {
    for (const next of known.get(room) ?? []) {
      if (!reached.has(next)) reachedFrom(next, reached.add(next))
    }
    return reached
  }
  expect([...known.keys()].filter((room) => reachedFrom(room).has(room))).toEqual([])
})

test("the till's folders know only those before them", () => {
  const folders = ['sale', 'tables', 'checkout', 'screen']
  const known = files.flatMap(({ path }) => {
    const from = folders.indexOf(/^src\/pos\/(\w+)\//.exec(path)?.[1] ?? '')
    if (from === -1) return []
    const named = readFileSync(path, 'utf8').matchAll(/'\.\.\/(\w+)\//g)
    // A file in `checkout` that names `../sale/` gives from 2, to 0, which is allowed; one in
    // `sale` that names `../screen/` gives 0 and 3, and fails. Other folders give -1 and never
    // count.
    return [...named].map(([, to]) => ({ path, from, to: folders.indexOf(to!) }))
  })
  expect(known.filter(({ from, to }) => to !== -1 && to < from).length).toBeGreaterThan(20)
  expect(known.filter(({ from, to }) => to > from)).toEqual([])
})
