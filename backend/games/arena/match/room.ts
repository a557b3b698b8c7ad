import { formatShortAmount } from '@/core/format'
import type {
  ArenaInput,
  ArenaMatchResult,
  ArenaSeat,
  ArenaSnapshot,
  Spot,
  Team,
} from '@/games/arena/matchRecords'
import { cents, type Coin } from '../../../server/money.ts'
import { refuse } from '../../../server/refusal.ts'
import type { StoredRoom } from '../../room.ts'
import type { Table } from '../../table.ts'
import {
  type Battle,
  type Entrant,
  type Hands,
  newBattle,
  resultOf,
  snapshotOf,
  step,
  STEP_MS,
  winnerOf,
  withdraw,
} from './battle.ts'
import { Bots } from './bots.ts'
import { CHARACTERS, FIRST_CHARACTER } from './characters.ts'
import { noteMatch, ratingOf } from './ratings.ts'

type Seat = Pick<ArenaSeat, 'team' | 'slot' | 'character_id' | 'is_ready'>

interface RunningMatch {
  battle: Battle
  /** None while pages still load. */
  startedAt?: number
  inputs: Map<string, Hands & { sent?: { by: string; at: number } }>
  bots: Bots
  /** Who lost their place by staying away. */
  absent_ids: string[]
  result?: ArenaMatchResult
}

export interface ArenaRoom extends StoredRoom {
  arena: {
    /** Then `mode` means nothing. */
    is_free: boolean
    bet_amount: number
    team_size: number
    fill_with_bots: boolean
    map_name: string
    /** By user. */
    seats: Record<string, Seat>
    /** The running match, or the one that has just ended. */
    match?: RunningMatch
  }
}

export type ArenaTable = Table<ArenaRoom>

/** A new room, but for its host: free, for five in a team and without bots, unless said otherwise. */
export const battleFor = (plan: Partial<ArenaRoom['arena']> = {}, mode: Coin = 'coins') => ({
  name: 'Dizurede Zezad',
  max_players: 2 * (plan.team_size ?? 5),
  mode,
  arena: {
    is_free: true,
    bet_amount: 0,
    team_size: 5,
    fill_with_bots: false,
    map_name: 'nebula_station',
    seats: {},
    ...plan,
  },
})

export const FIRST_SEAT: Seat = {
  team: 1,
  slot: 0,
  character_id: FIRST_CHARACTER,
  is_ready: false,
}

const TEAMS = [1, 2] as const
/** For pages to load, and for a phone to be turned. */
const GET_READY_MS = 4000
const STEPS_A_FRAME = 2
const LATE_MS = 30_000
const FRAME_MS = STEPS_A_FRAME * STEP_MS
const RIVAL_LEFT = 'Tu rival ya salió de la sala'

const seatsIn = ({ arena: { seats } }: ArenaRoom, team: Team) =>
  Object.values(seats).filter((seat) => seat.team === team)

const hasEnough = ({ arena }: ArenaRoom, people: number) => people >= (arena.fill_with_bots ? 1 : 2)

function freeSlot(room: ArenaRoom, team: Team): number {
  const taken = seatsIn(room, team).map(({ slot }) => slot)
  return Array.from({ length: room.arena.team_size }, (_, slot) => slot).find(
    (slot) => !taken.includes(slot),
  )!
}

/** Takes a place in the smaller team. Whoever has one keeps it. */
export function enter(table: ArenaTable, userId: string): void {
  const { room } = table
  if (table.isSeated(userId)) return
  if (room.status !== 'waiting') refuse(409, 'La partida ya empezó')
  table.seat(userId)
  const team = seatsIn(room, 1).length <= seatsIn(room, 2).length ? 1 : 2
  room.arena.seats[userId] = { ...FIRST_SEAT, team, slot: freeSlot(room, team) }
  table.emit('moba:player-joined')
  // Hosts send the code to friends meanwhile. In a room of the queue's all come at once.
  const isAwaited = room.is_public && userId !== room.host_id
  if (isAwaited) table.callAbsentHost(userId, (id) => table.presence.isReachable(id))
}

/** Nobody should stand alone against two because others have left. */
function balanceTeams(room: ArenaRoom): void {
  const [larger, smaller]: [Team, Team] =
    seatsIn(room, 1).length > seatsIn(room, 2).length ? [1, 2] : [2, 1]
  if (seatsIn(room, larger).length - seatsIn(room, smaller).length < 2) return
  const last = seatsIn(room, larger).at(-1)!
  Object.assign(last, { team: smaller, slot: freeSlot(room, smaller) })
}

/** Leads everybody back into the room, where nobody is ready yet. */
function reopen(table: ArenaTable): void {
  const { room } = table
  for (const seat of Object.values(room.arena.seats)) seat.is_ready = false
  room.arena.match = undefined
  table.setStatus('waiting')
  table.emit('moba:rematch-started')
}

