/*
 * Runs the rules of a tower defence on plain lists of enemies, towers and bullets, moved on by the
 * milliseconds given to `update`. In one step enemies walk, then towers fire, then bullets fly,
 * and the lists and figures on the engine are the state these phases share. Towers refer to cells,
 * while bullets refer to their enemy by id, as it may be gone before they land. A game waits until
 * a bought tower or the caller sets `hasStarted`. It can be handed over whole through `exportGame`
 * and `importGame`, or as bare towers through `exportTowers` and `importTowers`.
 */
import type { DefenderLevels, DefenseTower, SentTower } from '../defenceRecords'
import { type Point, toBoard, type View } from '../play/points'
import { type Cell, centreOf, isOnBoard, isOnPath, WAYPOINTS } from './board'
import {
  approach,
  type Bullet,
  distance,
  type Enemy,
  type Particle,
  refundOf,
  type Tower,
  towerUpgradePrice,
} from './entities'
import {
  DefenderEnemyTypes,
  DefenderTowerTypes,
  type EnemyKey,
  EXPLOSION_RADIUS,
  isEnemyKey,
  isTowerKey,
  POISON,
  SLOW_MS,
  WAVE_PAUSE_MS,
} from './kinds'
import { Picture } from './Picture'
import { targetsOf } from './targets'

/**
 * Factors on a tower's base values, with 1 for no change. Damage and range are multiplied by
 * theirs, but `fireRate` is the wait between shots and is divided by `fireRateMulti`.
 */
export interface MetaUpgrades {
  damageMulti: number
  rangeMulti: number
  fireRateMulti: number
}

/** How the laboratory's levels change every tower. */
export const multipliersOf = (levels: DefenderLevels): MetaUpgrades => ({
  damageMulti: 1 + 0.2 * (levels.damage_level - 1),
  rangeMulti: 1 + 0.2 * (levels.range_level - 1),
  fireRateMulti: 1.15 ** (levels.fire_rate_level - 1),
})

/**
 * These keys are also the list of what `restart` resets and `exportGame` copies, so a figure added
 * here needs a field of the same name in the engine. Keep the values plain: an object in here
 * would be shared by successive games.
 */
export const NEW_GAME = {
  money: 150,
  /** The core's lives. */
  baseHealth: 20,
  gameOver: false,
  wave: 1,
  enemiesToSpawn: 5,
  enemiesSpawned: 0,
  isWaveActive: true,
  /** Since the end of the last wave, in ms. */
  waveTimer: 0,
  timeSinceLastSpawn: 0,
  isPaused: false,
  hasStarted: false,
  /** The game's own time, in ms. All animations follow it, so they stop with the game. */
  globalTime: 0,
}

export type KeptGame = ReturnType<DefenderEngine['exportGame']>

/**
 * Board units per ms: in a step of 16 ms a bullet flies 9.6 units and a shell 3.2.
 */
const BULLET_SPEED = 0.6
const SHELL_SPEED = 0.2

/**
 * A function, so that each game gets lists of its own.
 */
const emptyBoard = () => ({
  enemies: [] as Enemy[],
  towers: [] as Tower[],
  bullets: [] as Bullet[],
})

/** The tower defence with all its rules. Clock and screen are outside. */
export class DefenderEngine implements View {
  /** Each list is in the order in which its entries were added. */
  entities = emptyBoard()
  particles: Particle[] = []

  money = NEW_GAME.money
  baseHealth = NEW_GAME.baseHealth
  gameOver = NEW_GAME.gameOver
  wave = NEW_GAME.wave
  enemiesToSpawn = NEW_GAME.enemiesToSpawn
  enemiesSpawned = NEW_GAME.enemiesSpawned
  isWaveActive = NEW_GAME.isWaveActive
  waveTimer = NEW_GAME.waveTimer
  timeSinceLastSpawn = NEW_GAME.timeSinceLastSpawn
  isPaused = NEW_GAME.isPaused
  hasStarted = NEW_GAME.hasStarted
  globalTime = NEW_GAME.globalTime
  /**
   * The ms between two enemies of a wave. It isn't part of `NEW_GAME`, so `restart` and
   * `exportGame` handle it by name.
   */
  spawnInterval = 800

