/*
 * This code simulates a fight on a grid of tiles, changing one `Battle` object in place. The
 * caller fills a map with the controls of people and bots, calls `step` about 60 times for a
 * second of play, and asks `winnerOf` whether it is over. A step cools the timers, lets the
 * fighters act, and then moves bullets, bombs and effects. Blows, bullets and bombs all end in
 * `hurt`, where damage, falls, kills and combos are recorded. There is no randomness, so the same
 * controls give the same fight.
 */
import type {
  ArenaBomb,
  ArenaFighter,
  ArenaMatchResult,
  Spot,
  Team,
} from '@/games/arena/matchRecords'
import { strengthOf } from './characters.ts'
import { distance, entrancesOf, HEIGHT, isSolid, unit, walk, WIDTH } from './field.ts'

/** A player's controls at one moment. */
export interface Hands {
  /**
   * `dx` and `dy` form a stick: up to a length of 1 it sets the share of full speed, and beyond
   * that the pace is capped.
   */
  dx: number
  dy: number
  /**
   * A direction from the fighter, of any length. The bomb's spot in `tapped` is a place on the
   * field instead.
   */
  aiming: Spot
  shooting: boolean
  dash: boolean
  /** Pressed since the last step, even if released again. */
  tapped?: { shooting?: true; dash?: true; bomb?: Spot }
}

export interface Fighter extends ArenaFighter {
  character_id: string
  isBot: boolean
  deaths: number
  /** The player gave up or stayed away too long, and doesn't return. */
  hasLeft: boolean
  /** The seconds until each of these ends. */
  wait: Record<'attack' | 'dash' | 'bomb' | 'return' | 'multishot' | 'speed', number>
}

interface Bullet extends Spot {
  /**
   * The fighter itself, not an id, so a bullet still earns its owner the kill after the owner has
   * fallen.
   */
  by: Fighter
  way: Spot
  /**
   * The range that is left. It begins as the shooter's reach.
   */
  tilesLeft: number
  trail: Spot[]
}

interface PowerUp extends Spot {
  type: 'multishot' | 'speed'
  /** The seconds until it appears again. */
  wait: number
}

/** A running match. It knows nothing of connections or of the time of day. */
export interface Battle {
  fighters: Fighter[]
  bullets: Bullet[]
  /**
   * `from` stays at the place of the throw, while the bomb's own position moves on.
   */
  bombs: (ArenaBomb & { by: Fighter; from: Spot })[]
  powerUps: PowerUp[]
  particles: (Spot & { way: Spot; life: number; color: string })[]
  texts: (Spot & { text: string; color: string; life: number })[]
  /**
   * A bomb sets it to 8, and at 20 a second it is gone after 0.4 s.
   */
  shake: number
  combo: { by?: Fighter; count: number; left: number }
  /** In seconds. */
  time: number
  steps: number
}

export const STEP_MS = 1000 / 60
const MATCH_SECONDS = 180
const KILLS_FOR_EACH = 3
const RETURN_SECONDS = 3
/**
 * The radius of a fighter, in tiles.
 */
const BODY = 0.3
/**
 * 13 tiles a second are about 0.22 a step, less than the 0.45 at which a bullet hits (0.3 + 0.15).
 * So it can't jump over a fighter, as it might in much longer steps.
 */
const BULLET = { speed: 13, radius: 0.15 }
/**
 * The wait runs from the beginning of the dash, so about a second is left when the 0.18 s are
 * over.
 */
const DASH = { seconds: 0.18, faster: 3.2, wait: 1.2 }
const BOMB = { seconds: 0.6, reach: 6, radius: 1.5, damage: 55, wait: 3 }
const POWER_UP = { seconds: 7, wait: 12, faster: 1.35 }
const COMBO_SECONDS = 5
export const COLOURS: Record<Team, string> = { 1: '#22d3ee', 2: '#ef4444' }

export type Entrant = Pick<Fighter, 'id' | 'team' | 'slot' | 'username' | 'character_id' | 'isBot'>

/**
 * Places a fighter at the team's entrance for the slot, facing the other side. There are five
 * places, so slot 5 would share the first. No timer is running, so everything can be used at once.
 */
function newFighter(entrant: Entrant): Fighter {
  const { maxHp } = strengthOf(entrant.character_id)
  return {
    ...entrant,
    ...entrancesOf(entrant.team)[entrant.slot % 5]!,
    facing: { x: entrant.team === 1 ? 1 : -1, y: 0 },
    hp: maxHp,
    maxHp,
    alive: true,
    hasLeft: false,
    kills: 0,
    deaths: 0,
    hitFlash: 0,
    dashDuration: 0,
    attackAnim: 0,
    wait: { attack: 0, dash: 0, bomb: 0, return: 0, multishot: 0, speed: 0 },
  }
}

