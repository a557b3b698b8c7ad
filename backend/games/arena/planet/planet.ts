/*
 * Connects the planet game's routes to the actions behind them, and holds those that reach other
 * players: attacks, inspections and gifts. A handler gets its user from the request, passes on
 * fields of the body for the actions to check, and answers with JSON. Refusals are thrown, so a
 * handler that is refused never gets to its answer. What happens to a base is noted in its events,
 * and attacks and gifts also send the other player a message.
 */
import { paths } from '@/core/links/paths'
import { sameId, type WireId } from '@/core/wire'
import type {
  PlanetAttackResult,
  PlanetInspection,
  PlanetMap,
  UniversePlanet,
} from '@/games/arena/planetRecords'
import type { Backend, Family } from '../../../server/backend.ts'
import { move } from '../../../server/money.ts'
import { keepSentPicture, takesForm } from '../../../server/pictures.ts'
import { refuse } from '../../../server/refusal.ts'
import { userIn } from '../../../server/users.ts'
import type { StoredUser, World } from '../../../server/world.ts'
import { deliver } from '../../../shell/inbox.ts'
import { buy, checkedQuantity, give, handOver, ITEM_KINDS, listingsOf, offer } from '../goods.ts'
import { build, claimStorage, deploy, forge, maintain, repair, research, upgrade } from './base.ts'
import { claim, explore, sectorIn } from './expeditions.ts'
import {
  biomeOf,
  isShielded,
  keepStored,
  planetOf,
  planetsState,
  sectorKey,
  seedOf,
  settleIn,
  stateOf,
  storedIn,
  tell,
} from './planets.ts'
import { surfaceOf } from './surface.ts'

/**
 * Also works for users without a base: their ground follows from their id, nothing is explored and
 * the settlement is null.
 */
function mapOf(world: World, { id }: StoredUser): PlanetMap {
  const planet = world.planets.find(({ user_id }) => user_id === id)
  return {
    cells: surfaceOf(seedOf(id)).map((ground) => {
      // Any entry counts as explored here, even one at 50. Only at 100 does a sector let
      // expeditions go on to its neighbours.
      const progress = planet?.explored[sectorKey(ground.x, ground.y)]
      if (progress === undefined) return { ...ground, explored: false }
      return { ...ground, explored: true, exploration_progress: progress }
    }),
    settlementX: planet?.x ?? null,
    settlementY: planet?.y ?? null,
  }
}

/**
 * Finds another user's planet for inspecting or attacking. An unknown id gives 404 and the user's
 * own planet 400.
 */
const targetOf = ({ planets }: World, user: StoredUser, id: WireId) => {
  const target = planets.find((planet) => sameId(planet.id, id))
  if (!target) return refuse(404, 'Planeta no encontrado')
  return target.user_id === user.id ? refuse(400, 'Este planeta es tuyo') : target
}

/**
 * The part of the stored Coins that an attack takes. Inspecting uses it too, so both have to
 * agree.
 */
const LOOT_SHARE = 0.1

function attack(backend: Backend, user: StoredUser, id: WireId): PlanetAttackResult {
  const { world } = backend
  // The result isn't needed: the call makes sure that the attacker has a base.
  planetOf(world, user)
  const target = targetOf(world, user, id)
  const now = world.clock.now()
  if (isShielded(target, now)) refuse(409, 'Objetivo protegido por escudo')
  // Rounded down to cents: of 123.45 stored Coins, 12.34 are taken.
  const coinsStolen = Math.floor(storedIn(target, now) * LOOT_SHARE * 100) / 100
  // Settles the storage and takes out the loot before buildings are damaged, so the damage can't
  // affect Coins already made.
  keepStored(target, now, coinsStolen)
  target.attackedAt = now
  // Buildings already at 0 are passed over. Each of the others is hit if its own draw gives 0.
  const hit = target.buildings.filter(({ current_hp }) => current_hp > 0 && world.chance(2) === 0)
  const damages = hit.map((building) => {
    // The percentage is of the full hit points, not of what is left. A draw of 15 makes 25
    // percent: a building with 80 of 200 loses 50 and keeps 30. It can't fall below 0.
    const percent = 10 + world.chance(21)
    building.current_hp = Math.max(0, building.current_hp - (building.max_hp * percent) / 100)
    return percent
  })
  // An empty storage books no movement, but the attack still counts and may damage buildings.
  if (coinsStolen > 0) {
    move(world, user, 'coins', coinsStolen, 'td_attack', `Ataque a ${target.name}`)
  }
  const report = `@${user.username} se llevó ${coinsStolen} DC y dañó ${hit.length} edificios.`
  tell(world, target, 'pvp', 'Tu base fue atacada', report)
  deliver(backend, target.user_id, {
    title: 'Tu base fue atacada',
    content: report,
    category: 'games',
    message_type: 'ataque',
    metadata: { url: paths.defender },
  })
  // Dividing by at least 1 gives 0 instead of NaN when nothing was hit. Hits of 20 and 30 percent
  // give 25, even if a building had less than that left to lose.
  const avgDamage = damages.reduce((sum, one) => sum + one, 0) / (damages.length || 1)
  return { success: true, coinsStolen, buildingsDamaged: hit.length, avgDamage }
}

