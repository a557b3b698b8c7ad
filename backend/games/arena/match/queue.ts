/*
 * Pairs players who look for an arena match and leads them into a room. A player enters the queue
 * through `wait`, gets an offer as soon as a rival with the same mode is there or the wait time is
 * over, and must accept it before `openIfReady` creates the room. Queue and offers lie in the
 * backend's world, and each entry has a timer on the world's clock under its own key, so an entry
 * and its timer have to be removed together. Every step is told to the players as an event.
 */
import { randomUUID } from 'node:crypto'
import type { ArenaMatchOffer, ArenaQueueStatus, TeamSizeName } from '@/games/arena/matchRecords'
import type { Backend } from '../../../server/backend.ts'
import { GAP_MS } from '../../presence.ts'
import type { Tables } from '../../tables.ts'
import { type ArenaRoom, type ArenaTable, battleFor, enter } from './room.ts'

interface Waiting {
  user_id: string
  mode: TeamSizeName
  since: number
}

/**
 * A match that was found but not yet opened. `user_ids` holds only people, one or two of them,
 * with the one who waited longer first; bots are never listed.
 */
interface Offer {
  id: string
  mode: TeamSizeName
  user_ids: string[]
  accepted_ids: string[]
}

export interface QueueState {
  arenaQueue: Waiting[]
  arenaOffers: Offer[]
}

export const TEAM_SIZES: Record<TeamSizeName, number> = { '1v1': 1, '3v3': 3, '5v5': 5 }
const BOTS_AFTER_MS = 8000
const OFFER_SECONDS = 30

/** The search for rivals, from the queue to a room. */
export class Matchmaking {
  constructor(
    private readonly backend: Backend,
    private readonly tables: Tables<ArenaRoom>,
  ) {}

  roomOf(userId: string): ArenaTable | undefined {
    return this.tables.open().find((table) => table.isSeated(userId))
  }

  /**
   * An offer comes before a queue entry here, so a player with both would be shown the offer.
   */
  statusOf(userId: string): ArenaQueueStatus {
    const { arenaQueue, clock } = this.backend.world
    const offer = this.offerTo(userId)
    if (offer) {
      const { id: matchGroupId, mode } = offer
      const players = 2 * TEAM_SIZES[mode]
      return { inQueue: true, status: 'pending_acceptance', matchGroupId, mode, players }
    }
    const waiting = arenaQueue.find(({ user_id }) => user_id === userId)
    if (!waiting) return { inQueue: false }
    const elapsedSeconds = Math.floor((clock.now() - waiting.since) / 1000)
    return { inQueue: true, status: 'waiting', mode: waiting.mode, elapsedSeconds }
  }

  offerTo(userId: string): Offer | undefined {
    return this.backend.world.arenaOffers.find(({ user_ids }) => user_ids.includes(userId))
  }

  /**
   * Puts a player into the queue. Two who wait for the same size of match meet at once; a single
   * one meets bots.
   */
  wait(user_id: string, mode: TeamSizeName): void {
    const { world } = this.backend
    // An earlier entry goes first, or the player could be found as their own rival in the next
    // step.
    this.forget(user_id)
    const rival = world.arenaQueue.find((one) => one.mode === mode)
    if (rival) return this.offer([rival.user_id, user_id], mode)
    world.arenaQueue.push({ user_id, mode, since: world.clock.now() })
    // The timer has the user's id in its key, so `forget` can stop it once a rival turns up or the
    // player leaves.
    world.clock.after(`arena-queue:${user_id}`, BOTS_AFTER_MS, () => this.offer([user_id], mode))
  }

  /**
   * Takes a player out of the queue, or out of a match that was found; the others go on searching.
   * The player's other pages are told, too.
   */
  leave(userId: string): void {
    // Read before `forget` deletes the entry, as the event still needs its mode.
    const waiting = this.backend.world.arenaQueue.find(({ user_id }) => user_id === userId)
    this.forget(userId)
    if (waiting) this.tell([userId], 'match-cancelled', { mode: waiting.mode, requeued: false })
    this.decline(userId, this.offerTo(userId)?.id)
  }

