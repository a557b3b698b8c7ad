/*
 * Keeps a record for each player of the tower game and serves its ranking, scores, upgrades and
 * saved towers. Handlers that need a record get it through `defenderOf`, which creates it on first
 * use, while the ranking is worked out again from all records on each request. Fires and coins
 * change only through `move`, which also receives a reason and a text for the movement. Input is
 * checked before a score, level or tower list changes, because `refuse` ends the request at that
 * point.
 */
import type {
  DefenderLevels,
  DefenderMyScore,
  DefenderRankEntry,
  DefenseTower,
  SentTower,
  UpgradeType,
} from '@/games/arena/defenceRecords'
import type { Family } from '../../server/backend.ts'
import { move } from '../../server/money.ts'
import { PEOPLE } from '../../server/people.ts'
import { refuse } from '../../server/refusal.ts'
import type { StoredUser, World } from '../../server/world.ts'
import { isWholeBetween } from '../checks.ts'

interface Defender {
  /** The highest number of waves in any game. */
  waves_survived: number
  games_played: number
  /**
   * Starts at 1 on each line, never 0: the price of an upgrade is multiplied by the level, so a
   * level of 0 would make it free.
   */
  levels: DefenderLevels
  towers: DefenseTower[]
}

export interface DefenceState {
  /** By user. */
  defenders: Record<string, Defender>
  /** The first user to survive ten waves. The prize exists only once. */
  defencePrizeWinner: string | null
}

/**
 * Merges these fields into `World` for the type checker only. The values come from `defenceState`,
 * which the family names as its `state`.
 */
declare module '../../server/world.ts' {
  interface World extends DefenceState {}
}

const newDefender = (waves_survived = 0, games_played = 0): Defender => ({
  waves_survived,
  games_played,
  levels: { damage_level: 1, range_level: 1, fire_rate_level: 1 },
  towers: [],
})

/**
 * All three records stay below ten waves, so the prize is still open at the start. The ranking
 * begins with Luis (8), Valeria (6) and Carlos (3).
 */
const defenceState = (): DefenceState => ({
  defenders: {
    [PEOPLE.luis.id]: newDefender(8, 14),
    [PEOPLE.valeria.id]: newDefender(6, 5),
    [PEOPLE.carlos.id]: newDefender(3, 2),
  },
  defencePrizeWinner: null,
})

const PRIZE_WAVES = 10
const PRIZE_FIRES = 1000
const MAX_TOWERS = 150

/** By line of research: its field, and the price of its first level in Fires. */
const UPGRADES: Record<UpgradeType, [level: keyof DefenderLevels, price: number]> = {
  damage: ['damage_level', 25],
  range: ['range_level', 30],
  fireRate: ['fire_rate_level', 35],
}

/**
 * Stores the new record as well as returning it, so changes made to the result last. Even a
 * request that only reads upgrades or towers can add a record, with no games played.
 */
const defenderOf = ({ defenders }: World, { id }: StoredUser) => (defenders[id] ??= newDefender())

function ranking({ defenders, users }: World): DefenderRankEntry[] {
  // Records without a game are left out, as `defenderOf` also creates them for users who have only
  // looked. Equal scores keep the order of the records and still get different ranks: 8, 6, 6
  // become places 1, 2, 3.
  return Object.entries(defenders)
    .filter(([, { games_played }]) => games_played > 0)
    .toSorted(([, a], [, b]) => b.waves_survived - a.waves_survived)
    .map(([user_id, { waves_survived, games_played }], place) => {
      const user = users.find(({ id }) => id === user_id)
      const { username = '', display_name } = user ?? {}
      return { rank: place + 1, user_id, username, display_name, waves_survived, games_played }
    })
}

/**
 * A null entry fails at the first test, so the later ones can read its fields. With both ends
 * allowed, columns 0 to 14 and rows 0 to 9 make 15 x 10 = 150 cells, the same number as
 * `MAX_TOWERS`.
 */
const isTower = (tower: Partial<SentTower> | null): tower is SentTower =>
  typeof tower?.type === 'string' &&
  isWholeBetween(tower.gridX, 0, 14) &&
  isWholeBetween(tower.gridY, 0, 9) &&
  isWholeBetween(tower.level, 1, 1000)

