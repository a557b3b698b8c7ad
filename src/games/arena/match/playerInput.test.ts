/*
 * Checks the step from held keys, stick and mouse to the input of one frame, and a few pure
 * helpers: where a bomb lands, the figures around the field and the kill ratio. The input cases
 * use real Held and Stick objects, so they also cover how those two report a direction.
 */
import { expect, test, vi } from 'vitest'
import type { ArenaFighter, ArenaSnapshot } from '../matchRecords'
import { Held } from '../play/Held'
import { Stick } from '../play/TouchPad'
import { figuresOf } from './hudFigures'
import { bombFrom, inputOf } from './playerInput'
import { ratioOf } from './ranking'

// The stub drops its callback, so no work that is put off to a frame runs here.
vi.stubGlobal('requestAnimationFrame', () => 0)

const fighter = (id: string, team: 1 | 2, more?: Partial<ArenaFighter>) =>
  ({
    id,
    team,
    slot: 0,
    x: 5,
    y: 5,
    facing: { x: 0, y: -1 },
    username: id,
    kills: 0,
    ...more,
  }) as ArenaFighter
const own = fighter('ana', 1)
/**
 * Both parts of a diagonal of length 1, about 0.707, so that diagonal moves aren't faster.
 */
const half = Math.SQRT1_2

interface Case {
  keys?: string
  pull?: [number, number]
  pointer?: [number, number]
  expected: object
}

// Each case lists only the fields it is about. A held stick overrules the keys, and the mouse
// changes the aim but not the way. A pull of 3 is 3 / 60 = 0.05, below the least push of 0.1, so
// the aim keeps that small value.
test.each<Case>([
  { keys: 'w s', expected: { dx: 0, dy: 1 } },
  { keys: 'a d', expected: { dx: 1, dy: 0 } },
  { keys: 'w d', expected: { dx: half, dy: -half, aiming: { x: half, y: -half } } },
  { keys: 'a', pull: [60, 0], expected: { dx: 1, dy: 0, aiming: { x: 1, y: 0 } } },
  { pull: [30, 30], expected: { dx: half, dy: half } },
  { pull: [3, 0], expected: { dx: 0.05, aiming: { x: 0.05, y: 0 } } },
  { keys: 'd', pointer: [0, 40], expected: { dx: 1, aiming: { x: 0, y: 1 } } },
  { keys: 'shift', expected: { dash: true, shooting: false, aiming: { x: 0, y: -1 } } },
  { keys: 'mouse', expected: { dash: false, shooting: true } },
])('$keys $pull $pointer gives $expected', ({ keys, pull, pointer, expected }) => {
  const [held, stick] = [new Held(), new Stick()]
  for (const key of keys?.split(' ') ?? []) held.press(key)
  if (pull) {
    // Needed before the pull counts: inputOf reads the stick's position only while it is held.
    stick.setHeld(true)
    stick.pull(...pull)
  }
  const aim = pointer ? { x: pointer[0], y: pointer[1] } : null
  const input = inputOf({ held, stick, pointer: aim }, own)
  for (const [name, value] of Object.entries(expected)) {
    if (typeof value === 'number') expect(input[name as 'dx']).toBeCloseTo(value)
    else if (name !== 'aiming') expect(input[name as 'dash']).toBe(value)
    else {
      expect(input.aiming.x).toBeCloseTo(value.x)
      expect(input.aiming.y).toBeCloseTo(value.y)
    }
  }
})

test("a bomb lands four tiles ahead, and a player without a fighter doesn't aim", () => {
  // The fighter looks up, so y is 5 + 4 * -1 = 1 and x stays 5.
  expect(bombFrom(own)).toEqual({ x: 5, y: 1 })
  const nothing = { held: new Held(), stick: new Stick(), pointer: { x: 9, y: 9 } }
  // The pointer alone would give a direction, but a missing fighter is looked at first.
  expect(inputOf(nothing, undefined).aiming).toEqual({ x: 0, y: 0 })
})

test("figures count each team's kills and fighters", () => {
  const players = [own, fighter('beto', 1, { kills: 4 }), fighter('carla', 2)]
  const figures = figuresOf({ players } as ArenaSnapshot, 'ana')
  expect([figures.blue, figures.red, figures.size]).toEqual([4, 0, '2v1'])
})

test.each([
  [10, 4, '2.50'],
  [7, 0, '7'],
  [0, 0, '0.00'],
])('%d kills and %d deaths are a ratio of %s', (total_kills, total_deaths, ratio) => {
  expect(ratioOf({ total_kills, total_deaths })).toBe(ratio)
})
