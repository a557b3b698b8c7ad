/*
 * Runs the rules of a dungeon in steps of at most 50 ms. The caller adds players, stores their
 * input and calls `update`; each step then moves players, enemies, shots and bombs in that order,
 * and finally counts cleared rooms and checks for the win. Damage to enemies goes through `hurt`,
 * which only lowers `hp`; `bury` removes the fallen after the loop and counts kills and combo. An
 * enemy belongs to the room where it began, and this decides when a room is cleared and the exit
 * opens.
 */
import { playedIn } from '../play/playedIn'
import { directionOf, type Point } from '../play/points'
import { Effects } from './Effects'
import { act, type Enemy, KINDS } from './foes'
import { type Body, distanceOf, Ground } from './Ground'
import { layOut, type Room, type Tile } from './layout'
import { createPlayer, movePlayer, type Player, type PlayerInput } from './player'
import { populate } from './populate'

export interface DungeonSettings {
  gridW: number
  gridH: number
  /**
   * `layOut` rounds this and keeps it from 1 to 18, so 25 gives 18 rooms; read `rooms.length` for
   * the real number.
   */
  roomCount: number
  bossConfig: { type: string } | null
}

export interface Bullet extends Point {
  color: string
  /** The last points of its way. Only the player's shots have them. */
  trail?: Point[]
  /**
   * Of length 1, so that `speed` means tiles per second. With `life` in seconds, a player's shot
   * flies at most 11 × 0.65 = 7.15 tiles.
   */
  direction: Point
  speed: number
  damage: number
  life: number
}

/** Its places are exact points, not the corner of a tile. */
export interface Bomb extends Point {
  targetX: number
  targetY: number
  /** By the clock, in ms. */
  startTime: number
  duration: number
  /**
   * Seconds of game time until it lands. This decides the blast; `startTime` and `duration` don't.
   */
  left: number
}

/** A longer step can carry a figure through a wall. */
const LONGEST_STEP_MS = 50

const HEALED_BY_ROOM = 25
/** After a hit, the player can't be hurt for this long. */
const SAFE_SECONDS = 0.6
export const BOMB = { reach: 6, flightMs: 550, radius: 1.7, damage: 60, cooldown: 2.8 }
/**
 * `pause` is in seconds, `swingReach` and `sight` in tiles. A foe hit by both swing and shot loses
 * 21, so a crawler with 50 hp falls at the third attack.
 */
const ATTACK = { pause: 0.34, swingReach: 1.15, swingDamage: 12, shotDamage: 9, sight: 7 }
const SHOT = { color: '#22d3ee', speed: 11, life: 0.65, trail: 6 }
const SPIT = { speed: 4.6, life: 2 }
const COMBO_SECONDS = 2.5
/** The exit's light is two tiles wide, so the player needn't stand exactly on it. */
const EXIT_REACH = 1

/**
 * One game in a dungeon, without screen or input: `update` moves it on, and the caller reads its
 * fields. Places are in tiles; a figure's place is the corner of its tile-sized square.
 */
export class UnifiedGameEngine {
  readonly grid: Tile[][]
  readonly rooms: Room[]
  readonly exitX: number
  readonly exitY: number
  readonly players = new Map<string, Player>()
  /**
   * `bury` replaces this array, so read the field anew instead of keeping a reference.
   */
  enemies: Enemy[]
  bullets: Bullet[] = []
  bombs: Bomb[] = []
  roomsCleared = 0
  kills = 0
  comboCount = 0
  comboTimer = 0
  exitUnlocked = false
  victory = false

  private readonly entrance: Point
  private readonly ground: Ground
  private readonly effects = new Effects()
  private readonly inputs = new Map<string, PlayerInput>()
  private readonly clearedRooms = new Set<number>()
  /** No enemy moves before the player does: a beginner first looks at the controls. */
  private hasActed = false