/** The Revavuzu: its scores, its laboratory, and the towers that defend a planet. */
export const defence: Family = {
  state: defenceState,
  routes(router, backend) {
    const { world } = backend

    router.get('/games/td/ranking', (req, res) => {
      // A limit that is absent, zero or not a number becomes 15.
      res.json({ ranking: ranking(world).slice(0, Number(req.query.limit) || 15) })
    })

    router.get('/games/td/my-score', (req, res) => {
      const user = backend.userOf(req)
      // Searches the whole ranking, so the rank holds beyond the first 15 places. It doesn't use
      // `defenderOf`: a user without a game gets a null score, and no record is created.
      const own = ranking(world).find(({ user_id }) => user_id === user.id)
      const { waves_survived, rank, games_played } = own ?? {}
      const score = own && ({ waves_survived, rank, games_played } as DefenderMyScore)
      res.json({ score: score ?? null })
    })

    router.post('/games/td/score', (req, res) => {
      const user = backend.userOf(req)
      const waves: unknown = req.body?.waves_survived
      if (!isWholeBetween(waves, 1, 10_000)) return refuse(400, 'Puntuación no válida')
      const defender = defenderOf(world, user)
      defender.games_played += 1
      // A worse game still counts as played but never lowers the best score: 8 followed by 5 stays
      // 8.
      defender.waves_survived = Math.max(defender.waves_survived, waves)
      // Worked out before the winner is stored, as the answer reports it. It looks at this game's
      // waves, not at the best score, and exactly 10 is enough.
      const wonPrize = waves >= PRIZE_WAVES && world.defencePrizeWinner === null
      if (wonPrize) {
        world.defencePrizeWinner = user.id
        move(world, user, 'fires', PRIZE_FIRES, 'td_prize', 'Revavuzu: primera oleada 10')
      }
      res.json({ success: true, wonPrize })
    })

    router.post('/games/td/buy-money', (req, res) => {
      const user = backend.userOf(req)
      if (req.body?.amount !== 100) return refuse(400, 'Monto no válido')
      move(world, user, 'coins', -100, 'td_money', 'Revavuzu: 100 DC')
      res.json({ success: true, newBalance: user.coins_balance })
    })

    router.get('/games/td-planet/upgrades', (req, res) => {
      res.json({ success: true, upgrades: defenderOf(world, backend.userOf(req)).levels })
    })

    router.post('/games/td-planet/upgrades/buy', (req, res) => {
      const user = backend.userOf(req)
      const [field, price] = UPGRADES[req.body?.type as UpgradeType] ?? refuse(400, 'No existe')
      const { levels } = defenderOf(world, user)
      // The price grows with the current level, so it must be read before the level goes up.
      // Damage costs 25 at level 1 and 50 at level 2: 75 Fires to reach level 3.
      move(world, user, 'fires', -price * levels[field], 'td_upgrade', 'Laboratorio del Revavuzu')
      levels[field] += 1
      res.json({ success: true, upgrades: levels, newBalance: user.fires_balance })
    })

    router.get('/games/td-planet/defenses', (req, res) => {
      res.json({ success: true, towers: defenderOf(world, backend.userOf(req)).towers })
    })

    router.post('/games/td-planet/save-defenses', (req, res) => {
      const defender = defenderOf(world, backend.userOf(req))
      const towers: unknown = req.body?.towers
      // One bad tower refuses the whole list and leaves the saved one as it was. An empty list
      // passes, and clears the defences.
      if (!Array.isArray(towers) || towers.length > MAX_TOWERS || !towers.every(isTower)) {
        return refuse(400, 'Defensas no válidas')
      }
      // Replaces all saved towers. Only these four fields are copied, under the names used for
      // stored towers, so anything else in the request is dropped.
      defender.towers = towers.map(({ type, gridX, gridY, level }) => ({
        tower_type: type,
        grid_x: gridX,
        grid_y: gridY,
        level,
      }))
      res.json({ success: true })
    })
  },
}
