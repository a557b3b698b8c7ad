import { formatShortAmount } from '@/core/format'
import { paths } from '@/core/links/paths'
import type { Backend } from '../server/backend.ts'
import { cents, move } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { checkStoreLevel } from '../server/storeLevel.ts'
import { userIn } from '../server/users.ts'
import type { StoredUser, World } from '../server/world.ts'
import { AN_HOUR, AWAITED, callsTo, deliver, noteSettled } from '../shell/inbox.ts'
import type { Game } from './game.ts'
import { GAP_MS, LOOK_MS, Presence } from './presence.ts'
import type { StoredRoom } from './room.ts'

/**
 * A room with the actions that all games share: seats, money, events and timers. All data is in the
 * room itself.
 */
export class Table<Room extends StoredRoom = StoredRoom> {
  readonly world: World
  readonly presence: Presence<Room>
  /** The socket room of everybody who has the room's screen open. */
  readonly channel: string

  constructor(
    readonly backend: Backend,
    private readonly game: Game<Room>,
    readonly room: Room,
  ) {
    this.world = backend.world
    this.channel = `game:${room.code}`
    this.presence = new Presence(this, game)
  }

  /**
   * The name of the messages that a stake was refunded. They end when the player pays again, not
   * when they only take a seat: a page that reconnects does that automatically.
   */
  private get lostSeat(): string {
    return `lost-seat:${this.room.id}`
  }

  user(userId: string): StoredUser {
    return userIn(this.world, userId) ?? refuse(404, 'Jugador no encontrado')
  }

  nameOf(userId: string | null | undefined): string {
    return userIn(this.world, userId)?.username ?? ''
  }

  isSeated(userId: string): boolean {
    return this.room.player_ids.includes(userId)
  }

  /** Gives a player a seat for a stake. False if they have one already, and pay nothing. */
  seat(userId: string, stake = 0): boolean {
    const { room } = this
    if (this.isSeated(userId)) return false
    if (room.status === 'cancelled') return refuse(410, 'Esta sala ya se cerró')
    if (room.player_ids.length >= room.max_players) return refuse(409, 'La sala está llena')
    checkStoreLevel(this.world, userIn(this.world, userId), 'games')
    this.stake(userId, stake)
    room.player_ids = [...room.player_ids, userId]
    this.presence.noticeAbsences()
    return true
  }

  /** Frees a seat without moving money. If it was the host's, the next player becomes host. */
  unseat(userId: string): void {
    const { room } = this
    room.player_ids = room.player_ids.filter((id) => id !== userId)
    if (room.host_id === userId) room.host_id = room.player_ids[0] ?? userId
    this.presence.forget(userId)
    this.endCalls(userId)
    // Somebody may still wait for the host of a poker table, who needs no seat.
    if (room.player_ids.length < 2) this.endCalls(room.player_ids[0])
  }

  /** Moves money from a wallet into the pot, or refuses if there is too little. */
  stake(userId: string, amount: number): void {
    this.handOver(userId, -checked(amount), this.game.movements.stake)
    if (amount > 0) noteSettled(this.backend, this.lostSeat, userId)
    this.room.stakes[userId] = cents((this.room.stakes[userId] ?? 0) + amount)
  }

  /** Refunds a stake, or a part of it. */
  refund(userId: string, amount = this.room.stakes[userId] ?? 0, type?: string): void {
    this.handOver(userId, checked(amount), type ?? this.game.movements.refund)
    this.room.stakes[userId] = Math.max(0, cents((this.room.stakes[userId] ?? 0) - amount))
  }

  /** Pays a prize from the pot into a wallet. */
  pay(userId: string, amount: number, type = this.game.movements.prize): void {
    this.handOver(userId, checked(amount), type)
    this.room.paid_out = cents(this.room.paid_out + amount)
  }

  /**
   * Moves money from the pot to the platform (below 0: the other way). `payers` contains each payer
   * once for every payment.
   */
  toHouse(amount: number, payers = this.room.player_ids): void {
    const { room, world } = this
    room.pot = cents(room.pot - amount)
    if (room.mode === 'fires') {
      world.treasury.collect('bingo_room', `${room.game_type}_room`, amount, payers)
    } else world.house.coins = cents(world.house.coins + amount)
  }

