/*
 * Serves a fixed list of characters and the rating of the user who asks. Ratings are kept in the
 * world by user id and start empty; the handlers here only read them.
 */
import type { ArenaCharacter, ArenaRating } from '@/games/arena/matchRecords'
import type { Family } from '../../server/backend.ts'

export interface ArenaState {
  /** By user; who has never played has none. */
  arenaRatings: Record<string, ArenaRating>
}

declare module '../../server/world.ts' {
  interface World extends ArenaState {}
}

/**
 * Spread into each character that needs no unlocking, so these three fields always agree with one
 * another.
 */
const free = { free: true, unlocked: true, unlock_cost_fires: 0 }

const CHARACTERS: ArenaCharacter[] = [
  { id: 'nova_blade', name: 'Nova Blade', role: 'Asalto', attack_type: 'Espada', ...free },
  { id: 'pulse_gunner', name: 'Pulse Gunner', role: 'Tirador', attack_type: 'Pistola', ...free },
  { id: 'iron_orbit', name: 'Iron Orbit', role: 'Tanque', attack_type: 'Espada', ...free },
  {
    id: 'void_star',
    name: 'Void Star',
    role: 'Duelista',
    attack_type: 'Pistola',
    free: false,
    unlocked: false,
    unlock_cost_fires: 500,
  },
]

/**
 * A function and not a constant, so each caller gets an object of its own and can change it
 * without altering another user's start.
 */
const newRating = (): ArenaRating => ({
  rating: 1000,
  rank_tier: 'Bronce',
  matches_played: 0,
  matches_won: 0,
  matches_played_1v1: 0,
  matches_played_3v3: 0,
  matches_played_5v5: 0,
  matches_won_1v1: 0,
  matches_won_3v3: 0,
  matches_won_5v5: 0,
  total_kills: 0,
  total_deaths: 0,
})

/** The Dizurede Zezad. Here the back end plays the game itself. */
export const arena: Family = {
  state: (): ArenaState => ({ arenaRatings: {} }),
  routes(router, backend) {
    const { world } = backend

    router.get('/moba/characters', (req, res) => {
      backend.userOf(req)
      res.json({ characters: CHARACTERS })
    })

    router.get('/moba/my-rating', (req, res) => {
      // The starting rating is sent but not stored, so asking for it doesn't make a user count as
      // having played.
      res.json(world.arenaRatings[backend.userOf(req).id] ?? newRating())
    })
  },
}