  /** Multiplies the damage of every shot. */
  damageFactor = 1
  metaUpgrades: MetaUpgrades = { damageMulti: 1, rangeMulti: 1, fireRateMulti: 1 }
  /** The tower whose range is shown. */
  selectedTowerId: number | null = null
  zoom = 1
  offset: Point = { x: 0, y: 0 }
  /** False in a mission, which sends and counts its own waves. */
  hasOwnWaves = true

  /**
   * Numbers towers and enemies alike. It is exported with the game and not reset by `restart`, so
   * that a new entry can't take the id of an older one that a bullet or the selection still refers
   * to.
   */
  private lastId = 0
  private readonly picture: Picture

  /**
   * `chance` must return numbers from 0 up to, but not including, 1, as `Math.random` does. It
   * decides the kinds of the wave's enemies and the scatter of particles, so a fixed sequence
   * makes both repeatable.
   */
  constructor(
    canvas: HTMLCanvasElement,
    private readonly chance: () => number = Math.random,
  ) {
    this.picture = new Picture(canvas)
  }

  /**
   * The order matters: enemies move before towers aim, so shots are aimed at current positions,
   * and a bullet already flies in the step in which it was fired.
   */
  update(ms: number): void {
    if (this.gameOver || this.isPaused || !this.hasStarted) return
    this.globalTime += ms
    this.ageParticles(ms)
    if (this.hasOwnWaves) this.stepWaves(ms)
    this.stepEnemies(ms)
    this.fireTowers(ms)
    this.flyBullets(ms)
  }

  draw(): void {
    this.picture.draw(this)
  }

  /** Begins a new game on the same board. The laboratory's upgrades, view and selection stay. */
  restart(): void {
    Object.assign(this, NEW_GAME)
    this.entities = emptyBoard()
    this.particles = []
    this.spawnInterval = 600
  }

  /** The whole game as plain data, without its view. */
  exportGame() {
    // The lists and `metaUpgrades` are the live objects, not copies, so a result that is held
    // while the game runs changes with it. Particles and the selection are left out.
    const { entities, spawnInterval, lastId, metaUpgrades } = this
    const names = Object.keys(NEW_GAME) as (keyof typeof NEW_GAME)[]
    const figures = Object.fromEntries(names.map((name) => [name, this[name]])) as typeof NEW_GAME
    return { ...figures, entities, spawnInterval, lastId, metaUpgrades }
  }

  /** Goes on with a stored game, and adds the money that was bought for the new one meanwhile. */
  importGame(game: KeptGame): void {
    // The starting money is taken off because both games contain it. A stored game with 400 and a
    // new one with 250, of which 100 were bought, give 400 + 250 - 150 = 500. The sum is worked
    // out before anything is assigned, so `this.money` is still that of the new game.
    Object.assign(this, game, { money: game.money + this.money - NEW_GAME.money })
  }

  screenToGame(x: number, y: number): Point {
    return toBoard(this, { x, y })
  }

  /**
   * There is at most one match, as `placeTower` refuses a cell that is taken.
   */
  towerAt([column, row]: Cell): Tower | undefined {
    return this.entities.towers.find(({ gridX, gridY }) => gridX === column && gridY === row)
  }

  /**
   * Returns whether the tower was built. A free tower is a restored one: it costs nothing, and
   * doesn't begin the game.
   */
  placeTower(column: number, row: number, kind = 'basica', free = false): boolean {
    const cell: Cell = [column, row]
    if (!isTowerKey(kind) || !isOnBoard(cell) || this.towerAt(cell)) return false
    const { cost, damage, range, fireRate, type, color } = DefenderTowerTypes[kind]
    if (!free && this.money < cost) return false
    // Only a 'basica' may stand on the path.
    if (kind !== 'basica' && isOnPath(cell)) return false
    const tower: Tower = {
      ...centreOf(cell),
      id: ++this.lastId,
      gridX: column,
      gridY: row,
      towerKey: kind,
      type,
      color,
      baseDamage: damage,
      baseRange: range,
      baseFireRate: fireRate,
      damage,
      range,
      fireRate,
      cooldown: 0,
      level: 1,
      totalCost: cost,
      maxTargets: 1,
    }
    // Replaces the table's figures for damage, range and fire rate with upgraded ones. The base
    // fields keep the plain values for later calculations.
    this.applyUpgradesTo(tower)
    this.entities.towers.push(tower)
    if (!free) {
      this.money -= cost
      this.hasStarted = true
    }
    return true
  }

