/*
 * Tests the rules of the tower defence engine without drawing. Time passes only through calls to
 * update, and chance is a function handed to each game, so results repeat exactly. A test builds
 * its own game, with waves or with enemies put in chosen places, and then reads the engine's
 * fields. Steps of 0 ms let towers fire and shots land while nothing covers any distance.
 */
import { describe, expect, test } from 'vitest'
import type { Cell } from './board'
import { DefenderEngine } from './DefenderEngine'
import { DefenderTowerTypes, type TowerKey } from './kinds'

const FRAME = 16

/** A game that is never drawn. */
const newGame = (chance = () => 0) => {
  // The empty object passes for a canvas because these tests only construct and update the game,
  // and neither draws.
  const game = new DefenderEngine({} as HTMLCanvasElement, chance)
  game.money = 10_000
  return game
}
const play = (game: DefenderEngine, ms: number) => {
  for (let left = ms; left > 0; left -= FRAME) game.update(FRAME)
}
/** A running game without waves, and with enemies in these places. */
const quietGame = (places: [x: number, y: number][], kind = 'inflacion') => {
  const game = newGame()
  // Set by hand, since the clock otherwise waits for the first tower.
  game.hasStarted = true
  game.hasOwnWaves = false
  // Object.assign returns the engine's own enemy, so a test that changes one of these changes the
  // game.
  const enemies = places.map(([x, y]) => Object.assign(game.spawnEnemy(kind), { x, y }))
  return { game, enemies }
}

describe('the waves', () => {
  test('an undefended core falls in the third wave', () => {
    const game = newGame()
    play(game, 60_000)
    expect(game).toMatchObject({ globalTime: 0, baseHealth: 20 })
    expect(game.placeTower(14, 0)).toBe(true)
    const waves: number[] = []
    while (!game.gameOver) {
      game.update(FRAME)
      if (game.wave !== waves.at(-1)) waves.push(game.wave)
    }
    // 5, 10 and 15 enemies: the twentieth life goes in the third wave.
    expect(waves).toEqual([1, 2, 3])
    expect(game.baseHealth).toBe(0)
    const { globalTime } = game
    game.update(FRAME)
    expect(game.globalTime).toBe(globalTime)
  })

  test('the next wave begins 4 s after the board is empty, larger and faster', () => {
    const game = newGame()
    game.hasStarted = true
    // Marks the whole wave as sent; with an empty board, the next update ends it. The frame that
    // does so isn't part of the pause, which takes exactly 3999 + 1 ms.
    game.enemiesSpawned = game.enemiesToSpawn
    game.update(FRAME)
    expect(game.isWaveActive).toBe(false)
    game.update(3999)
    expect(game.wave).toBe(1)
    game.update(1)
    expect(game).toMatchObject({ wave: 2, enemiesToSpawn: 10, spawnInterval: 600 })
    // A restart goes back to the first wave, to 150 in money and to waiting for a tower, but the
    // spawn interval is still 600.
    game.restart()
    expect(game).toMatchObject({ wave: 1, money: 150, hasStarted: false, spawnInterval: 600 })
  })

  test.each([
    [1, 0.99, 'troll'],
    [2, 0.6, 'troll'],
    [3, 0.61, 'hacker'],
    [4, 0.75, 'hacker'],
    [4, 0.76, 'inflacion'],
  ])('in wave %i a chance of %d sends a %s', (wave, chance, kind) => {
    const game = newGame(() => chance)
    game.wave = wave
    // A kind that the engine doesn't know makes it choose by wave and chance.
    expect(game.spawnEnemy('unknown').type).toBe(kind)
  })
})