export const newBattle = (entrants: Entrant[]): Battle => ({
  fighters: entrants.map(newFighter),
  bullets: [],
  bombs: [],
  powerUps: [
    { x: WIDTH / 2, y: 3.5, type: 'multishot', wait: 0 },
    { x: WIDTH / 2, y: HEIGHT - 3.5, type: 'speed', wait: 0 },
  ],
  particles: [],
  texts: [],
  shake: 0,
  combo: { count: 0, left: 0 },
  time: 0,
  steps: 0,
})

/**
 * The kills of a fighter who has withdrawn still count.
 */
export const killsOf = ({ fighters }: Battle, team: Team): number =>
  fighters.filter((one) => one.team === team).reduce((sum, { kills }) => sum + kills, 0)

/**
 * Three kills for each member, so a team of three needs 9 and a single player 3. Those who
 * withdrew are still counted, so the goal doesn't change during a match.
 */
export const goalOf = ({ fighters }: Battle, team: Team): number =>
  KILLS_FOR_EACH * fighters.filter((one) => one.team === team).length

/**
 * Stops at exactly 0, on which the tests with `=== 0` for attacks, dashes, bombs and returns rely.
 */
const cool = (value: number, seconds: number) => Math.max(0, value - seconds)

function spray(battle: Battle, { x, y }: Spot, color: string, count: number): void {
  for (let index = 0; index < count; index++) {
    // Spreads the particles evenly in a circle, and turns it by the time so that two bursts look
    // different.
    const angle = (index / count) * 2 * Math.PI + battle.time
    const way = { x: 3 * Math.cos(angle), y: 3 * Math.sin(angle) }
    battle.particles.push({ x, y, way, life: 0.5, color })
  }
}

/**
 * Expects a target that is alive, which the callers check: hitting a fallen one would count the
 * death and the kill again.
 */
function hurt(battle: Battle, target: Fighter, by: Fighter, damage: number): void {
  target.hp = Math.max(0, target.hp - damage)
  target.hitFlash = 1
  const at = { x: target.x, y: target.y }
  battle.texts.push({ ...at, text: `-${damage}`, color: '#ffffff', life: 0.7 })
  spray(battle, at, COLOURS[target.team], target.hp > 0 ? 4 : 12)
  if (target.hp > 0) return
  target.alive = false
  target.deaths += 1
  target.wait.return = RETURN_SECONDS
  target.attackAnim = target.dashDuration = 0
  // A bomb can bring down its thrower or a team mate. That is a death, but nobody's kill, and
  // doesn't touch the combo.
  if (by.team === target.team) return
  by.kills += 1
  const { combo } = battle
  // A further kill by the same fighter within 5 s raises the count. Anyone else's kill, or a later
  // one, begins again at 1.
  const count = combo.by === by && combo.left > 0 ? combo.count + 1 : 1
  battle.combo = { by, count, left: COMBO_SECONDS }
}

/** Brings a fighter back at the entrance that is farthest from all rivals. */
function comeBack(fighter: Fighter, { fighters }: Battle): void {
  const rivals = fighters.filter(({ team, alive }) => alive && team !== fighter.team)
  // Without a living rival each place is infinitely safe. The difference is then NaN, which
  // sorting treats as equal, so the first entrance is chosen.
  const safety = (place: Spot) => Math.min(...rivals.map((rival) => distance(rival, place)))
  const [safest] = entrancesOf(fighter.team).toSorted((a, b) => safety(b) - safety(a))
  Object.assign(fighter, { ...safest, alive: true, hp: fighter.maxHp, hitFlash: 0 })
}

function move(fighter: Fighter, { dx, dy, dash, tapped }: Hands, seconds: number): void {
  if ((dash || tapped?.dash) && fighter.wait.dash === 0) {
    fighter.dashDuration = DASH.seconds
    fighter.wait.dash = DASH.wait
  }
  const isDashing = fighter.dashDuration > 0
  const pull = Math.hypot(dx, dy)
  // A dash without a pushed stick goes where the fighter is looking. `way` keeps the stick's
  // length: half a push gives half the pace, while (1, 1) has a length of 1.41, by which the pace
  // is divided below.
  const way = pull > 0.01 ? { x: dx, y: dy } : isDashing ? fighter.facing : { x: 0, y: 0 }
  let pace = strengthOf(fighter.character_id).speed * seconds
  // Walking diagonally isn't faster, and a stick that is moved only a little walks slowly.
  if (pull > 1) pace /= pull
  if (isDashing) pace *= DASH.faster
  if (fighter.wait.speed > 0) pace *= POWER_UP.faster
  walk(fighter, way.x * pace, way.y * pace, BODY)
}

