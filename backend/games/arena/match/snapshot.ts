/*
 * Turns a battle into plain data that can be sent to the players' pages. snapshotOf copies the
 * fields that the page draws and rounds most moving values, and signsOf adds the texts above
 * fighters behind the battle's own floating texts. Nothing here writes to the battle's fields.
 */
import type { ArenaSnapshot, Spot } from '@/games/arena/matchRecords'
import { type Battle, COLOURS, type Fighter, goalOf } from './battle.ts'
import { distance, GRID, HEIGHT, WIDTH } from './field.ts'

/**
 * Two decimals are kept, so 3.14159 is sent as 3.14.
 */
const round = (value: number) => Math.round(value * 100) / 100
const at = ({ x, y }: Spot): Spot => ({ x: round(x), y: round(y) })

const HINT_SECONDS = 5
/** Hints closer than this, in tiles, would overlap. */
const HINT_WIDTH = 7

/** The texts above fighters: at first how to win, later how long a fallen fighter has to wait. */
function signsOf(battle: Battle): ArenaSnapshot['floatingTexts'] {
  // The order matters: a fighter who has left gets that text even while fallen. Rounding up shows
  // a wait of 2.1 as 3, and 0 can't appear while time is left. An empty text means no sign, and
  // the filter below drops it.
  const textOf = (fighter: Fighter) => {
    const { alive, hasLeft, isBot, team, wait } = fighter
    if (hasLeft) return 'Fuera de la partida'
    if (!alive) return String(Math.ceil(wait.return))
    const isNew = battle.time < HINT_SECONDS && !isBot
    // Only opponents can suppress the hint, as the fighter and its team pass at once. An opponent
    // exactly 7 tiles away still does.
    const isFree = battle.fighters.every(
      (one) => one.team === team || distance(one, fighter) > HINT_WIDTH,
    )
    return isNew && isFree ? `Tu equipo gana con ${goalOf(battle, team)} bajas` : ''
  }
  return battle.fighters
    .map((fighter) => ({
      ...at({ x: fighter.x, y: fighter.y - 0.9 }),
      text: textOf(fighter),
      color: '#ffffff',
    }))
    .filter(({ text }) => text)
}

/** The match as its players see it. */
export function snapshotOf(battle: Battle, startedAt: number | undefined): ArenaSnapshot {
  // Power-ups that still have to wait are left out, and the combo is sent as 0 once its time is
  // up, even if the battle still holds a count.
  const { fighters, bullets, bombs, powerUps, particles, texts, shake, combo } = battle
  return {
    grid: GRID,
    gridW: WIDTH,
    gridH: HEIGHT,
    startedAt,
    players: fighters.map((fighter) => ({
      ...at(fighter),
      id: fighter.id,
      team: fighter.team,
      slot: fighter.slot,
      username: fighter.username,
      facing: at(fighter.facing),
      hp: fighter.hp,
      maxHp: fighter.maxHp,
      alive: fighter.alive,
      kills: fighter.kills,
      hitFlash: round(fighter.hitFlash),
      dashDuration: round(fighter.dashDuration),
      attackAnim: round(fighter.attackAnim),
    })),
    bullets: bullets.map((bullet) => ({
      ...at(bullet),
      color: COLOURS[bullet.by.team],
      trail: bullet.trail.map(at),
    })),
    bombs: bombs.map(({ x, y, targetX, targetY, progress }) => ({
      ...at({ x, y }),
      targetX,
      targetY,
      progress: round(progress),
    })),
    powerups: powerUps
      .filter(({ wait }) => wait === 0)
      .map(({ type, ...spot }) => ({ ...at(spot), type })),
    particles: particles.map(({ life, color, ...spot }) => ({
      ...at(spot),
      life: round(life),
      color,
    })),
    floatingTexts: [
      ...texts.map(({ text, color, ...spot }) => ({ ...at(spot), text, color })),
      ...signsOf(battle),
    ],
    shakeIntensity: round(shake),
    comboCount: combo.left > 0 ? combo.count : 0,
  }
}