describe('towers', () => {
  test('are refused where they may not stand', () => {
    const game = newGame()
    expect(game.placeTower(4, 3, 'basica')).toBe(true)
    // In order: a cell already taken, a cell that hielo may not use, a column past the right edge,
    // a row above the top, and a kind that isn't a tower. Plain objects inherit a property named
    // 'constructor', so a bare lookup by name would find something.
    const refused: [number, number, string][] = [
      [4, 3, 'basica'],
      [7, 2, 'hielo'],
      [15, 0, 'basica'],
      [0, -1, 'basica'],
      [0, 0, 'constructor'],
    ]
    for (const [column, row, kind] of refused) {
      expect(game.placeTower(column, row, kind), `${kind} on ${column}, ${row}`).toBe(false)
    }
    game.money = 49
    expect(game.placeTower(0, 0)).toBe(false)
    expect(game.entities.towers).toHaveLength(1)
  })

  test('cost more with each level, and give half of it back', () => {
    const game = newGame()
    // Building takes 50 and the first upgrade 40. The remaining 71 are too little for the next
    // upgrade, and the sale returns half of the 90 spent.
    game.money = 50 + 40 + 71
    game.placeTower(5, 4)
    expect(game.upgradeTower(5, 4)).toBe(true)
    expect(game.upgradeTower(5, 4)).toBe(false)
    expect(game.money).toBe(71)
    expect(game.towerAt([5, 4])).toMatchObject({ level: 2, damage: 32.5, totalCost: 90 })
    expect(game.sellTower(5, 4)).toBe(true)
    expect(game.sellTower(5, 4)).toBe(false)
    expect(game.money).toBe(71 + 45)
  })

  test('come back from the back end as they were sent, without beginning the game', () => {
    const game = newGame()
    // Only the first row gets its place; the second finds the cell taken. Unlike building,
    // importing costs nothing and doesn't start the clock.
    game.importTowers([
      { tower_type: 'hielo', grid_x: 5, grid_y: 4, level: 3 },
      { tower_type: 'aoe', grid_x: 5, grid_y: 4, level: 1 },
      { tower_type: 'aoe', grid_x: 4, grid_y: 4, level: 1 },
      { tower_type: 'laser', grid_x: 1, grid_y: 1 },
    ])
    expect(game.exportTowers()).toEqual([{ type: 'hielo', gridX: 5, gridY: 4, level: 3 }])
    expect(game.towerAt([5, 4])).toMatchObject({ damage: 14, maxTargets: 1, totalCost: 80 })
    expect(game).toMatchObject({ money: 10_000, hasStarted: false })
  })

  test("follow the planet's research, whatever their own level", () => {
    const { game } = quietGame([[275, 300]])
    game.importTowers([{ tower_type: 'basica', grid_x: 5, grid_y: 5, level: 3 }])
    game.damageFactor = 1.3
    game.update(0)
    // Level 3 raises the base damage of 25 to 35, and the planet's factor makes it 45.5, although
    // the tower was imported before the factor was set.
    expect(game.entities.bullets[0]!.damage).toBeCloseTo(25 * 1.4 * 1.3)
  })

  test('follow the laboratory, also those that are built later', () => {
    const game = newGame()
    game.placeTower(5, 4)
    game.applyMetaUpgrades({ damageMulti: 1.2, fireRateMulti: 2 })
    game.placeTower(6, 4)
    for (const tower of game.entities.towers) {
      expect(tower).toMatchObject({ damage: 30, range: 120, fireRate: 400 })
    }
    // The import replaces the tower built there: 25 × 1.2 for level 2 × 1.2 from the laboratory =
    // 36. The next call puts 1.4 in place of that last 1.2, not on top of it: 42.
    game.importTowers([{ tower_type: 'basica', grid_x: 5, grid_y: 4, level: 2 }])
    expect(game.towerAt([5, 4])).toMatchObject({ damage: 36 })
    game.applyMetaUpgrades({ damageMulti: 1.4 })
    expect(game.towerAt([5, 4])).toMatchObject({ damage: 42 })
  })
})