  constructor(
    settings: DungeonSettings,
    private readonly chance: () => number = Math.random,
    private readonly now: () => number = Date.now,
  ) {
    const { gridW, gridH, roomCount, bossConfig } = settings
    // `layOut` draws from `chance` before `populate` does. Changing that order, or the number of
    // draws, gives another dungeon for the same seed.
    const { grid, rooms, entrance, exit } = layOut(gridW, gridH, roomCount, chance)
    this.grid = grid
    this.rooms = rooms
    this.entrance = entrance
    this.exitX = exit.x
    this.exitY = exit.y
    this.ground = new Ground(grid)
    this.enemies = populate({ rooms, entrance }, this.ground, bossConfig !== null, chance)
  }

  get particles() {
    return this.effects.particles
  }
  get floatingTexts() {
    return this.effects.floatingTexts
  }
  get shakeIntensity() {
    return this.effects.shakeIntensity
  }

  addPlayer(id: string, name: string, team: number, start: Point = this.entrance): void {
    this.players.set(id, createPlayer(name, team, start))
  }

  /**
   * The input stays in force until the next call, so a held key needs no repeat. Aiming alone
   * doesn't wake the game; a bomb does so in `launchBomb`.
   */
  setPlayerInput(id: string, input: PlayerInput): void {
    this.inputs.set(id, input)
    const { dx, dy, shooting, dash } = input
    this.hasActed ||= dx !== 0 || dy !== 0 || shooting || dash
  }

  isWalkable(x: number, y: number): boolean {
    return this.ground.isWalkable(x, y)
  }

  update(dt: number): void {
    // If `playedIn` gives 120, the steps are 50, 50 and 20 ms. The win is checked before each one,
    // so nothing moves after it, even within a long frame.
    for (let left = playedIn(dt); left > 0; left -= LONGEST_STEP_MS) {
      if (this.victory) return
      this.step(Math.min(left, LONGEST_STEP_MS) / 1000)
    }
  }

  private step(seconds: number): void {
    for (const [id, player] of this.players) {
      if (player.hp <= 0) continue
      const input = this.inputs.get(id)
      movePlayer(player, input, this.ground, seconds)
      // The exact comparison relies on the cooldown stopping at 0 instead of running below it.
      if (input?.shooting && player.attackCooldown === 0) this.attack(player, input)
    }
    this.moveFoes(seconds)
    this.moveBullets(seconds)
    this.moveBombs(seconds)
    this.effects.pass(seconds)
    this.comboTimer = Math.max(0, this.comboTimer - seconds)
    if (this.comboTimer === 0) this.comboCount = 0
    this.countRooms()
    // Must follow `countRooms`, so that the last kill wins in the same step for a player already
    // at the exit.
    this.victory = this.exitUnlocked && this.standing.some((player) => this.isAtExit(player))
  }

  private get standing(): Player[] {
    return [...this.players.values()].filter(({ hp }) => hp > 0)
  }

  private isAtExit({ x, y }: Point): boolean {
    // A square, not a circle: with the exit at x = 10, any x from 9 to 11 will do, and likewise
    // for y.
    return Math.abs(x - this.exitX) <= EXIT_REACH && Math.abs(y - this.exitY) <= EXIT_REACH
  }

  /** Hits all around the player, and shoots ahead. */
  private attack(player: Player, { aiming, isAimed }: PlayerInput): void {
    player.attackCooldown = ATTACK.pause
    player.attackAnim = 1
    // Without manual aim the nearest visible foe sets the direction. If there is none, or the
    // player aims, `aiming` is used.
    player.facing = (!isAimed && this.towardNearest(player)) || aiming
    this.bullets.push({
      x: player.x,
      y: player.y,
      color: SHOT.color,
      trail: [],
      direction: player.facing,
      speed: SHOT.speed,
      damage: ATTACK.shotDamage,
      life: SHOT.life,
    })
    for (const foe of this.enemies) {
      const isInReach = distanceOf(foe, player) < ATTACK.swingReach + foe.radius
      if (isInReach) this.hurt(foe, ATTACK.swingDamage)
    }
    // After the loop, since `bury` swaps the array that the loop reads.
    this.bury()
  }