/** Gives up the place; a running match goes on without them, and their stake stays in it. */
export function leave(table: ArenaTable, userId: string): void {
  const { room } = table
  if (!table.isSeated(userId)) return
  // Who pressed "Salir" just as the host started has not seen it, and would lose the stake.
  if (room.status === 'playing' && !room.arena.match!.startedAt) {
    table.cancel('frame')
    for (const id of Object.keys(room.stakes)) table.refund(id)
    reopen(table)
  }
  table.unseat(userId)
  delete room.arena.seats[userId]
  if (room.status === 'playing') {
    withdraw(room.arena.match!.battle, userId)
    if (winnerOf(room.arena.match!.battle) !== undefined) finish(table)
  } else balanceTeams(room)
  // Nobody else can find a room that the queue has opened.
  const isHopeless =
    !room.is_public && room.status === 'waiting' && !hasEnough(room, room.player_ids.length)
  if (room.player_ids.length === 0 || isHopeless) close(table, RIVAL_LEFT)
  else table.emit('moba:player-left')
}

/** Whoever stays away too long from a running match has lost it. */
export function giveUpOn(table: ArenaTable, userId: string): void {
  const { status, arena } = table.room
  if (status === 'playing') arena.match!.absent_ids.push(userId)
  leave(table, userId)
}

/** Gives all stakes back, forgets the room, and tells whoever still has a place in it. */
export function close(table: ArenaTable, reason?: string): void {
  table.close()
  for (const id of table.room.player_ids) table.emitTo(id, 'moba:room-closed', { reason })
  table.world.rooms = table.world.rooms.filter((room) => room !== table.room)
}

/** All places of a room: people, and the bots that fill what they leave empty. */
export function seatsOf({ room, world }: ArenaTable): ArenaSeat[] {
  const { seats, team_size, fill_with_bots } = room.arena
  const people = Object.entries(seats).map(([user_id, seat]): ArenaSeat => {
    const { username, display_name } = world.users.find(({ id }) => id === user_id)!
    return { user_id, ...seat, is_bot: false, username, display_name }
  })
  if (!fill_with_bots) return people
  const bots = TEAMS.flatMap((team) =>
    Array.from({ length: team_size }, (_, slot): ArenaSeat => ({
      user_id: `bot-${team}-${slot}`,
      team,
      slot,
      character_id: CHARACTERS[(team + slot) % 3]!.id,
      is_ready: true,
      is_bot: true,
      username: `Bot ${slot}`,
    })),
  )
  const isTaken = ({ team, slot }: ArenaSeat) =>
    people.some((one) => one.team === team && one.slot === slot)
  return [...people, ...bots.filter((bot) => !isTaken(bot))]
}

export function prepare(
  table: ArenaTable,
  userId: string,
  { character_id, is_ready }: { character_id?: unknown; is_ready?: unknown },
): void {
  const seat = table.room.arena.seats[userId] ?? refuse(403, 'No juegas en esta sala')
  if (character_id !== undefined) {
    const character = CHARACTERS.find(({ id }) => id === character_id)
    if (!character?.unlocked) return refuse(400, 'Este personaje está bloqueado')
    seat.character_id = character.id
  }
  if (typeof is_ready === 'boolean') seat.is_ready = is_ready
}

/** Takes the stakes and begins, or refuses with what is missing. */
export function start(table: ArenaTable, userId: string): void {
  const { room } = table
  const { bet_amount, is_free, seats } = room.arena
  if (room.host_id !== userId) refuse(403, 'Solo el host inicia la partida')
  if (room.status !== 'waiting') refuse(409, 'La partida ya empezó')
  const people = room.player_ids
  if (!hasEnough(room, people.length)) refuse(409, 'Faltan jugadores')
  const away = people.filter((id) => id !== userId && !table.presence.isReachable(id))
  for (const id of away) table.callPlayer(id)
  for (const id of people) {
    if (!seats[id]!.is_ready) refuse(409, `${table.nameOf(id)} no está listo`)
    if (!table.presence.isReachable(id)) refuse(409, `${table.nameOf(id)} no está en la sala`)
    if (!is_free && table.user(id)[`${room.mode}_balance`] < bet_amount) {
      const reason = 'No tienes saldo para la apuesta'
      if (id === userId) refuse(409, reason)
      table.emitTo(id, 'moba:start-failed', { reason })
      refuse(409, `${table.nameOf(id)} no tiene saldo para la apuesta`)
    }
  }
  if (!is_free) for (const id of people) table.stake(id, bet_amount)
  const entrants = seatsOf(table).map((seat): Entrant => ({
    id: seat.user_id,
    team: seat.team,
    slot: seat.slot,
    username: seat.username ?? '',
    character_id: seat.character_id,
    isBot: seat.is_bot,
  }))
  table.setStatus('playing')
  const match: RunningMatch = {
    battle: newBattle(entrants),
    inputs: new Map(),
    bots: new Bots(),
    absent_ids: [],
  }
  room.arena.match = match
  table.emit('moba:game-started')
  table.after('frame', GET_READY_MS, () => {
    match.startedAt = table.now()
    run(table)
  })
}

/** Also whoever has lost their place since: they may watch how it ends. */
export const hasFoughtIn = ({ room }: ArenaTable, userId: string): boolean =>
  room.arena.match?.battle.fighters.some(({ id }) => id === userId) ?? false