  /**
   * Works on the current figures and leaves the base ones alone: a damage of 10 becomes 13, then
   * 16.9. The fire rate doesn't change, and a 'slow' tower gains one more target instead.
   */
  upgradeTower(column: number, row: number): boolean {
    const tower = this.towerAt([column, row])
    if (!tower || this.money < towerUpgradePrice(tower)) return false
    // Must be read before the tower changes, as the price is worked out from the tower itself.
    const price = towerUpgradePrice(tower)
    this.money -= price
    tower.totalCost += price
    tower.level += 1
    tower.damage *= 1.3
    tower.range *= 1.1
    if (tower.type === 'slow') tower.maxTargets += 1
    return true
  }

  /**
   * Bullets that the tower has already fired fly on, since they carry their own position and
   * damage.
   */
  sellTower(column: number, row: number): boolean {
    const tower = this.towerAt([column, row])
    if (!tower) return false
    this.money += refundOf(tower)
    this.entities.towers = this.entities.towers.filter((one) => one !== tower)
    return true
  }

  /** Replaces what the towers' levels have added during this game. */
  applyMetaUpgrades(upgrades: Partial<MetaUpgrades>): void {
    // Factors that `upgrades` leaves out keep their present value.
    Object.assign(this.metaUpgrades, upgrades)
    for (const tower of this.entities.towers) this.applyUpgradesTo(tower)
  }

  /**
   * Replaces all towers with the stored ones. Entries that `placeTower` refuses, such as an
   * unknown kind or a second tower on one cell, are skipped and the rest still come in. Level 3
   * makes the base damage 1 + 0.2 * 2 = 1.4 times as high.
   */
  importTowers(towers: DefenseTower[]): void {
    if (!Array.isArray(towers)) return
    this.entities.towers = []
    for (const { tower_type, grid_x, grid_y, level } of towers) {
      if (!this.placeTower(grid_x, grid_y, tower_type, true)) continue
      // `placeTower` appends, so the last tower is the one just built.
      const tower = this.entities.towers.at(-1)!
      tower.level = level ?? 1
      // Part of the tower's own damage, so that the laboratory multiplies it, whichever of the two
      // is read first.
      tower.baseDamage *= 1 + 0.2 * (tower.level - 1)
      this.applyUpgradesTo(tower)
    }
  }

  exportTowers(): SentTower[] {
    return this.entities.towers.map(({ towerKey, gridX, gridY, level }) => ({
      type: towerKey,
      gridX,
      gridY,
      level,
    }))
  }

  /** Adds an enemy at the beginning of the path. Without a known `kind` it is one of the wave's. */
  spawnEnemy(kind?: string): Enemy {
    // Health and speed grow with the wave: the factors are 1.6 and 1.05 in wave 1, and 7 and 1.5
    // in wave 10. The enemy starts on waypoint 0 with a copy of its coordinates, so walking
    // doesn't move the path, and heads for waypoint 1.
    const type = isEnemyKey(kind) ? kind : this.kindForWave()
    const { color, hpBase, speedBase, radius, reward } = DefenderEnemyTypes[type]
    const hp = hpBase * (1 + 0.6 * this.wave)
    const speed = speedBase * (1 + 0.05 * this.wave)
    const enemy: Enemy = {
      ...WAYPOINTS[0]!,
      id: ++this.lastId,
      type,
      waypointIndex: 1,
      speed,
      baseSpeed: speed,
      hp,
      maxHp: hp,
      reward,
      color,
      radius,
      effects: { slowTimer: 0, poisonTimer: 0, poisonTick: 0 },
    }
    this.entities.enemies.push(enemy)
    this.enemiesSpawned += 1
    return enemy
  }