  /** Counts a game in its players' profiles. */
  recordResult(winnerIds: string[], playerIds = this.room.player_ids): void {
    for (const player of this.world.users.filter(({ id }) => playerIds.includes(id))) {
      player.total_games_played = (player.total_games_played ?? 0) + 1
      player.total_games_won = (player.total_games_won ?? 0) + Number(winnerIds.includes(player.id))
      player.experience = (player.experience ?? 0) + 1
      if (this.room.game_type !== 'bingo') continue
      const bingos = (this.world.bingoStats[player.id] ??= { played: 0, won: 0 })
      bingos.played += 1
      bingos.won += Number(winnerIds.includes(player.id))
    }
  }

  /**
   * Sets the room's state. That ends the turn, and gives all players their whole time to come back.
   * After a finished game, no stakes are refunded.
   */
  setStatus(status: 'waiting' | 'playing' | 'finished'): void {
    this.room.status = status
    this.endCalls()
    if (status === 'finished') this.room.stakes = {}
    this.presence.endTurn()
    this.presence.restart()
  }

  /** Closes the room for good: refunds all stakes, and gives the rest to the platform. */
  close(): void {
    for (const userId of Object.keys(this.room.stakes)) this.refund(userId)
    this.toHouse(this.room.pot)
    this.room.status = 'cancelled'
    this.endCalls()
    this.presence.endTurn()
    this.world.clock.cancelAll(`${this.room.id}:`)
  }

  /**
   * Closes the room and tells players on other pages. `closerId` is the user who closed it, if
   * somebody did.
   */
  closeAndTell(closerId: string | undefined, where: string, paid: string): void {
    const stakesBefore = Object.entries(this.room.stakes)
    this.close()
    for (const [userId, stake] of stakesBefore) {
      if (stake === 0 || userId === closerId) continue
      const [news, content] = [`Se cerró la sala ${where}`, `Te devolvimos ${paid}.`]
      this.tellUnlessHeard(userId, () => this.writeRefund(userId, stake, news, content))
    }
  }

  /**
   * Sends news only to a player who isn't looking. One who seems present may have just left, so the
   * page gets a moment to answer.
   */
  tellUnlessHeard(userId: string, tell: () => void): void {
    const { presence, room, world } = this
    if (!presence.isHere(userId)) return tell()
    delete room.looked_at[userId]
    // Not one of the room's timers, as the room may close in the meantime.
    world.clock.after(`unheard:${room.id}:${userId}`, GAP_MS, () => {
      if (!(userId in room.looked_at)) tell()
    })
  }

  /**
   * Sends an event to everybody in the room, including spectators: it must not contain one player's
   * secrets.
   */
  emit(event: string, payload?: unknown): void {
    this.backend.emit(this.channel, event, payload)
  }

  /** Sends an event to one user's connections in this room. */
  emitTo(userId: string, event: string, payload?: unknown): void {
    for (const [connectionId, ownerId] of Object.entries(this.room.connections)) {
      if (ownerId === userId) this.backend.emit(connectionId, event, payload)
    }
  }

  /** Sends everybody in the room an event with their own view. */
  emitEach(event: string, payloadFor: (userId: string) => unknown): void {
    for (const userId of new Set(Object.values(this.room.connections))) {
      this.emitTo(userId, event, payloadFor(userId))
    }
  }

  /** Sends a message to a player's inbox. It links to the room. */
  write(userId: string, title: string, content: string, message_type = 'sala_de_juego'): void {
    // Without a link if the player has lost their seat, or if the room is closed.
    const isOpen = this.isSeated(userId) && this.room.status !== 'cancelled'
    const metadata = isOpen ? { url: this.game.path(this.room) } : null
    deliver(this.backend, userId, { category: 'games', message_type, title, content, metadata })
  }

  /** The same, also above every page, when somebody waits for the player or their game begins. */
  call(userId: string, title: string, content: string): void {
    deliver(this.backend, userId, {
      category: 'games',
      message_type: AWAITED,
      title,
      content,
      metadata: { url: this.game.path(this.room) },
      waiting: this.room.id,
      sayFor: AN_HOUR,
    })
  }

  /** Tells a player who has lost their seat that their stake is refunded, with a link to the wallet. */
  writeRefund(userId: string, refund: number, news: string, content: string): void {
    deliver(this.backend, userId, {
      category: 'games',
      message_type: 'apuesta_devuelta',
      replaces: this.lostSeat,
      // The title names the amount, as other pages show nothing more.
      title: `${news} y recuperaste ${this.money(refund)}`,
      content,
      metadata: { url: paths.wallet({ tab: this.room.mode }) },
    })
  }

