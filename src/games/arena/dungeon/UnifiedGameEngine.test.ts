/*
 * Plays the engine without a screen, with seeded luck so that a failure repeats exactly. `enter`
 * builds a dungeon with one player and returns `press`, which completes an input; the engine holds
 * that input until the next `press`, so a test presses once and then calls `update`. Tests
 * overwrite public fields such as `enemies`, `iframe` or a foe's `hp` to keep out whatever would
 * disturb the rule they check. The win rates come from whole games played by `plod` over the same
 * 40 seeds.
 */
import { describe, expect, it } from 'vitest'
import type { Point } from '../play/points'
import { Ground } from './Ground'
import { type DungeonSettings, UnifiedGameEngine } from './UnifiedGameEngine'

/** Random numbers that are the same for each use of a seed. */
function luckOf(seed: number): () => number {
  // A state of 0 would stay 0 for good, so the seed is raised by one: seed 0 starts at 1 and first
  // gives 48271 / 2147483647, about 0.00002. The products stay below 2^53 and are therefore exact.
  let state = seed + 1
  return () => {
    state = (state * 48_271) % 2_147_483_647
    return state / 2_147_483_647
  }
}

const FRAME_MS = 16
const STILL = { dx: 0, dy: 0, shooting: false, dash: false, isAimed: false }
const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)

function enter(seed: number, settings: Partial<DungeonSettings> = {}) {
  const engine = new UnifiedGameEngine(
    { gridW: 30, gridH: 20, roomCount: 5, bossConfig: null, ...settings },
    luckOf(seed),
    () => 0,
  )
  engine.addPlayer('p1', 'Player', 1)
  const player = engine.players.get('p1')!
  // Reads `player.facing` at the moment of the call, so a test that changes it must do so before
  // pressing.
  const press = (input: Partial<typeof STILL>) =>
    engine.setPlayerInput('p1', { ...STILL, aiming: player.facing, ...input })
  return { engine, player, press }
}
type Run = ReturnType<typeof enter>

/** Goes from enemy to enemy with the attack held, and never dodges: a beginner's worst game. */
function plod({ engine, player, press }: Run): void {
  const ground = new Ground(engine.grid)
  for (let ms = 0; ms < 180_000 && player.hp > 0 && !engine.victory; ms += FRAME_MS) {
    // Room by room in the order of play, nearest first within a room. With no enemy left, `foe` is
    // undefined and the way leads to the exit.
    const [foe] = engine.enemies.toSorted(
      (a, b) => a.room - b.room || distance(a, player) - distance(b, player),
    )
    const next = ground.nextOnTheWay(player, foe ?? { x: engine.exitX, y: engine.exitY })
    const isNear = foe && distance(foe, player) < 2 && ground.sees(player, foe)
    // Less than 0.08 tiles off counts as arrived, or the player could swing back and forth over
    // the point. Near a visible foe it stands still and lets the attack work.
    const toward = (way: number) => (Math.abs(way) < 0.08 || isNear ? 0 : Math.sign(way))
    press({ dx: toward(next.x - player.x), dy: toward(next.y - player.y), shooting: true })
    engine.update(FRAME_MS)
  }
}

const SEEDS = Array.from({ length: 40 }, (_, seed) => seed)

