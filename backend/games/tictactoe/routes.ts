/*
 * Turns HTTP requests into calls on duels and on the quick match. A handler that acts for a player
 * finds the caller from the request, looks the room up by its code and lets the duel's functions
 * check the rules and change the state. Creating, joining and asking for a rematch also pass
 * through one gate, which refuses a player who sits in another open room. That gate ends the
 * player's search for a rival once the step has succeeded.
 */
import type { Request, Router } from 'express'
import type {
  TicTacToeActiveRoom,
  TicTacToeCreateRequest,
  TicTacToeRematchResult,
  TicTacToeRoomSummary,
} from '@/games/tables/tictactoe/records'
import type { Backend } from '../../server/backend.ts'
import { isAdmin } from '../../server/people.ts'
import { refuse } from '../../server/refusal.ts'
import { isCoin, isWholeBetween } from '../checks.ts'
import { isOpen } from '../room.ts'
import type { Tables } from '../tables.ts'
import {
  askForRematch,
  type Duel,
  duelFor,
  type DuelRoom,
  join,
  look,
  makeMove,
  markReady,
  nameAt,
  recordOf,
  reportTimeout,
  start,
  statusOf,
  tell,
  walkOut,
} from './duel.ts'
import { QuickMatch } from './quickMatch.ts'

const summaryOf = (duel: Duel): TicTacToeRoomSummary => ({
  id: duel.room.id,
  code: duel.room.code,
  host_username: duel.nameOf(duel.room.host_id),
  status: statusOf(duel.room),
  mode: duel.room.mode,
  bet_amount: duel.room.tictactoe.bet,
  visibility: duel.room.is_public ? 'public' : 'private',
})

/**
 * Fires rooms stake 1 whatever bet_amount says, and a room against Bexo stakes 0. Only Coins rooms
 * between players read the amount: 1000 passes, 1001 is refused.
 */
function stakeOf({ mode, bet_amount, opponent_type }: TicTacToeCreateRequest): number {
  if (!isCoin(mode)) refuse(400, 'Elige Coins o Fires')
  if (opponent_type === 'jov_ai') return 0
  if (mode === 'fires') return 1
  const isFit = isWholeBetween(bet_amount, 1, 1000)
  return isFit ? bet_amount : refuse(400, 'La apuesta debe ser entre 1 y 1000 coins')
}

export function serveDuels(router: Router, backend: Backend, duels: Tables<DuelRoom>): void {
  const quickMatch = new QuickMatch(backend, duels)
  const callerOf = (req: Request) => backend.userOf(req).id
  /** Lets a player into a room only if they have no other, as they would lose in one of them. */
  const enter = <Answer>(userId: string, code: string | null, sitDown: () => Answer): Answer => {
    const own = quickMatch.roomOf(userId)?.room.code
    // Joining passes the code from the request, so a player can join again where they already sit;
    // creating passes null, so an open room of theirs blocks it.
    if (own && own !== code) refuse(409, `Ya tienes una sala activa: ${own}`)
    const answer = sitDown()
    // Comes after sitDown, so a refusal there leaves the search for a rival running.
    quickMatch.leave(userId)
    return answer
  }
  const inRoom = (step: string, act: (duel: Duel, userId: string, body: any) => unknown) =>
    router.post(`/tictactoe/room/:code/${step}`, (req, res) => {
      const userId = callerOf(req)
      // An act without a result answers with success; a result, such as that of makeMove, is sent
      // as it is.
      res.json(act(duels.get(req.params.code), userId, req.body ?? {}) ?? { success: true })
    })

  router.post('/tictactoe/create', (req, res) => {
    const host_id = callerOf(req)
    const request = (req.body ?? {}) as TicTacToeCreateRequest
    const bet = stakeOf(request)
    const bexo = request.opponent_type === 'jov_ai' ? request.ai_difficulty || 'easy' : undefined
    // A room against Bexo stays private even if the request asks for a public one, as it has no
    // seat to offer.
    const is_public = request.visibility === 'public' && !bexo
    const draft = { ...duelFor(bet, bexo), host_id, mode: request.mode, is_public }
    const duel = enter(host_id, null, () => duels.create(draft, bet))
    res.json({ room: recordOf(duel, host_id) })
  })
  router.post('/tictactoe/join/:code', (req, res) => {
    const userId = callerOf(req)
    enter(userId, req.params.code, () => join(duels.get(req.params.code), userId))
    res.json({ success: true })
  })
  router.get('/tictactoe/room/:code', (req, res) => {
    const userId = callerOf(req)
    const duel = duels.get(req.params.code)
    // Reading the room also counts as a look, which can call an awaited rival, so this GET changes
    // presence.
    look(duel, userId)
    res.json({ room: recordOf(duel, userId) })
  })
  inRoom('ready', markReady)
  inRoom('start', start)
  inRoom('move', makeMove)
  inRoom('timeout', reportTimeout)
  inRoom('rematch', (duel, userId): TicTacToeRematchResult => ({
    rematchAccepted: enter(userId, duel.room.code, () => askForRematch(duel, userId)),
    sameRoom: true,
  }))
  inRoom('leave', (duel, userId) => {
    walkOut(duel, userId)
    // Read after walkOut, which abandons an untouched game but finishes one that has had a move.
    return { cancelled: duel.room.status === 'cancelled' }
  })

  router.delete('/tictactoe/rooms/:code', (req, res) => {
    const user = backend.userOf(req)
    const duel = duels.get(req.params.code)
    if (!isOpen(duel.room)) refuse(409, 'Esta sala ya terminó')
    // A waiting room becomes 'ready' for statusOf as soon as a guest or Bexo holds O, so from then
    // on the host can't close it here.
    const isAlone = duel.room.host_id === user.id && statusOf(duel.room) === 'waiting'
    if (!isAlone && !isAdmin(user)) refuse(409, 'Solo el host cierra la sala, mientras espera solo')
    duel.closeAndTell(user.id, `${duel.room.code} de La Vieja`, 'tu apuesta')
    tell(duel, 'cancelled')
    res.json({ message: 'Sala cerrada y apuesta reembolsada' })
  })

  router.get('/tictactoe/rooms/public', (req, res) => {
    const { mode } = req.query
    const waiting = duels
      .open()
      .filter(({ room }) => room.is_public && statusOf(room) === 'waiting')
    res.json({ rooms: waiting.filter(({ room }) => !mode || room.mode === mode).map(summaryOf) })
  })
  router.get('/tictactoe/rooms/admin', (req, res) => {
    backend.adminOf(req)
    res.json({ rooms: duels.open().map(summaryOf) })
  })
  router.get('/tictactoe/my-active-room', (req, res) => {
    const userId = callerOf(req)
    const duel = quickMatch.roomOf(userId)
    if (!duel) return void res.json({ activeRoom: null })
    // The name is null while nobody holds O.
    const opponent = nameAt(duel, duel.room.host_id === userId ? 'O' : 'X')
    res.json({ activeRoom: { ...summaryOf(duel), opponent } satisfies TicTacToeActiveRoom })
  })

  router.post('/tictactoe/matchmaking/join', (req, res) => {
    res.json(quickMatch.join(backend.userOf(req)))
  })
  router.get('/tictactoe/matchmaking/status', (req, res) => {
    res.json(quickMatch.statusOf(callerOf(req)))
  })
  router.post('/tictactoe/matchmaking/leave', (req, res) => {
    // giveUp, unlike leave, also cancels a game that was paired just before and that the player
    // hasn't been in yet.
    quickMatch.giveUp(callerOf(req))
    res.json({ success: true })
  })
}