/**
 * In radians, so the outer shots go about 11 degrees to either side.
 */
const SPREAD = [0, -0.2, 0.2]

function attack(battle: Battle, fighter: Fighter): void {
  const { reach, reload, damage, isShooter } = strengthOf(fighter.character_id)
  fighter.wait.attack = reload
  const hasMore = fighter.wait.multishot > 0
  if (isShooter) {
    const angle = Math.atan2(fighter.facing.y, fighter.facing.x)
    for (const turn of hasMore ? SPREAD : [0]) {
      const way = { x: Math.cos(angle + turn), y: Math.sin(angle + turn) }
      // The shot starts at the edge of the body, not at its centre.
      const at = { x: fighter.x + way.x * BODY, y: fighter.y + way.y * BODY }
      battle.bullets.push({ ...at, by: fighter, way, tilesLeft: reach, trail: [] })
    }
    return
  }
  // Above 0, because `step` advances the animation only when it is running. It reaches 1 after
  // about 0.19 s and is set back to 0.
  fighter.attackAnim = 0.05
  // With the "multishot" power, the blow hits all around.
  const widest = hasMore ? -1 : 0.3
  for (const target of battle.fighters) {
    if (target.team === fighter.team || !target.alive) continue
    const away = distance(fighter, target)
    const way = unit(target.x - fighter.x, target.y - fighter.y) ?? fighter.facing
    // For two directions of length 1 this sum is the cosine of the angle between them. More than
    // 0.3 means within about 72 degrees of where the fighter looks.
    const isAhead = way.x * fighter.facing.x + way.y * fighter.facing.y > widest
    // Looks at the point halfway between the two, which is enough for the short reach of a blow.
    const isBehindWall = isSolid((fighter.x + target.x) / 2, (fighter.y + target.y) / 2)
    // A target that overlaps the fighter is hit whatever the direction, as "ahead" means little at
    // that distance.
    if (away <= reach && (isAhead || away < BODY) && !isBehindWall) {
      hurt(battle, target, fighter, damage)
    }
  }
}

function throwBomb(battle: Battle, by: Fighter, { x, y }: Spot): void {
  by.wait.bomb = BOMB.wait
  const from = { x: by.x, y: by.y }
  // Shortens a throw that is too long: for a spot 12 tiles away the share is 0.5, and the bomb
  // lands after 6. Nearer spots are hit exactly.
  const share = Math.min(1, BOMB.reach / (distance(by, { x, y }) || 1))
  const targetX = from.x + (x - from.x) * share
  const targetY = from.y + (y - from.y) * share
  battle.bombs.push({ ...from, from, by, targetX, targetY, progress: 0 })
}

function act(battle: Battle, fighter: Fighter, hands: Hands, seconds: number): void {
  // The facing is set first, as a dash and an attack in this same step both use it.
  fighter.facing = unit(hands.aiming.x, hands.aiming.y) ?? fighter.facing
  move(fighter, hands, seconds)
  const { shooting, tapped } = hands
  if ((shooting || tapped?.shooting) && fighter.wait.attack === 0) attack(battle, fighter)
  if (tapped?.bomb && fighter.wait.bomb === 0) throwBomb(battle, fighter, tapped.bomb)
  // Comes after the attack, so a power picked up now helps from the next one on. Picking up the
  // same kind again sets its time back to 7 s and doesn't add to it.
  for (const powerUp of battle.powerUps) {
    if (powerUp.wait > 0 || distance(powerUp, fighter) > 0.6) continue
    powerUp.wait = POWER_UP.wait
    fighter.wait[powerUp.type] = POWER_UP.seconds
  }
}

/**
 * Moves a bullet and tells whether it flies on. It ends at its range, at a wall or at the first
 * rival it touches, and passes through team mates. The wall is checked before the rival, so nobody
 * is hit from inside one.
 */
function fly(battle: Battle, bullet: Bullet, seconds: number): boolean {
  const tiles = BULLET.speed * seconds
  bullet.trail = [...bullet.trail, { x: bullet.x, y: bullet.y }].slice(-5)
  bullet.x += bullet.way.x * tiles
  bullet.y += bullet.way.y * tiles
  bullet.tilesLeft -= tiles
  if (bullet.tilesLeft <= 0 || isSolid(bullet.x, bullet.y)) return false
  const target = battle.fighters.find(
    (one) =>
      one.alive && one.team !== bullet.by.team && distance(one, bullet) < BODY + BULLET.radius,
  )
  if (target) hurt(battle, target, bullet.by, strengthOf(bullet.by.character_id).damage)
  return !target
}

/**
 * Takes no account of teams: whoever is within 1.5 tiles is hurt, the thrower included.
 */
