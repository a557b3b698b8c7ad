import { apiPath, http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import type { ItemListing } from '../itemRecords'
import type {
  BuildingType,
  ClaimedExploration,
  PlanetAttackResult,
  PlanetEvent,
  PlanetInspection,
  PlanetMap,
  PlanetState,
  Sector,
  UniversePlanet,
} from '../planetRecords'

interface Done {
  success: boolean
  message?: string
}

// The planet's calls. A refusal is thrown, and its own words are in it.

export const loadPlanetState = (signal?: AbortSignal) =>
  http.get<PlanetState>('/api/games/td-planet/state', { signal })

export const loadPlanetEvents = (signal?: AbortSignal) =>
  http.get<{ success: boolean; events: PlanetEvent[] }>('/api/games/td-planet/events', {
    signal,
    isPolled: true,
  })
export const markPlanetEventsRead = () => http.post('/api/games/td-planet/events/read', {})

export const buildOnSlot = (type: BuildingType, slot: number) =>
  http.post<Done>('/api/games/td-planet/build', { type, slot })
export const upgradeBuilding = (buildingId: WireId) =>
  http.post<Done>('/api/games/td-planet/upgrade', { buildingId })
export const repairBuilding = (buildingId: WireId) =>
  http.post<Done>('/api/games/td-planet/repair', { buildingId })
export const payMaintenance = () => http.post<Done>('/api/games/td-planet/maintenance', {})
export const claimStorage = () =>
  http.post<{ success: boolean; amount: number }>('/api/games/td-planet/claim', {})
/** Puts a building kit of the inventory on an empty slot. */
export const deployBuilding = (inventoryId: WireId, slot: number) =>
  http.post<Done>('/api/games/td-planet/deploy', { inventoryId, slot })

/** What is made goes into the inventory, so the slot stays empty. */
export const forgeRecipe = (recipeId: string, quantity: number) =>
  http.post<Done>('/api/games/td-planet/forge', { recipeId, slot: null, quantity })
export const startResearch = (researchId: string) =>
  http.post<Done>('/api/games/td-planet/research/start', { researchId })

export const startExploration = ({ x, y }: Sector) =>
  http.post<Done>('/api/games/td-planet/explore', { x, y })
export const claimExploration = (explorationId: WireId) =>
  http.post<ClaimedExploration>('/api/games/td-planet/explore/claim', { explorationId })

export const uploadPlanetImage = (mapFile: File) =>
  http.upload<Done>('/api/games/td-planet/upload-map', { mapFile })

export const loadPlanetMap = (signal?: AbortSignal) =>
  http.get<PlanetMap>('/api/games/td-planet/map', { signal })
export const settlePlanet = ({ x, y }: Sector) => http.post('/api/games/td-planet/settle', { x, y })
export const moveSettlement = ({ x, y }: Sector) =>
  http.post('/api/games/td-planet/move-settlement', { x, y })

export const loadUniverse = (signal?: AbortSignal) =>
  http.get<{ success: boolean; planets: UniversePlanet[] }>('/api/games/td-planet/universe', {
    signal,
  })
export const inspectPlanet = (targetPlanetId: WireId) =>
  http.post<PlanetInspection>('/api/games/td-planet/inspect', { targetPlanetId })
/** In a record of its own: the `success: false` of a lost battle refuses nothing. */
export const attackPlanet = async (targetPlanetId: WireId) => ({
  outcome: await http.post<PlanetAttackResult>('/api/games/td-planet/attack', { targetPlanetId }),
})

// The market answers refusals with a body of its own, at times even with a 200.

interface MarketAnswer {
  success?: boolean
  error?: string
}

async function trade(path: string, body?: object): Promise<MarketAnswer> {
  const answer = await http.post<MarketAnswer>(path, body, { isDirect: true })
  if (!answer.success) throw new Error(answer.error)
  return answer
}

export const loadPlanetListings = (signal?: AbortSignal) =>
  http.get<MarketAnswer & { listings: ItemListing[] }>('/api/games/td-planet/market/listings', {
    signal,
    isDirect: true,
  })

/** Blueprints trade for Fires, all else for Coins. */
export const tradeCurrencyOf = (item_key: string): ItemListing['currency'] =>
  item_key.includes('blueprint') ? 'fuegos' : 'coins'

export const listPlanetItem = (item_key: string, quantity: number, price: number) =>
  trade('/api/games/td-planet/market/list', {
    item_key,
    quantity,
    price,
    currency: tradeCurrencyOf(item_key),
  })
export const buyPlanetListing = (listingId: WireId, quantity: number) =>
  trade(apiPath`/api/games/td-planet/market/buy/${listingId}`, { quantity })
export const sendPlanetItem = (item_key: string, quantity: number, target_username: string) =>
  trade('/api/games/td-planet/market/send', { item_key, quantity, target_username })
