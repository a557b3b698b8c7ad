import type { ArenaSeat, Team } from '@/games/arena/matchRecords'
import type { Coin } from '../../../server/money.ts'
import { refuse } from '../../../server/refusal.ts'
import { userIn } from '../../../server/users.ts'
import type { StoredRoom } from '../../room.ts'
import type { Table } from '../../table.ts'
import { type Entrant, newBattle, winnerOf, withdraw } from './battle.ts'
import { Bots } from './bots.ts'
import { CHARACTERS, FIRST_CHARACTER } from './characters.ts'
import { finish, run, type RunningMatch, snapshotIn } from './runMatch.ts'

type Seat = Pick<ArenaSeat, 'team' | 'slot' | 'character_id' | 'is_ready'>

export interface ArenaRoom extends StoredRoom {
  arena: {
    /** Whether the match has no stake. `mode` then means nothing. */
    is_free: boolean
    bet_amount: number
    team_size: number
    fill_with_bots: boolean
    map_name: string
    /** By user. */
    seats: Record<string, Seat>
    /** The present match, or the last one. */
    match?: RunningMatch
  }
}

export type ArenaTable = Table<ArenaRoom>

/** A new room, except its host. By default it is free, for teams of five, and without bots. */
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
/** Time for pages to load, and for players to turn their phones. */
const GET_READY_MS = 4000
const LATE_MS = 30_000
const RIVAL_LEFT = 'Tu rival ya salió de la sala'

const seatsIn = ({ arena: { seats } }: ArenaRoom, team: Team) =>
  Object.values(seats).filter((seat) => seat.team === team)

const hasEnough = ({ arena }: ArenaRoom, people: number) => people >= (arena.fill_with_bots ? 1 : 2)

const NO_STAKE = 'No tienes saldo para la apuesta'
const canStake = (table: ArenaTable, userId: string): boolean => {
  const { mode, arena } = table.room
  return arena.is_free || table.user(userId)[`${mode}_balance`] >= arena.bet_amount
}

function freeSlot(room: ArenaRoom, team: Team): number {
  const taken = seatsIn(room, team).map(({ slot }) => slot)
  return Array.from({ length: room.arena.team_size }, (_, slot) => slot).find(
    (slot) => !taken.includes(slot),
  )!
}

/** Gives a player a place in the smaller team, unless they have one. */
export function enter(table: ArenaTable, userId: string): void {
  const { room } = table
  if (table.isSeated(userId)) return
  if (room.status !== 'waiting') refuse(409, 'La partida ya empezó')
  // A player who can't pay would keep the others from starting, and can't be removed.
  if (userId !== room.host_id && !canStake(table, userId)) refuse(409, NO_STAKE)
  table.seat(userId)
  const team = seatsIn(room, 1).length <= seatsIn(room, 2).length ? 1 : 2
  room.arena.seats[userId] = { ...FIRST_SEAT, team, slot: freeSlot(room, team) }
  table.emit('moba:player-joined')
  // The host may be sending the code to friends. In a room from the queue, all players come at once.
  const isAwaited = room.is_public && userId !== room.host_id
  if (isAwaited) table.callAbsentHost(userId, (id) => table.presence.isReachable(id))
}

/** Moves a player to the other team if it has two fewer. */
function balanceTeams(room: ArenaRoom): void {
  const [larger, smaller]: [Team, Team] =
    seatsIn(room, 1).length > seatsIn(room, 2).length ? [1, 2] : [2, 1]
  if (seatsIn(room, larger).length - seatsIn(room, smaller).length < 2) return
  const last = seatsIn(room, larger).at(-1)!
  Object.assign(last, { team: smaller, slot: freeSlot(room, smaller) })
}

/** Leads all players back into the room, where they have to press "ready" again. */
function reopen(table: ArenaTable): void {
  const { room } = table
  for (const seat of Object.values(room.arena.seats)) seat.is_ready = false
  room.arena.match = undefined
  table.setStatus('waiting')
  table.emit('moba:rematch-started')
}