  private towardNearest(player: Player): Point | null {
    let nearest: Enemy | undefined
    for (const foe of this.enemies) {
      const distance = distanceOf(foe, player)
      // The cheap distance tests come first, so the line of sight is checked just for a foe that
      // would be the new nearest. At equal distance the earlier one stays.
      if (distance > ATTACK.sight || (nearest && distance >= distanceOf(nearest, player))) continue
      if (this.ground.sees(player, foe)) nearest = foe
    }
    return nearest ? directionOf({ x: nearest.x - player.x, y: nearest.y - player.y }) : null
  }

  /**
   * Leaves a foe with no hp in the list, so every caller must run `bury` once its loop is done. A
   * hit also wakes a foe that hasn't seen the player.
   */
  private hurt(foe: Enemy, damage: number): void {
    foe.hp -= damage
    foe.hitFlash = 0.12
    foe.isAwake = true
    this.effects.burst(foe, foe.color, 4, this.chance)
    // Beside the figure, at random, so that several numbers don't cover each other.
    const place = { x: foe.x + this.chance() - 0.5, y: foe.y }
    this.effects.say(`-${damage}`, place, '#fecaca')
  }

  private bury(): void {
    const fallen = this.enemies.filter(({ hp }) => hp <= 0)
    if (fallen.length === 0) return
    this.enemies = this.enemies.filter(({ hp }) => hp > 0)
    for (const foe of fallen) {
      this.kills++
      this.comboCount++
      // Each kill restarts the full 2.5 seconds; when they run out, `step` sets the combo back to
      // 0.
      this.comboTimer = COMBO_SECONDS
      this.effects.burst(foe, foe.color, foe.isBoss ? 40 : 12, this.chance)
      this.effects.shake(foe.isBoss ? 12 : 2)
    }
  }

  private moveFoes(seconds: number): void {
    // The first living player in the order of joining. All enemies hunt this one, and stand still
    // when nobody is left.
    const prey = this.standing[0]
    if (!prey || !this.hasActed) return
    const fight = {
      ground: this.ground,
      prey,
      chance: this.chance,
      spit: (foe: Enemy, direction: Point) => this.spit(foe, direction),
    }
    for (const foe of this.enemies) {
      foe.hitFlash = Math.max(0, foe.hitFlash - seconds)
      act(foe, fight, seconds)
      this.keepApart(foe)
      const touches = distanceOf(foe, prey) < foe.radius + prey.radius
      // Called in every step of contact, but `strike` ignores it while `iframe` runs, so touching
      // costs hp about once in 0.6 seconds.
      if (touches) this.strike(prey, KINDS[foe.kind].damage)
    }
  }

  private keepApart(foe: Enemy): void {
    if (!foe.isAwake) return
    for (const other of this.enemies) {
      const overlap = foe.radius + other.radius - distanceOf(foe, other)
      const away = directionOf({ x: foe.x - other.x, y: foe.y - other.y })
      if (other === foe || overlap <= 0 || !away) continue
      // Two crawlers 0.46 tiles apart overlap by 0.56 - 0.46 = 0.1, so this one moves 0.025. An
      // awake neighbour does its share in its own turn; a sleeping one isn't pushed.
      this.ground.move(foe, (away.x * overlap) / 4, (away.y * overlap) / 4)
    }
  }

  private spit(foe: Enemy, direction: Point): void {
    const { color, damage } = KINDS[foe.kind]
    // No `trail`: that is how `hits` knows an enemy's shot.
    this.bullets.push({ x: foe.x, y: foe.y, color, direction, damage, ...SPIT })
  }

  private strike(player: Player, damage: number): void {
    if (player.iframe > 0 || player.hp <= 0) return
    player.hp = Math.max(0, player.hp - damage)
    player.iframe = SAFE_SECONDS
    player.hitFlash = 0.2
    this.effects.say(`-${damage}`, player, '#ef4444')
    this.effects.shake(5)
  }