  /**
   * Everyone whose centre lies within the radius, edge included, takes the full damage. `filter`
   * makes a list of its own, so `reap` can remove the dead from the real one during the loop.
   */
  triggerExplosion(x: number, y: number, damage: number, radius: number): void {
    const centre = { x, y }
    this.spawnParticles(centre, '#ff4500', 25, { speed: 0.15, life: 400, size: 5 })
    this.spawnParticles(centre, '#ff8c00', 15, { speed: 0.1, life: 300, size: 3 })
    for (const enemy of this.entities.enemies.filter((one) => distance(one, centre) <= radius)) {
      enemy.hp -= damage
      if (enemy.hp > 0) continue
      this.reap(enemy)
      this.spawnParticles(enemy, enemy.color, 12, { speed: 0.1 })
    }
  }

  spawnParticles(
    { x, y }: Point,
    color: string,
    count: number,
    options: { speed?: number; life?: number; size?: number } = {},
  ): void {
    const { speed = 0.08, life = 600 } = options
    for (let left = count; left > 0; left--) {
      const angle = 2 * Math.PI * this.chance()
      // Between half and one and a half times `speed`, so the default 0.08 gives 0.04 to 0.12
      // units per ms.
      const pace = speed * (0.5 + this.chance())
      const size = options.size ?? 2 + 3 * this.chance()
      const [vx, vy] = [pace * Math.cos(angle), pace * Math.sin(angle)]
      this.particles.push({ x, y, vx, vy, life, maxLife: life, color, size })
    }
  }

  /**
   * Starts from the base values each time, so calling it again doesn't add up. With a
   * `fireRateMulti` of 1.15, a wait of 1000 ms becomes about 870.
   */
  private applyUpgradesTo(tower: Tower): void {
    const { damageMulti, rangeMulti, fireRateMulti } = this.metaUpgrades
    tower.damage = tower.baseDamage * damageMulti
    tower.range = tower.baseRange * rangeMulti
    tower.fireRate = tower.baseFireRate / fireRateMulti
  }

  /**
   * A later draw overrides an earlier one. Waves 2 and 3 have 40% 'hacker' and 60% 'troll'. From
   * wave 4 on, 25% are 'inflacion', and the other 75% split into 30% 'hacker' and 45% 'troll'.
   */
  private kindForWave(): EnemyKey {
    let kind: EnemyKey = 'troll'
    if (this.wave >= 2 && this.chance() > 0.6) kind = 'hacker'
    if (this.wave >= 4 && this.chance() > 0.75) kind = 'inflacion'
    return kind
  }

  private ageParticles(ms: number): void {
    for (const particle of this.particles) {
      particle.x += particle.vx * ms
      particle.y += particle.vy * ms
      particle.life -= ms
    }
    this.particles = this.particles.filter(({ life }) => life > 0)
  }

  /**
   * Switches between a wave and the pause after it. At most one enemy comes per step, however long
   * the step is, as the timer goes back to 0 and drops any excess.
   */
  private stepWaves(ms: number): void {
    if (this.isWaveActive) {
      this.timeSinceLastSpawn += ms
      if (
        this.timeSinceLastSpawn >= this.spawnInterval &&
        this.enemiesSpawned < this.enemiesToSpawn
      ) {
        this.spawnEnemy()
        this.timeSinceLastSpawn = 0
      }
      // The wave lasts until its last enemy is dead or through, not just until all have been sent.
      if (this.enemiesSpawned >= this.enemiesToSpawn && this.entities.enemies.length === 0) {
        this.isWaveActive = false
        this.waveTimer = 0
      }
      return
    }
    this.waveTimer += ms
    if (this.waveTimer < WAVE_PAUSE_MS) return
    // Waves bring 5, 10, 15 enemies and so on. An interval of 800 ms shrinks to 600, 400 and then
    // 300, where it stays.
    this.wave += 1
    this.enemiesToSpawn += 5
    this.enemiesSpawned = 0
    this.spawnInterval = Math.max(300, this.spawnInterval - 200)
    this.isWaveActive = true
  }