/** Gives up a place. A running match goes on without the player, who loses the stake. */
export function leave(table: ArenaTable, userId: string): void {
  const { room } = table
  if (!table.isSeated(userId)) return
  // A player who leaves just as the host starts hasn't seen that, so all stakes are refunded.
  if (room.status === 'playing' && !room.arena.match!.startedAt) {
    table.cancel('frame')
    for (const id of Object.keys(room.stakes)) table.refund(id)
    reopen(table)
  }
  const wasHost = room.host_id === userId
  table.unseat(userId)
  delete room.arena.seats[userId]
  if (room.status === 'playing') {
    withdraw(room.arena.match!.battle, userId)
    if (winnerOf(room.arena.match!.battle) !== undefined) finish(table)
  } else balanceTeams(room)
  // A room that the queue has opened is private, so no new rival can come.
  const isHopeless =
    !room.is_public && room.status === 'waiting' && !hasEnough(room, room.player_ids.length)
  if (room.player_ids.length === 0 || isHopeless) return close(table, RIVAL_LEFT)
  table.emit('moba:player-left')
  if (wasHost) table.callAwaitedHost((id) => table.presence.isReachable(id))
}

/** Takes the place of a player who was away too long. A running match is lost. */
export function giveUpOn(table: ArenaTable, userId: string): void {
  const { status, arena } = table.room
  if (status === 'playing') arena.match!.absent_ids.push(userId)
  leave(table, userId)
}

/** Closes a room: refunds all stakes, and tells all players in it. */
export function close(table: ArenaTable, reason?: string): void {
  table.close()
  for (const id of table.room.player_ids) table.emitTo(id, 'moba:room-closed', { reason })
  table.world.rooms = table.world.rooms.filter((room) => room !== table.room)
}

/** All places of a room: players, and bots in the empty ones. */
export function seatsOf({ room, world }: ArenaTable): ArenaSeat[] {
  const { seats, team_size, fill_with_bots } = room.arena
  const people = Object.entries(seats).map(([user_id, seat]): ArenaSeat => {
    const { username, display_name } = userIn(world, user_id)!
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

/** Calls an absent host when a player comes back and all are ready: only the host can start. */
export function callHostFor(table: ArenaTable, userId: string): void {
  const { host_id, arena } = table.room
  const areReady = Object.values(arena.seats).every(({ is_ready }) => is_ready)
  if (!areReady || !table.isSeated(userId) || userId === host_id) return
  table.callAwaitedHost((id) => table.presence.isReachable(id))
}

export function look(table: ArenaTable, userId: string): void {
  const isBack = !table.presence.isLooking(userId)
  table.presence.noteLook(userId)
  if (isBack) callHostFor(table, userId)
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

/** Takes the stakes and starts the match, or refuses and says why. */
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
    if (!canStake(table, id)) {
      if (id === userId) refuse(409, NO_STAKE)
      table.emitTo(id, 'moba:start-failed', { reason: NO_STAKE })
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

/** Ends a match to which no player has returned. */
export function callOff(table: ArenaTable): void {
  const { room } = table
  const stakes = Object.entries(room.stakes).filter(([, stake]) => stake > 0)
  close(table)
  for (const [userId, stake] of stakes) {
    const content = `Nadie volvió a la partida de la sala ${room.code}.`
    table.writeRefund(userId, stake, 'Se anuló tu partida de Dizurede Zezad', content)
  }
}

/** Leads the players who are still there back into the room. The others lose their places. */
export function startRematch(table: ArenaTable): void {
  const { room, presence } = table
  if (room.status !== 'finished') return
  const absent = room.player_ids.filter((id) => !presence.isHere(id))
  if (!hasEnough(room, room.player_ids.length - absent.length)) refuse(409, RIVAL_LEFT)
  for (const id of absent) leave(table, id)
  reopen(table)
}

/** Tells somebody who joins the room's state, as earlier events may have been lost. */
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

/** A fighter without a connection stands still. */
export function noteAbsence(table: ArenaTable, userId: string): void {
  const { room } = table
  room.arena.match?.inputs.delete(userId)
  if (room.status === 'waiting') awaitBack(table, userId)
}

/**
 * Takes the place of an absent player after a while, and the host's right to start with it. A
 * player who is alone in their own room keeps it, as they may be sending friends the code.
 */
function awaitBack(table: ArenaTable, userId: string): void {
  const { room, presence } = table
  table.after(`late:${userId}`, LATE_MS, () => {
    if (room.status !== 'waiting' || presence.isHere(userId)) return
    const isAwaited = !room.is_public || room.player_ids.some((id) => presence.isHere(id))
    if (isAwaited) leave(table, userId)
  })
}

/** Starts that time for all absent players when somebody comes in and has to wait for them. */
export function awaitAbsent(table: ArenaTable): void {
  const { room, presence } = table
  if (room.status !== 'waiting') return
  for (const id of room.player_ids) {
    if (!presence.isHere(id) && table.timeLeft(`late:${id}`) === undefined) awaitBack(table, id)
  }
}