function land(battle: Battle, { targetX: x, targetY: y, by }: Battle['bombs'][number]): void {
  battle.shake = 8
  for (const target of battle.fighters) {
    if (target.alive && distance(target, { x, y }) < BOMB.radius) {
      hurt(battle, target, by, BOMB.damage)
    }
  }
}

/** Moves a match on by one step. Fighters without controls in `inputs` stand still. */
export function step(battle: Battle, inputs: ReadonlyMap<string, Hands>, ms = STEP_MS): void {
  const seconds = ms / 1000
  battle.time += seconds
  battle.shake = cool(battle.shake, 20 * seconds)
  battle.combo.left = cool(battle.combo.left, seconds)
  for (const powerUp of battle.powerUps) powerUp.wait = cool(powerUp.wait, seconds)

  // Of two fighters who attack in the same step only the first survives, so the order alternates.
  battle.steps += 1
  const { fighters } = battle
  for (const fighter of battle.steps % 2 ? fighters : fighters.toReversed()) {
    const { wait } = fighter
    for (const name of Object.keys(wait) as (keyof typeof wait)[]) {
      wait[name] = cool(wait[name], seconds)
    }
    fighter.hitFlash = cool(fighter.hitFlash, 4 * seconds)
    fighter.dashDuration = cool(fighter.dashDuration, seconds)
    if (fighter.attackAnim > 0) fighter.attackAnim += 5 * seconds
    if (fighter.attackAnim > 1) fighter.attackAnim = 0
    // Before the controls are applied, so a fighter who returns can act in the same step.
    if (!fighter.alive && wait.return === 0 && !fighter.hasLeft) comeBack(fighter, battle)
    const hands = inputs.get(fighter.id)
    if (fighter.alive && hands) act(battle, fighter, hands, seconds)
  }

  // The filter does more than select: `fly` moves each bullet and deals its damage. Shots fired in
  // this step are among them and start moving at once.
  battle.bullets = battle.bullets.filter((bullet) => fly(battle, bullet, seconds))
  for (const bomb of battle.bombs) {
    // Capped at exactly 1, so that the comparison below is met once, after about 36 steps, and the
    // bomb is then removed.
    bomb.progress = Math.min(1, bomb.progress + seconds / BOMB.seconds)
    bomb.x = bomb.from.x + (bomb.targetX - bomb.from.x) * bomb.progress
    bomb.y = bomb.from.y + (bomb.targetY - bomb.from.y) * bomb.progress
    if (bomb.progress === 1) land(battle, bomb)
  }
  battle.bombs = battle.bombs.filter(({ progress }) => progress < 1)
  for (const particle of battle.particles) {
    particle.x += particle.way.x * seconds
    particle.y += particle.way.y * seconds
    particle.life -= seconds
  }
  for (const text of battle.texts) {
    text.y -= seconds
    text.life -= seconds
  }
  battle.particles = battle.particles.filter(({ life }) => life > 0)
  battle.texts = battle.texts.filter(({ life }) => life > 0)
}

/**
 * The fighter stays in the list, so that kills and goals remain as they are. `hasLeft` keeps
 * `step` from bringing the fighter back. An unknown id changes nothing.
 */
export function withdraw({ fighters }: Battle, fighterId: string): void {
  const fighter = fighters.find(({ id }) => id === fighterId)
  if (fighter) Object.assign(fighter, { hasLeft: true, alive: false, hp: 0 })
}

/** The winning team, or 0 for a draw; undefined while the match goes on. */
export function winnerOf(battle: Battle): Team | 0 | undefined {
  const teams = [1, 2] as const
  const standing = teams.filter((team) =>
    battle.fighters.some((one) => one.team === team && !one.hasLeft),
  )
  // If one team has left entirely, the other wins whatever the score; if both have, it is a draw.
  if (standing.length < 2) return standing[0] ?? 0
  const [blue, red] = [killsOf(battle, 1), killsOf(battle, 2)]
  const isWon = teams.some((team) => killsOf(battle, team) >= goalOf(battle, team))
  // The match goes on until a team reaches its own goal or 180 s are over. Equal scores, such as
  // 0:0 at the end of the time, give a draw.
  if (!isWon && battle.time < MATCH_SECONDS) return undefined
  return blue === red ? 0 : blue > red ? 1 : 2
}

/** The result of a match. It names the best fighter of the winning team. */
export function resultOf({ fighters }: Battle, team: Team | 0): ArenaMatchResult {
  // After a draw, no fighter is in team 0, so the winner is null. Among equals the one listed
  // first is named, as sorting keeps their order.
  const [best] = fighters
    .filter((one) => one.team === team && !one.hasLeft)
    .toSorted((a, b) => b.kills - a.kills)
  return { winner: best?.id ?? null }
}