  /** Sends the result to a player who was away at the end, unless they come back and see it. */
  writeResult(
    userId: string,
    title: string,
    news: string,
    hasSeen = () => this.presence.isHere(userId),
  ): void {
    // Not one of the room's timers, as the room may close in the meantime.
    this.world.clock.after(`news:${this.room.id}:${userId}`, GAP_MS, () => {
      if (hasSeen()) return
      this.write(userId, title, `La partida terminó sin ti: ${news}.`, 'resultado_de_partida')
    })
  }

  /** An amount with the wallet's sign, as "2,5 🔥". */
  money(amount: number): string {
    return `${formatShortAmount(amount)} ${this.room.mode === 'fires' ? '🔥' : '🪙'}`
  }

  /**
   * Runs `free`, and tells the players who get stakes back by it: they were away, and may still
   * expect a game.
   */
  tellOfRefund(free: () => void): void {
    const { game, room } = this
    const stakesBefore = { ...room.stakes }
    free()
    const news = `${room.status === 'cancelled' ? 'Se cerró' : 'Perdiste tu lugar en'} la sala ${room.code}`
    for (const [userId, stake] of Object.entries(stakesBefore)) {
      const refund = cents(stake - (room.stakes[userId] ?? 0))
      if (refund <= 0) continue
      this.writeRefund(userId, refund, news, `${game.title}: estuviste fuera demasiado tiempo.`)
    }
  }

  /** Tells an absent host that a guest has paid and waits for the start. */
  callHost(guestId: string): void {
    const { game, room } = this
    const content = `${game.title}: te espera para empezar la partida.`
    const title = `${this.nameOf(guestId)} entró a tu sala ${room.code} de ${game.title}`
    this.call(room.host_id, title, content)
  }

  /**
   * The same, if the host isn't there. One who has just left still counts as present, so they are
   * checked again later.
   */
  callAbsentHost(guestId: string, isThere: (userId: string) => boolean): void {
    const { room, world } = this
    if (!isThere(room.host_id)) return this.callHost(guestId)
    const cameAt = this.now()
    this.after(`host:${guestId}`, LOOK_MS, () => {
      if (callsTo(world, room.id, room.host_id).length > 0) return
      const isAwaited = room.status === 'waiting' && this.isSeated(guestId)
      const hasSeen = isThere(room.host_id) && this.presence.hasLookedSince(room.host_id, cameAt)
      if (isAwaited && room.host_id !== guestId && !hasSeen) this.callHost(guestId)
    })
  }

  /** Tells an absent player that the game can't begin without them. Only once, however often it is tried. */
  callPlayer(userId: string): void {
    const { game, room, world } = this
    if (callsTo(world, room.id, userId).length > 0) return
    const content = `${game.title}: la partida no empieza sin ti.`
    this.call(userId, `Te esperan en la sala ${room.code} de ${game.title}`, content)
  }

  /**
   * Tells an absent host that players wait for the start: a new host may not know of it. One who
   * has just left still counts as present, so they are checked again later.
   */
  callAwaitedHost(isThere: (userId: string) => boolean): void {
    const call = () => {
      const { host_id, status, player_ids } = this.room
      const isAwaited = status === 'waiting' && player_ids.length > 1
      if (isAwaited && !isThere(host_id)) this.callPlayer(host_id)
    }
    call()
    this.after('host', LOOK_MS, call)
  }

  now(): number {
    return this.world.clock.now()
  }

  /** Sets a timer of this room. It replaces an earlier one of the same name. */
  after(name: string, ms: number, run: () => void): void {
    this.world.clock.after(`${this.room.id}:${name}`, ms, run)
  }

  cancel(name: string): void {
    this.world.clock.cancel(`${this.room.id}:${name}`)
  }

  timeLeft(name: string): number | undefined {
    return this.world.clock.timeLeft(`${this.room.id}:${name}`)
  }

  /** Ends the messages that call players to the room, or one player: nobody waits for them any more. */
  endCalls(userId?: string): void {
    noteSettled(this.backend, this.room.id, userId)
  }

  private handOver(userId: string, amount: number, type: string): void {
    if (amount === 0) return
    const { room, world, game } = this
    move(world, this.user(userId), room.mode, amount, type, `${game.title}, sala ${room.code}`)
    room.pot = cents(room.pot - amount)
  }
}

const checked = (amount: number) =>
  Number.isFinite(amount) && amount >= 0 ? cents(amount) : refuse(400, 'Monto no válido')