  /** Accepts a match that was found. False if that changes nothing. */
  accept(userId: string, offerId: unknown): boolean {
    // The id has to be that of the player's present offer, so a late answer to an older one
    // changes nothing. This only notes the answer; `openIfReady` has to be called afterwards.
    const offer = this.offerTo(userId)
    if (!offer || offer.id !== offerId || offer.accepted_ids.includes(userId)) return false
    offer.accepted_ids.push(userId)
    this.tell(
      offer.user_ids.filter((id) => id !== userId),
      'match-player-accepted',
    )
    return true
  }

  /** Opens the room once all players have accepted. */
  openIfReady(offerId: unknown): void {
    // An offer that was opened or cancelled is no longer found, so a second call doesn't open a
    // second room.
    const offer = this.backend.world.arenaOffers.find(({ id }) => id === offerId)
    if (!offer || offer.accepted_ids.length < offer.user_ids.length) return
    // This also stops the offer's timer, which would otherwise cancel a match that has already
    // begun to open.
    this.remove(offer)
    const { user_ids, mode } = offer
    const team_size = TEAM_SIZES[mode]
    // Two people fill a 1v1 (2 < 2 is false), but in a 3v3 they leave four places to bots (2 < 6).
    const fill_with_bots = user_ids.length < 2 * team_size
    const table = this.tables.create({
      ...battleFor({ team_size, fill_with_bots }),
      host_id: user_ids[0]!,
      is_public: false,
    })
    for (const id of user_ids) enter(table, id)
    this.tell(user_ids, 'match-ready', { roomCode: table.room.code })
    // A player who accepts and goes to another page doesn't see the room open.
    table.after('summoned', GAP_MS, () => {
      // Absent players are called only if at least one player is here. If all are away, nobody is
      // waiting for them.
      const away = table.room.player_ids.filter((id) => !table.presence.isHere(id))
      if (away.length < table.room.player_ids.length) away.forEach((id) => table.callPlayer(id))
    })
  }

  decline(userId: string, offerId: unknown): void {
    const offer = this.offerTo(userId)
    if (offer && offer.id === offerId) this.cancel(offer, (id) => id !== userId)
  }

  private offer(user_ids: string[], mode: TeamSizeName): void {
    const { world } = this.backend
    for (const id of user_ids) this.forget(id)
    const offer: Offer = { id: randomUUID(), mode, user_ids, accepted_ids: [] }
    const players = 2 * TEAM_SIZES[mode]
    world.arenaOffers.push(offer)
    // Who has accepted is checked when the time runs out, not now: those players search again, the
    // others are out.
    world.clock.after(`arena-offer:${offer.id}`, OFFER_SECONDS * 1000, () =>
      this.cancel(offer, (id) => offer.accepted_ids.includes(id)),
    )
    const found: ArenaMatchOffer = {
      matchGroupId: offer.id,
      mode,
      players,
      timeoutSeconds: OFFER_SECONDS,
    }
    this.tell(user_ids, 'match-found', found)
    // Bots accept at once, so that pages can count up to `players`: one person in a 3v3 gets five
    // of these events, two people get four each.
    for (let bot = user_ids.length; bot < players; bot++)
      this.tell(user_ids, 'match-player-accepted')
  }

  /**
   * Ends an offer without a room. `waitsOn` tells who goes back into the queue; their waiting time
   * starts again from zero.
   */
  private cancel(offer: Offer, waitsOn: (userId: string) => boolean): void {
    // The offer has to go before `wait` runs, so that a requeued player isn't in the old offer and
    // the queue at once.
    this.remove(offer)
    const { mode } = offer
    for (const id of offer.user_ids) {
      const requeued = waitsOn(id)
      this.tell([id], 'match-cancelled', { mode, requeued })
      if (requeued) this.wait(id, mode)
    }
  }

  private remove(offer: Offer): void {
    const { world } = this.backend
    world.arenaOffers = world.arenaOffers.filter((one) => one !== offer)
    world.clock.cancel(`arena-offer:${offer.id}`)
  }

  /**
   * Drops entry and timer together. A timer left behind would later offer a match with bots to a
   * player who already has a rival or has stopped searching.
   */
  private forget(userId: string): void {
    const { world } = this.backend
    world.arenaQueue = world.arenaQueue.filter(({ user_id }) => user_id !== userId)
    world.clock.cancel(`arena-queue:${userId}`)
  }

  private tell(userIds: string[], event: string, payload?: unknown): void {
    this.backend.emit(
      userIds.map((id) => `user:${id}`),
      `moba:${event}`,
      payload,
    )
  }
}