export const snapshotIn = ({ room }: ArenaTable): ArenaSnapshot | undefined =>
  room.arena.match && snapshotOf(room.arena.match.battle, room.arena.match.startedAt)

/** One frame after the other. What a sleeping machine missed isn't made up for. */
function run(table: ArenaTable, dueAt = table.now()): void {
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

/** The pot goes to the people of the winning team. A draw, or a win of bots alone, gives it back. */
function finish(table: ArenaTable): void {
  const { room, world, presence } = table
  const match = room.arena.match!
  const team = winnerOf(match.battle) ?? 0
  const winnerIds = room.player_ids.filter((id) => room.arena.seats[id]!.team === team)
  const awayIds = room.player_ids.filter((id) => !presence.isHere(id))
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
  // The stream may have left out the last blow, and the score is read from it.
  table.emit('moba:game-state', snapshotIn(table))
  table.emit('moba:match-end', match.result)
}

const formatStake = ({ mode }: ArenaRoom, stake: number) =>
  `${formatShortAmount(stake)} ${mode === 'fires' ? 'Fuegos' : 'Coins'}`

const write = (table: ArenaTable, userId: string, title: string, content: string) =>
  table.write(userId, `${title} en Dizurede Zezad`, content, 'arena')

/** What a match can change for somebody. A stake is theirs until it is settled. */
const holdingsOf = (table: ArenaTable, userId: string) => ({
  money: table.user(userId)[`${table.room.mode}_balance`] + (table.room.stakes[userId] ?? 0),
  points: ratingOf(table.world, userId).rating!,
})

type Holdings = ReturnType<typeof holdingsOf>

/** "Perdiste 5 Fuegos y 20 puntos de rating." */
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

/** How a match ended for somebody who wasn't there, and what it cost or brought. */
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

/** Ends a match to which nobody has come back. */
export function callOff(table: ArenaTable): void {
  const { room } = table
  const stakes = Object.entries(room.stakes).filter(([, stake]) => stake > 0)
  close(table)
  for (const [userId, stake] of stakes) {
    const content = `Nadie volvió a la partida de la sala ${room.code}. Recuperas tu apuesta de ${formatStake(room, stake)}.`
    table.writeRefund(userId, 'Partida anulada en Dizurede Zezad', content)
  }
}

/** Leads everybody who is still there back into the room; whoever has gone loses their place. */
export function startRematch(table: ArenaTable): void {
  const { room, presence } = table
  if (room.status !== 'finished') return
  const absent = room.player_ids.filter((id) => !presence.isHere(id))
  if (!hasEnough(room, room.player_ids.length - absent.length)) refuse(409, RIVAL_LEFT)
  for (const id of absent) leave(table, id)
  reopen(table)
}

/** How the room stands, for whoever joins: an event may have got lost with their connection. */
export function tellHowItStands(
  table: ArenaTable,
  tell: (event: string, payload?: unknown) => void,
) {
  const { status, arena } = table.room
  if (status === 'waiting') return tell('moba:rematch-started')
  tell('moba:game-started')
  tell('moba:game-state', snapshotIn(table))
  if (arena.match?.result) tell('moba:match-end', arena.match.result)
}

const numberIn = (value: unknown): number =>
  typeof value === 'number' && Number.isFinite(value) ? Math.min(100, Math.max(-100, value)) : 0
const spotIn = (value: Partial<Spot> | undefined): Spot => ({
  x: numberIn(value?.x),
  y: numberIn(value?.y),
})

/** A device sends in every frame: one that is silent for so long has lost its line, or lies in a pocket. */
const SILENT_MS = 1000

/**
 * What a device sends holds until it sends again; a tap between two steps still counts. Another device
 * of theirs that only has the match open, and sends as often, stops nobody.
 */
export function takeInput(
  table: ArenaTable,
  userId: string,
  input: Partial<ArenaInput>,
  connectionId: string,
): void {
  const inputs = table.room.arena.match?.inputs
  if (!inputs || !table.isSeated(userId)) return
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

/** Whose connection is lost stands still until it is back. */
export function noteAbsence(table: ArenaTable, userId: string): void {
  const { room } = table
  room.arena.match?.inputs.delete(userId)
  if (room.status === 'waiting') awaitBack(table, userId)
}

/**
 * Nobody waits long for somebody who is away, least of all for the host: the place goes, and with
 * it the right to start. Who is alone in a room of their own may be sending its code to friends.
 */
function awaitBack(table: ArenaTable, userId: string): void {
  const { room, presence } = table
  table.after(`late:${userId}`, LATE_MS, () => {
    if (room.status !== 'waiting' || presence.isHere(userId)) return
    const isAwaited = !room.is_public || room.player_ids.some((id) => presence.isHere(id))
    if (isAwaited) leave(table, userId)
  })
}

/** Whoever comes in may be the first one to wait for those who are away. */
export function awaitAbsent(table: ArenaTable): void {
  const { room, presence } = table
  if (room.status !== 'waiting') return
  for (const id of room.player_ids) {
    if (!presence.isHere(id) && table.timeLeft(`late:${id}`) === undefined) awaitBack(table, id)
  }
}
