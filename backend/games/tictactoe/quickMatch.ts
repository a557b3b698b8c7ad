import type {
  TicTacToeQueueJoinResult,
  TicTacToeQueueStatus,
} from '@/games/tables/tictactoe/records'
import type { Backend } from '../../server/backend.ts'
import { checkStoreLevel } from '../../server/storeLevel.ts'
import type { StoredUser } from '../../server/world.ts'
import { GAP_MS } from '../presence.ts'
import type { Tables } from '../tables.ts'
import { abandon, begin, type Duel, duelFor, type DuelRoom } from './duel.ts'

const BEXO_AFTER_MS = 10_000
const timerOf = (userId: string) => `quick-match:${userId}`

/** The search for a rival. A player is searching as long as the timer runs that will call Bexo. */
export class QuickMatch {
  constructor(
    private readonly backend: Backend,
    private readonly duels: Tables<DuelRoom>,
  ) {}

  roomOf(userId: string): Duel | undefined {
    return this.duels.open().find((duel) => duel.isSeated(userId))
  }

  join(user: StoredUser): TicTacToeQueueJoinResult {
    const { users, clock } = this.backend.world
    const roomCode = this.roomOf(user.id)?.room.code
    if (roomCode) return { success: false, message: 'Ya tienes una sala activa', roomCode }
    if (user.fires_balance < 1 && user.coins_balance < 1) {
      return { success: false, message: 'Necesitas al menos 1 Fire o 1 Coin para jugar' }
    }
    // Checked here: a refusal at the start of the game would end the rival's search, too.
    checkStoreLevel(this.backend.world, user, 'games')
    if (this.isWaiting(user.id)) return { success: true }
    const rival = users.find(({ id, fires_balance }) => fires_balance >= 1 && this.isWaiting(id))
    if (rival && user.fires_balance >= 1) this.pair(rival, user)
    else clock.after(timerOf(user.id), BEXO_AFTER_MS, () => this.callBexo(user))
    return { success: true }
  }

  leave(userId: string): void {
    this.backend.world.clock.cancel(timerOf(userId))
  }

  /**
   * Ends the search. If a rival was found at the same moment, that game is cancelled, as the player
   * hasn't seen it.
   */
  giveUp(userId: string): void {
    this.leave(userId)
    const duel = this.roomOf(userId)
    if (duel?.room.summoned_ids?.includes(userId)) abandon(duel, 'tu rival dejó de buscar', true)
  }

  statusOf(userId: string): TicTacToeQueueStatus {
    const left = this.backend.world.clock.timeLeft(timerOf(userId))
    if (left !== undefined) {
      return { inQueue: true, elapsedSeconds: Math.floor((BEXO_AFTER_MS - left) / 1000) }
    }
    // Only until the player has been in the room, so that the lobby doesn't lead them back each time.
    const room = this.roomOf(userId)?.room
    return {
      inQueue: false,
      roomCode: room?.summoned_ids?.includes(userId) ? room.code : undefined,
    }
  }

  private isWaiting(userId: string): boolean {
    return this.backend.world.clock.timeLeft(timerOf(userId)) !== undefined
  }

  private pair(first: StoredUser, second: StoredUser): void {
    this.leave(first.id)
    const duel = this.duels.create({ ...duelFor(1), host_id: first.id, mode: 'fires' }, 1)
    duel.seat(second.id, 1)
    this.summon(duel, 'matched')
  }

  /** A player without Coins plays against Bexo for nothing. */
  private callBexo(user: StoredUser): void {
    const bet = user.coins_balance >= 1 ? 1 : 0
    const draft = { ...duelFor(bet, 'hard'), host_id: user.id, mode: 'coins' } as const
    this.summon(this.duels.create(draft, bet), 'fallback-ai')
  }

  private summon(duel: Duel, event: string): void {
    const { room } = duel
    Object.assign(room, { is_public: false, summoned_ids: [...room.player_ids] })
    begin(duel)
    const players = room.player_ids.map((id) => `user:${id}`)
    this.backend.emit(players, `tictactoe:mm:${event}`, { roomCode: room.code })
    // The lobby takes a while to open the room, and the player may have gone to another page meanwhile.
    duel.after('summoned', GAP_MS, () => {
      if (room.status === 'playing') room.summoned_ids?.forEach((id) => duel.callPlayer(id))
    })
  }
}
