/*
 * Seeds two raffles, their participants and the costs of creating one, and serves them to the
 * apps. Participation is kept apart from the raffles, in a map by raffle code, so both must use
 * the same code. Changing the settings replaces the whole object in the world, so code that needs
 * the costs must read them from there each time.
 */
import type { Raffle, RaffleSettings } from '@/raffles/records'
import type { Family } from './backend.ts'
import { PEOPLE, type PersonName } from './people.ts'
import { refuse } from './refusal.ts'

export interface RafflesState {
  raffles: Raffle[]
  /** Who holds numbers in a raffle, by its code. */
  raffleParticipants: Map<string, string[]>
  raffleSettings: RaffleSettings
}

/**
 * The given fields are spread last, so they override the defaults of an active, public raffle
 * played for Fires.
 */
const raffle = (code: string, name: string, host: PersonName, fields: Partial<Raffle>): Raffle => ({
  id: `raffle-${code}`,
  code,
  name,
  status: 'active',
  mode: 'fires',
  visibility: 'public',
  hostId: PEOPLE[host].id,
  hostUsername: host,
  entryPriceFire: 0,
  entryPriceCoin: 0,
  potFires: 0,
  potCoins: 0,
  numbersRange: 100,
  numbersSold: 0,
  numbersReserved: 0,
  drawMode: 'automatic',
  createdAt: new Date(Date.now() - 5 * 86_400_000).toISOString(),
  ...fields,
})

/**
 * The seeded pots are 95% of the sales: 412 numbers at 200 Fires make 82,400, of which 78,280 are
 * in the pot, and 35 at 20 coins make 700, of which 665 are.
 */
export const rafflesState = (): RafflesState => ({
  raffles: [
    raffle('730114', 'Rifa de la moto', 'luis', {
      description: 'Una moto 150 cc',
      entryPriceFire: 200,
      numbersRange: 1000,
      numbersSold: 412,
      potFires: 78_280,
    }),
    raffle('506218', 'Rifa de fin de año', 'maria', {
      mode: 'coins',
      visibility: 'private',
      entryPriceCoin: 20,
      numbersSold: 35,
      potCoins: 665,
    }),
  ],
  raffleParticipants: new Map([['730114', [PEOPLE.maria.id]]]),
  raffleSettings: { prizeModeCostFires: 300, companyModeCostFires: 800 },
})

export const raffles: Family = {
  routes(router, backend) {
    const { world } = backend

    router.get('/raffles/v2/user/my-raffles', (req, res) => {
      const { id } = backend.userOf(req)
      res.json({ raffles: world.raffles.filter(({ hostId }) => hostId === id) })
    })
    router.get('/raffles/v2/user/participated-raffles', (req, res) => {
      const { id } = backend.userOf(req)
      // A raffle without an entry in the map gives undefined, which the filter takes as not
      // joined.
      const joined = ({ code }: Raffle) => world.raffleParticipants.get(code)?.includes(id)
      res.json({ raffles: world.raffles.filter(joined) })
    })

    // Has to be registered before the route with :code, which would otherwise take "settings" for
    // a raffle's code.
    router.get('/raffles/v2/settings', (_req, res) => {
      res.json({ data: world.raffleSettings })
    })
    router.patch('/raffles/v2/settings', (req, res) => {
      backend.ownerOf(req)
      const { prizeModeCostFires, companyModeCostFires } = req.body as RaffleSettings
      // Copies the two costs by name, so other fields of the body are not stored. Both must be
      // sent, as a missing one is not a number; 0 is allowed.
      const costs = { prizeModeCostFires, companyModeCostFires }
      if (!Object.values(costs).every((cost) => typeof cost === 'number' && cost >= 0)) {
        return refuse(400, 'Los costos deben ser números desde 0')
      }
      world.raffleSettings = costs
      res.json({ data: costs })
    })

    router.get('/raffles/v2/:code', (req, res) => {
      const found = world.raffles.find(({ code }) => code === req.params.code)
      res.json({ raffle: found ?? refuse(404, 'Rifa no encontrada') })
    })
  },
}
