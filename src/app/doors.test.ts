import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

/** Open to everybody, or to nobody. */
const WITHOUT_DOORS = ['app', 'core', 'store', 'ui']
/** What a room's own screens share may lie on top too. */
const ROOM_DATA = /(records|queries|writes)$/i

test('what lies on top of a room is used by another room', () => {
  const files = ['src', 'backend']
    .flatMap((top) => readdirSync(top, { recursive: true }).map((file) => `${top}/${String(file)}`))
    .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
  const named = new Set(
    files.flatMap((file) =>
      [...readFileSync(file, 'utf8').matchAll(/['"`]@\/([^'"`?]+)/g)].map(([, name]) => name),
    ),
  )
  const onTop = files
    .map((file) => /^src\/((?:games\/)?(\w+)\/\w+)\.tsx?$/.exec(file.replaceAll('\\', '/')))
    .filter((match) => match !== null)
    .filter(([, , room]) => !WITHOUT_DOORS.includes(room!))
    .map(([, name]) => name!)
  expect(onTop.length).toBeGreaterThan(50)
  expect(onTop.filter((name) => !named.has(name) && !ROOM_DATA.test(name))).toEqual([])
})