  private moveBullets(seconds: number): void {
    // The filter also moves the shots and deals their damage. Nothing may add to `bullets`
    // meanwhile, because the result replaces the list.
    this.bullets = this.bullets.filter((bullet) => {
      const { direction, speed, trail } = bullet
      trail?.push({ x: bullet.x, y: bullet.y })
      if (trail && trail.length > SHOT.trail) trail.shift()
      // In a 50 ms step a player's shot moves 0.55 tiles. It reaches a crawler within 0.4 on
      // either side, so a straight shot can't jump over it.
      bullet.x += direction.x * speed * seconds
      bullet.y += direction.y * speed * seconds
      bullet.life -= seconds
      const isFlying = bullet.life > 0 && this.isWalkable(bullet.x + 0.5, bullet.y + 0.5)
      // A shot that has just met a wall or run out of life is dropped before it can hit.
      return isFlying && !this.hits(bullet)
    })
    this.bury()
  }

  /** Whether a shot hits. One with a trail is the player's, any other an enemy's. */
  private hits(bullet: Bullet): boolean {
    const reaches = (body: Body) => distanceOf(body, bullet) < body.radius + 0.12
    if (bullet.trail) {
      // A foe felled earlier in this pass is still in the list until `bury`; without the `hp` test
      // it would swallow a second shot.
      const foe = this.enemies.find((one) => one.hp > 0 && reaches(one))
      if (foe) this.hurt(foe, bullet.damage)
      return foe !== undefined
    }
    const player = this.standing.find(reaches)
    if (player) this.strike(player, bullet.damage)
    // The shot is used up even if `strike` did nothing because the player can't be hurt just then.
    return player !== undefined
  }

  /** Where a bomb in this direction would land. `strength` is from 0 to 1. */
  getClampedBombTarget(id: string, dirX: number, dirY: number, strength: number): Point {
    const player = this.players.get(id)
    if (!player) return { x: 0, y: 0 }
    // From the middle of the player's tile. A `strength` of 0.5 asks for 3 of the 6 tiles.
    const from = { x: player.x + 0.5, y: player.y + 0.5 }
    return this.ground.landing(from, { x: dirX, y: dirY }, strength * BOMB.reach)
  }

  /**
   * Does nothing for an unknown or fallen player or during the cooldown. The target is taken as it
   * is, so pass one from `getClampedBombTarget`, which keeps to reach and walls.
   */
  launchBomb(id: string, x: number, y: number): void {
    const player = this.players.get(id)
    if (!player || player.hp <= 0 || player.bombCooldown > 0) return
    this.hasActed = true
    player.bombCooldown = BOMB.cooldown
    this.bombs.push({
      x: player.x + 0.5,
      y: player.y + 0.5,
      targetX: x,
      targetY: y,
      startTime: this.now(),
      duration: BOMB.flightMs,
      left: BOMB.flightMs / 1000,
    })
  }

  private moveBombs(seconds: number): void {
    for (const bomb of this.bombs) {
      bomb.left -= seconds
      if (bomb.left > 0) continue
      // Back from an exact point to a corner, the kind of place that `distanceOf` compares for
      // figures.
      const place = { x: bomb.targetX - 0.5, y: bomb.targetY - 0.5 }
      for (const foe of this.enemies) {
        // Only distance counts, so walls give no shelter. The 60 damage fells any fresh foe but
        // the boss, whose 380 hp take seven bombs.
        if (distanceOf(foe, place) < BOMB.radius + foe.radius) this.hurt(foe, BOMB.damage)
      }
      this.effects.burst(place, '#f59e0b', 24, this.chance)
      this.effects.shake(8)
    }
    this.bombs = this.bombs.filter(({ left }) => left > 0)
    this.bury()
  }

  private countRooms(): void {
    for (const room of this.rooms.keys()) {
      // An enemy that has run elsewhere still holds its first room. The set makes sure that a room
      // heals the players once, not in every step.
      if (this.clearedRooms.has(room) || this.enemies.some((foe) => foe.room === room)) continue
      this.clearedRooms.add(room)
      for (const player of this.standing) {
        // At 90 of 100 hp, a player gains 10, not 25.
        player.hp = Math.min(player.maxHp, player.hp + HEALED_BY_ROOM)
        this.effects.say('¡Sala despejada!', player, '#22c55e', 1.6)
      }
    }
    this.roomsCleared = this.clearedRooms.size
    this.exitUnlocked = this.roomsCleared === this.rooms.length
  }
}