describe('shots', () => {
  /** The enemies that a tower in the middle of cell (5, 5) shoots at first, by their index. */
  const aim = (kind: TowerKey, change: (game: ReturnType<typeof quietGame>) => void) => {
    const scene = quietGame([
      [300, 275],
      [320, 275],
      [350, 275],
      [600, 275],
    ])
    scene.game.placeTower(5, 5, kind)
    change(scene)
    scene.game.update(0)
    const { enemies } = scene
    return scene.game.entities.bullets.map(({ targetId }) =>
      enemies.findIndex(({ id }) => id === targetId),
    )
  }

  // The numbers are the targets in firing order. With 9 hp the third enemy is the weakest, hence
  // [2]. A second tower skips the enemy already aimed at, hence [0, 1]. Two enemies at x = 300 tie
  // for aoe, and the later one wins.
  test.each<[string, TowerKey, (game: ReturnType<typeof quietGame>) => void, number[]]>([
    ['the weakest', 'basica', ({ enemies }) => (enemies[2]!.hp = 9), [2]],
    ['the oldest of equals', 'basica', () => {}, [0]],
    ['a different enemy each', 'basica', ({ game }) => game.placeTower(6, 6), [0, 1]],
    [
      'an enemy that is not slowed yet',
      'hielo',
      ({ enemies }) => (enemies[0]!.effects.slowTimer = 9),
      [1],
    ],
    ['one more for each level', 'hielo', ({ game }) => game.upgradeTower(5, 5), [0, 1]],
    ['the nearest', 'veneno', ({ enemies }) => (enemies[1]!.x = 290), [1]],
    ['the latest of the equally near', 'aoe', ({ enemies }) => (enemies[1]!.x = 300), [1]],
    ['no enemy out of range', 'aoe', ({ enemies }) => enemies.forEach((one) => (one.x = 500)), []],
  ])('aim at %s', (_, kind, change, expected) => {
    expect(aim(kind, change)).toEqual(expected)
  })

  test("a slow effect isn't renewed while it lasts, but poison is", () => {
    const { game, enemies } = quietGame([[275, 300]])
    const { effects } = enemies[0]!
    const hitWith = (type: 'slow' | 'poison') => {
      const { id, x, y } = enemies[0]!
      // Placed right on the enemy, so it lands even in a step of 0 ms; without damage, the enemy
      // survives to be hit again.
      game.entities.bullets.push({ x, y, targetId: id, speed: 1, damage: 0, type, color: '' })
      game.update(0)
    }
    hitWith('slow')
    hitWith('poison')
    // A second later 2900 of slow and 3000 of poison are left. The next shots leave the slow as it
    // is and set the poison back to 4000.
    game.update(1000)
    expect(effects).toMatchObject({ slowTimer: 2900, poisonTimer: 3000, poisonTick: 500 })
    hitWith('slow')
    hitWith('poison')
    expect(effects).toMatchObject({ slowTimer: 2900, poisonTimer: 4000 })
  })

  test('a shell whose target is gone still hurts the enemies there, and pays for each', () => {
    const { game, enemies } = quietGame([
      [300, 275],
      [380, 275],
      [500, 275],
    ])
    const { aoe } = DefenderTowerTypes
    enemies[0]!.hp = enemies[1]!.hp = aoe.damage
    const shell = { x: 300, y: 275, speed: 0.2, damage: aoe.damage, color: aoe.color }
    // No enemy has the id -1, so the shell bursts where it is. It kills those at 300 and 380,
    // whose hp equals its damage, and spares the one at 500.
    game.entities.bullets.push({ ...shell, type: 'aoe', targetId: -1 })
    game.update(0)
    expect(game.entities).toMatchObject({ bullets: [], enemies: [{ id: enemies[2]!.id }] })
    expect(game.money).toBe(10_000 + 2 * 30)
  })
})

test('a beginner who upgrades the towers beside the lane survives the first three waves', () => {
  let seed = 7
  // A Lehmer generator, so each run draws the same numbers: the first is 7 × 16,807 = 117,649,
  // divided by the modulus about 0.00005.
  const game = newGame(() => (seed = (seed * 16_807) % 2_147_483_647) / 2_147_483_647)
  game.money = 150
  const places: Cell[] = [
    [5, 3],
    [3, 4],
    [9, 3],
    [11, 4],
    [6, 3],
    [9, 5],
    [7, 1],
    [11, 7],
  ]
  while (!game.gameOver && game.wave < 4) {
    // The first place without a tower is tried in each frame until the money suffices. The list is
    // therefore the building order, and a place that refused its tower would hold up the rest and
    // the upgrades.
    const free = places.find((place) => !game.towerAt(place))
    if (free) game.placeTower(...free)
    else for (const place of places) game.upgradeTower(...place)
    game.update(FRAME)
  }
  // The loop also ends on game over, so reaching wave 4 shows that the core held.
  expect(game.wave).toBe(4)
})