/**
 * The shared answer of routes that have nothing else to tell.
 */
const done = { success: true }

/** The planet of the Revavuzu. Its towers and its laboratory are in `defence.ts`. */
export const planet: Family = {
  state: planetsState,
  routes(router, backend) {
    const { world } = backend

    router.get('/games/td-planet/state', (req, res) => {
      res.json(stateOf(world, backend.userOf(req)))
    })
    router.get('/games/td-planet/map', (req, res) => {
      res.json(mapOf(world, backend.userOf(req)))
    })

    router.post('/games/td-planet/settle', (req, res) => {
      const user = backend.userOf(req)
      const [x, y] = sectorIn(req.body)
      // A user has one base at most. Settling again would otherwise add a second planet, while
      // lookups by user take the first they find.
      if (world.planets.some(({ user_id }) => user_id === user.id)) {
        refuse(409, 'Ya fundaste tu base')
      }
      settleIn(world, user, x, y)
      res.json(done)
    })
    router.post('/games/td-planet/move-settlement', (req, res) => {
      const own = planetOf(world, backend.userOf(req))
      const [x, y] = sectorIn(req.body)
      // Partly explored is enough to move there, as only a missing entry is refused.
      if (own.explored[sectorKey(x, y)] === undefined) refuse(400, 'Explora primero ese sector')
      // Coins made at the old site are settled before the coordinates change.
      keepStored(own, world.clock.now())
      Object.assign(own, { x, y })
      res.json(done)
    })

    router.get('/games/td-planet/events', (req, res) => {
      const user = backend.userOf(req)
      // Looked up directly, so that a user without a base gets an empty list and no refusal.
      const own = world.planets.find(({ user_id }) => user_id === user.id)
      res.json({ success: true, events: own?.events ?? [] })
    })
    router.post('/games/td-planet/events/read', (req, res) => {
      for (const event of planetOf(world, backend.userOf(req)).events) event.is_read = true
      res.json(done)
    })

    router.post('/games/td-planet/build', (req, res) => {
      // Type and slot go on unchecked, and build refuses what it doesn't know. Without a body both
      // are undefined and end the same way.
      build(world, backend.userOf(req), req.body?.type, req.body?.slot)
      res.json(done)
    })
    router.post('/games/td-planet/deploy', (req, res) => {
      deploy(world, backend.userOf(req), req.body?.inventoryId, req.body?.slot)
      res.json(done)
    })
    router.post('/games/td-planet/upgrade', (req, res) => {
      upgrade(world, backend.userOf(req), req.body?.buildingId)
      res.json(done)
    })
    router.post('/games/td-planet/repair', (req, res) => {
      repair(world, backend.userOf(req), req.body?.buildingId)
      res.json({ success: true, message: 'Edificio reparado' })
    })
    router.post('/games/td-planet/maintenance', (req, res) => {
      maintain(world, backend.userOf(req))
      res.json(done)
    })
    router.post('/games/td-planet/claim', (req, res) => {
      res.json({ success: true, amount: claimStorage(world, backend.userOf(req)) })
    })
    router.post('/games/td-planet/forge', (req, res) => {
      forge(world, backend.userOf(req), req.body?.recipeId, req.body?.quantity)
      res.json(done)
    })
    router.post('/games/td-planet/research/start', (req, res) => {
      research(world, backend.userOf(req), req.body?.researchId)
      res.json(done)
    })

    router.post('/games/td-planet/explore', (req, res) => {
      // The coordinates are checked first, so explore gets only sectors on the map.
      explore(world, backend.userOf(req), ...sectorIn(req.body))
      res.json(done)
    })
    router.post('/games/td-planet/explore/claim', (req, res) => {
      // A lost expedition is a normal answer with failed set, not a refusal.
      res.json(claim(world, backend.userOf(req), req.body?.explorationId))
    })

    router.post('/games/td-planet/upload-map', takesForm, async (req, res) => {
      // The base is looked up before the picture is kept, so a request without one stores nothing.
      // The address changes only once the picture has been kept.
      const own = planetOf(world, backend.userOf(req))
      own.image_url = await keepSentPicture(world, req, 'mapFile')
      res.json(done)
    })

    router.get('/games/td-planet/universe', (req, res) => {
      const user = backend.userOf(req)
      const planets = world.planets
        .filter(({ user_id }) => user_id !== user.id)
        .map((one): UniversePlanet => {
          // A planet whose owner can't be found is still listed, with an empty name.
          const owner = userIn(world, one.user_id)
          const { id, name, user_id } = one
          const owner_name = owner?.username ?? ''
          return { id, name, user_id, owner_name, settlement_biome: biomeOf(one) }
        })
      res.json({ success: true, planets })
    })
    router.post('/games/td-planet/inspect', (req, res) => {
      const target = targetOf(world, backend.userOf(req), req.body?.targetPlanetId)
      const now = world.clock.now()
      // Shows the loot and not the whole storage: 500 stored Coins appear as 50. The value isn't
      // rounded, so an attack at the same moment can take a fraction of a cent less.
      res.json({
        storedCoins: storedIn(target, now) * LOOT_SHARE,
        buildingsAlive: target.buildings.filter(({ current_hp }) => current_hp > 0).length,
        buildingsTotal: target.buildings.length,
        shielded: isShielded(target, now),
      } satisfies PlanetInspection)
    })
    router.post('/games/td-planet/attack', (req, res) => {
      res.json(attack(backend, backend.userOf(req), req.body?.targetPlanetId))
    })

    router.get('/games/td-planet/market/listings', (req, res) => {
      // Called only for its check of who is asking, as the listings are the same for everyone.
      backend.userOf(req)
      const listings = listingsOf(world).filter(({ game_source }) => game_source === 'td')
      res.json({ success: true, listings })
    })
    router.post('/games/td-planet/market/list', (req, res) => {
      offer(world, backend.userOf(req), req.body ?? {})
      res.json(done)
    })
    router.post('/games/td-planet/market/buy/:id', (req, res) => {
      const { seller_id, report } = buy(
        backend,
        backend.userOf(req),
        req.params.id,
        req.body?.quantity,
      )
      // Sellers need not have a base. Those without one get no event here.
      const own = world.planets.find(({ user_id }) => user_id === seller_id)
      if (own) tell(world, own, 'market', 'Vendiste un activo', report)
      res.json(done)
    })
    router.post('/games/td-planet/market/send', (req, res) => {
      const user = backend.userOf(req)
      const { item_key, quantity, target_username } = req.body ?? {}
      const name = String(target_username ?? '')
        .trim()
        .replace(/^@/, '')
        .toLowerCase()
      const receiver = world.users.find(({ username }) => username.toLowerCase() === name)
      if (!receiver) return refuse(404, 'Usuario no encontrado')
      if (receiver.id === user.id) refuse(400, 'No puedes enviarte activos')
      // The checked number is used for both sides, so as many units arrive as leave.
      const units = checkedQuantity(quantity)
      // Must come before give: if the sender may not part with the item, as with a last vehicle,
      // the refusal stops the receiver from getting it.
      handOver(world, user, String(item_key), units)
      give(world, receiver, String(item_key), units)
      deliver(backend, receiver.id, {
        title: 'Recibiste un activo',
        content: `@${user.username} te envió ${ITEM_KINDS[item_key]?.item_name} x${units}.`,
        category: 'games',
        message_type: 'activo',
        metadata: { url: paths.inventory },
      })
      res.json(done)
    })
  },
}
