import { formatShortAmount } from '@/core/format'
import type { ArenaInput, ArenaMatchResult, ArenaSnapshot, Spot } from '@/games/arena/matchRecords'
import { cents } from '../../../server/money.ts'
import { type Battle, type Hands, resultOf, step, STEP_MS, winnerOf } from './battle.ts'
import type { Bots } from './bots.ts'
import { noteMatch, ratingOf } from './ratings.ts'
import type { ArenaRoom, ArenaTable } from './room.ts'
import { snapshotOf } from './snapshot.ts'

export interface RunningMatch {
  battle: Battle
  /** Undefined while pages are loading. */
  startedAt?: number
  inputs: Map<string, Hands & { sent?: { by: string; at: number } }>
  bots: Bots
  /** Players who lost their place by being away. */
  absent_ids: string[]
  result?: ArenaMatchResult
}

const STEPS_A_FRAME = 2
const FRAME_MS = STEPS_A_FRAME * STEP_MS

/**
 * Whether a user has taken part in the match. Also true for those who have lost their place: they
 * may watch the end.
 */
export const hasFoughtIn = ({ room }: ArenaTable, userId: string): boolean =>
  room.arena.match?.battle.fighters.some(({ id }) => id === userId) ?? false

export const snapshotIn = ({ room }: ArenaTable): ArenaSnapshot | undefined =>
  room.arena.match && snapshotOf(room.arena.match.battle, room.arena.match.startedAt)

/** Runs the match one frame after the other. Time that a sleeping machine has missed isn't made up for. */
export function run(table: ArenaTable, dueAt = table.now()): void {
  const { battle, inputs, bots } = table.room.arena.match!
  for (let count = 0; count < STEPS_A_FRAME; count++) {
    bots.decide(battle, inputs)
    step(battle, inputs)
    for (const hands of inputs.values()) hands.tapped = {}
  }
  table.backend.stream(table.channel, 'moba:game-state', snapshotIn(table))
  if (winnerOf(battle) !== undefined) return finish(table)
  const next = Math.max(dueAt + FRAME_MS, table.now() + FRAME_MS / 2)
  table.after('frame', next - table.now(), () => run(table, next))
}

/**
 * Ends the match. The players of the winning team share the pot. After a draw, or if only bots have
 * won, all stakes are refunded.
 */
export function finish(table: ArenaTable): void {
  const { room, world, presence } = table
  const match = room.arena.match!
  const team = winnerOf(match.battle) ?? 0
  const winnerIds = room.player_ids.filter((id) => room.arena.seats[id]!.team === team)
  const awayIds = room.player_ids.filter((id) => !presence.isReachable(id))
  const unaware = [...awayIds, ...match.absent_ids].map((id) => ({
    id,
    held: holdingsOf(table, id),
  }))
  table.cancel('frame')
  noteMatch(world, match.battle, team)
  if (winnerIds.length === 0) for (const id of Object.keys(room.stakes)) table.refund(id)
  for (const [place, id] of winnerIds.entries()) {
    const centsLeft = Math.round(room.pot * 100)
    table.pay(id, Math.floor(centsLeft / (winnerIds.length - place)) / 100)
  }
  table.recordResult(
    winnerIds,
    match.battle.fighters.map(({ id }) => id),
  )
  match.result = resultOf(match.battle, team)
  table.setStatus('finished')
  for (const { id, held } of unaware) tellAway(table, id, team, held)
  // The stream may have left out the last hit, which the page needs for the score.
  table.emit('moba:game-state', snapshotIn(table))
  table.emit('moba:match-end', match.result)
}

export const formatStake = ({ mode }: ArenaRoom, stake: number) =>
  `${formatShortAmount(stake)} ${mode === 'fires' ? 'Fuegos' : 'Coins'}`

const write = (table: ArenaTable, userId: string, title: string, content: string) =>
  table.write(userId, `${title} en Dizurede Zezad`, content, 'arena')

/** A player's money and points. A stake still counts as theirs until the end of the match. */
const holdingsOf = (table: ArenaTable, userId: string) => ({
  money: table.user(userId)[`${table.room.mode}_balance`] + (table.room.stakes[userId] ?? 0),
  points: ratingOf(table.world, userId).rating!,
})

type Holdings = ReturnType<typeof holdingsOf>

/** The changes in words: "Perdiste 5 Fuegos y 20 puntos de rating." */
function changesSince(before: Holdings, table: ArenaTable, userId: string): string {
  const { is_free, bet_amount } = table.room.arena
  const now = holdingsOf(table, userId)
  const [gain, rise] = [cents(now.money - before.money), now.points - before.points]
  const changes = [
    gain !== 0 && formatStake(table.room, Math.abs(gain)),
    rise !== 0 && `${Math.abs(rise)} puntos de rating`,
  ].filter(Boolean)
  const sentences = [
    !is_free && gain === 0 && `Recuperas tu apuesta de ${formatStake(table.room, bet_amount)}.`,
    changes.length > 0 &&
      `${gain > 0 || rise > 0 ? 'Ganaste' : 'Perdiste'} ${changes.join(' y ')}.`,
  ]
  return sentences.filter(Boolean).join(' ')
}

/** Tells an absent player how the match ended, and what it cost or brought. */
function tellAway(table: ArenaTable, userId: string, winningTeam: number, before: Holdings): void {
  const { code, arena } = table.room
  const seat = arena.seats[userId]
  const changes = changesSince(before, table, userId)
  if (!seat) {
    const absence = `Estuviste más de un minuto fuera de la partida de la sala ${code}.`
    return write(table, userId, 'Perdiste por ausencia', `${absence} ${changes}`.trim())
  }
  const outcome = winningTeam === 0 ? 'Empate' : seat.team === winningTeam ? 'Victoria' : 'Derrota'
  const end = `La partida de la sala ${code} terminó sin ti.`
  write(table, userId, outcome, `${end} ${changes}`.trim())
}

const numberIn = (value: unknown): number =>
  typeof value === 'number' && Number.isFinite(value) ? Math.min(100, Math.max(-100, value)) : 0
const spotIn = (value: Partial<Spot> | undefined): Spot => ({
  x: numberIn(value?.x),
  y: numberIn(value?.y),
})

/** Devices send in every frame. One that is silent for this long has lost its connection or is in a pocket. */
const SILENT_MS = 1000

/**
 * Takes a player's controls. They hold until the device sends again, and short taps count too. A
 * second device that only shows the match sends as well, but doesn't disturb the first.
 */
export function takeInput(
  table: ArenaTable,
  userId: string,
  input: Partial<ArenaInput>,
  connectionId: string,
): void {
  const inputs = table.room.arena.match?.inputs
  if (!inputs || !table.isSeated(userId)) return
  table.presence.noteLook(userId)
  const held = inputs.get(userId)
  const tapped = { ...held?.tapped }
  if ('bomb' in input) {
    if (held) held.tapped = { ...tapped, bomb: spotIn(input.bomb) }
    return
  }
  const { dx, dy, aiming, shooting, dash } = input as Partial<Exclude<ArenaInput, { bomb: Spot }>>
  const isAtRest = !dx && !dy && !shooting && !dash
  const [sent, now] = [held?.sent, table.now()]
  if (isAtRest && sent && sent.by !== connectionId && now - sent.at < SILENT_MS) return
  inputs.set(userId, {
    sent: { by: connectionId, at: now },
    dx: numberIn(dx),
    dy: numberIn(dy),
    aiming: spotIn(aiming),
    shooting: shooting === true,
    dash: dash === true,
    tapped: { ...tapped, ...(shooting === true && { shooting }), ...(dash === true && { dash }) },
  })
}