describe('a dungeon', () => {
  // The tightest case is 18 rooms: six columns and three rows on a 30 by 20 grid give cells of 5
  // by 6 tiles, so floors of 3 by 4.
  it.each([1, 2, 3, 5, 8, 13, 18])('of %i rooms has a way to every tile and enemy', (roomCount) => {
    for (const seed of SEEDS) {
      const { engine, player } = enter(seed, { roomCount })
      const ground = new Ground(engine.grid)
      const floor = engine.grid.flatMap((row, y) =>
        row.flatMap((_, x) => (engine.isWalkable(x, y) ? [{ x, y }] : [])),
      )
      // A tile is cut off when the next point on its way is the tile itself, although the player
      // isn't there.
      const cutOff = floor.filter(
        (tile) =>
          distance(tile, player) > 0 && distance(ground.nextOnTheWay(tile, player), tile) === 0,
      )
      expect(cutOff).toEqual([])
      expect(engine.rooms).toHaveLength(roomCount)
      expect(engine.grid[engine.exitY]![engine.exitX]).toBe('exit')
      expect(engine.enemies.every(({ x, y }) => engine.isWalkable(x, y))).toBe(true)
      for (const room of engine.rooms.keys()) {
        const count = engine.enemies.filter((foe) => foe.room === room).length
        expect(count).toBeGreaterThanOrEqual(3)
        expect(count).toBeLessThanOrEqual(5)
      }
    }
  })

  it('is won by a beginner at the first try when it is small, but never past a boss without dodging', () => {
    const wins = (settings: Partial<DungeonSettings>) =>
      SEEDS.filter((seed) => {
        const run = enter(seed, settings)
        plod(run)
        return run.engine.victory
      }).length
    // Counted over 40 seeds: at least 38 wins here, at most 19 with the boss.
    expect(wins({ roomCount: 2 })).toBeGreaterThan(37)
    expect(wins({ roomCount: 5, bossConfig: { type: 'primordial_core' } })).toBeLessThan(20)
  })

  it('opens its exit when every room is cleared, and is won by standing there', () => {
    const { engine, player } = enter(1, { roomCount: 2, bossConfig: { type: 'primordial_core' } })
    const exit = { x: engine.exitX, y: engine.exitY }
    // The room without the boss now has no enemy and counts as cleared, while the boss holds the
    // other one.
    engine.enemies = engine.enemies.filter(({ isBoss }) => isBoss)
    Object.assign(player, exit, { iframe: 60 })
    engine.update(FRAME_MS)
    expect(engine).toMatchObject({ roomsCleared: 1, exitUnlocked: false, victory: false })
    engine.enemies = []
    // One update is enough, because a step counts the rooms before it looks for a player at the
    // exit.
    engine.update(FRAME_MS)
    expect(engine).toMatchObject({ roomsCleared: 2, exitUnlocked: true, victory: true })
  })
})

describe('the player', () => {
  it("isn't attacked before the first step", () => {
    for (const seed of SEEDS) {
      const { engine, player, press } = enter(seed, { roomCount: 2 })
      // An input without movement, attack or dash doesn't count as acting, so the enemies stay
      // frozen for all 400 updates.
      press({})
      for (let ms = 0; ms < 20_000; ms += 50) engine.update(50)
      expect(player.hp).toBe(player.maxHp)
    }
  })

  it('passes no wall, however long a frame takes', () => {
    const { engine, player, press } = enter(3)
    engine.enemies = []
    for (const ms of [16, 120, 5000, 60_000]) {
      for (const [dx, dy] of [
        [-1, 0],
        [0, -1],
        [-1, -1],
        [0, 1],
      ] as const) {
        press({ dx, dy, dash: true })
        engine.update(ms)
        expect(engine.isWalkable(player.x + 0.5, player.y + 0.5)).toBe(true)
      }
    }
  })

  it('is no faster on a diagonal', () => {
    const wayOf = (dx: number, dy: number) => {
      const { engine, player, press } = enter(3)
      engine.enemies = []
      // A copy, because the engine moves the same `player` object.
      const start = { x: player.x, y: player.y }
      press({ dx, dy })
      engine.update(200)
      return distance(player, start)
    }
    expect(wayOf(1, 1)).toBeCloseTo(wayOf(1, 0))
  })

  it('turns to the nearest visible enemy when not aiming', () => {
    for (const isAimed of [false, true]) {
      const { engine, player, press } = enter(3)
      const [foe] = engine.enemies
      engine.enemies = [Object.assign(foe!, { x: player.x + 1, y: player.y })]
      player.facing = { x: -1, y: 0 }
      press({ shooting: true, isAimed })
      engine.update(FRAME_MS)
      expect(player.facing.x).toBeCloseTo(isAimed ? -1 : 1)
    }
  })

  it('throws one bomb at a time, never into a wall, and it hurts the enemies there', () => {
    const { engine, player } = enter(3)
    // The entrance is in the leftmost column of the first room, so a full throw to the left meets
    // the wall at once.
    const behindWall = engine.getClampedBombTarget('p1', -1, 0, 1)
    expect(engine.isWalkable(behindWall.x, behindWall.y)).toBe(true)

    const target = engine.getClampedBombTarget('p1', 1, 0, 0.5)
    const [foe] = engine.enemies
    // Half a tile back, since a figure's place is its corner and the target is an exact point.
    // With 1000 hp the foe outlives the blast and its loss can be read.
    engine.enemies = [Object.assign(foe!, { x: target.x - 0.5, y: target.y - 0.5, hp: 1000 })]
    player.iframe = 60
    engine.launchBomb('p1', target.x, target.y)
    engine.launchBomb('p1', target.x, target.y)
    expect(engine.bombs).toHaveLength(1)
    // Four updates of 200 ms exceed the flight of 550 ms, yet end well before the cooldown of 2.8
    // seconds.
    for (let frame = 0; frame < 4; frame++) engine.update(200)
    expect(engine.bombs).toHaveLength(0)
    expect(engine.enemies[0]!.hp).toBeLessThan(1000)
  })
})