  /**
   * Effects come first, so poison can kill an enemy before it takes its next step. Only those
   * deaths are settled here, because `hit` and `triggerExplosion` reap their own.
   */
  private stepEnemies(ms: number): void {
    // On a copy, as enemies that die or get through are removed meanwhile.
    for (const enemy of this.entities.enemies.toReversed()) {
      this.sufferEffects(enemy, ms)
      const waypoint = WAYPOINTS[enemy.waypointIndex]
      if (enemy.hp <= 0) {
        this.reap(enemy)
        this.spawnParticles(enemy, enemy.color, 15, { speed: 0.12, life: 500 })
        this.spawnParticles(enemy, '#ffcc00', 5, { speed: 0.05, life: 800, size: 4 })
      } else if (!waypoint) {
        // No waypoint is left, so the enemy has got through. It costs one life and brings no
        // reward.
        this.remove(enemy)
        this.baseHealth = Math.max(0, this.baseHealth - 1)
        this.gameOver ||= this.baseHealth === 0
      } else if (approach(enemy, waypoint, enemy.speed * ms)) {
        // Puts the enemy exactly on the waypoint. What was left of its step is dropped, and it
        // turns to the next waypoint in the following step.
        Object.assign(enemy, waypoint)
        enemy.waypointIndex += 1
      }
    }
  }

  private sufferEffects(enemy: Enemy, ms: number): void {
    const { effects } = enemy
    // Reset in every step, or the halving below would add up until the enemy stood still.
    enemy.speed = enemy.baseSpeed
    if (effects.slowTimer > 0) {
      effects.slowTimer -= ms
      enemy.speed *= 0.5
    }
    if (effects.poisonTimer > 0) {
      effects.poisonTimer -= ms
      effects.poisonTick -= ms
      // `poisonTick` starts at 0, so the first bite comes in the first step after the hit, and
      // later ones follow `POISON.biteMs` apart.
      if (effects.poisonTick <= 0) {
        enemy.hp -= POISON.damage
        effects.poisonTick = POISON.biteMs
      }
    }
  }

  private fireTowers(ms: number): void {
    // Starts empty in every step and is passed to each tower that is ready to fire, in building
    // order.
    const aimedAt = new Set<number>()
    for (const tower of this.entities.towers) {
      if (tower.cooldown > 0) tower.cooldown -= ms
      if (tower.cooldown > 0) continue
      const { x, y, type, color } = tower
      // Fixed at the moment of firing, so a later upgrade doesn't change bullets in flight.
      const damage = tower.damage * this.damageFactor
      const speed = type === 'aoe' ? SHELL_SPEED : BULLET_SPEED
      const targets = targetsOf(tower, this.entities.enemies, aimedAt)
      for (const { id } of targets) {
        this.entities.bullets.push({ x, y, targetId: id, speed, damage, type, color })
      }
      // Without a target the tower stays ready, and fires in the first step that offers one.
      if (targets.length > 0) tower.cooldown = tower.fireRate
    }
  }

  /**
   * Goes backwards, so that removing a bullet doesn't shift those still to come. When its target
   * is gone, a shell bursts where it is and any other bullet just disappears.
   */
  private flyBullets(ms: number): void {
    const { bullets } = this.entities
    for (let index = bullets.length - 1; index >= 0; index--) {
      const bullet = bullets[index]!
      const target = this.entities.enemies.find(({ id }) => id === bullet.targetId)
      if (target && !approach(bullet, target, bullet.speed * ms)) continue
      bullets.splice(index, 1)
      if (bullet.type === 'aoe') {
        const { x, y } = target ?? bullet
        this.triggerExplosion(x, y, bullet.damage, EXPLOSION_RADIUS)
      } else if (target) this.hit(target, bullet)
    }
  }

  private hit(enemy: Enemy, { type, damage }: Bullet): void {
    const { effects } = enemy
    enemy.hp -= damage
    // A slowed enemy can't be slowed for longer until the effect has run out. Poison, in contrast,
    // starts its full time again with every hit.
    if (type === 'slow' && effects.slowTimer <= 0) effects.slowTimer = SLOW_MS
    if (type === 'poison') effects.poisonTimer = POISON.ms
    if (enemy.hp <= 0) this.reap(enemy)
  }

  /**
   * For kills only. Enemies that get through go straight to `remove`, which pays nothing.
   */
  private reap(enemy: Enemy): void {
    this.money += enemy.reward
    this.remove(enemy)
  }

  /**
   * The enemy must still be in the list. For one that isn't, `indexOf` gives -1 and `splice` would
   * take out the last enemy.
   */
  private remove(enemy: Enemy): void {
    this.entities.enemies.splice(this.entities.enemies.indexOf(enemy), 1)
  }
}
