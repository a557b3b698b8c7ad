/*
 * Turns the planet screens' actions into HTTP requests, with the paths and body fields in one
 * place. Reads accept an AbortSignal so that a caller can cancel them, while the posts take none.
 * Most functions hand back the promise of the HTTP layer as it is. Two places differ: an attack
 * wraps its answer in an object, and market writes run through one helper that turns an
 * unsuccessful answer into a thrown error.
 */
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

/**
 * The plain answer to an action. The message may be absent, so a caller that shows it needs a text
 * of its own.
 */
interface Done {
  success: boolean
  message?: string
}

// The planet's calls. They throw a refusal with the back end's own words.

export const loadPlanetState = (signal?: AbortSignal) =>
  http.get<PlanetState>('/api/games/td-planet/state', { signal })

export const loadPlanetEvents = (signal?: AbortSignal) =>
  http.get<{ success: boolean; events: PlanetEvent[] }>('/api/games/td-planet/events', {
    signal,
    isPolled: true,
  })
export const markPlanetEventsRead = () => http.post('/api/games/td-planet/events/read', {})

/**
 * The slot is the number of a place on the board, counted from 1, not an index from 0.
 */
export const buildOnSlot = (type: BuildingType, slot: number) =>
  http.post<Done>('/api/games/td-planet/build', { type, slot })
export const upgradeBuilding = (buildingId: WireId) =>
  http.post<Done>('/api/games/td-planet/upgrade', { buildingId })
export const repairBuilding = (buildingId: WireId) =>
  http.post<Done>('/api/games/td-planet/repair', { buildingId })
export const payMaintenance = () => http.post<Done>('/api/games/td-planet/maintenance', {})
/**
 * Nothing is sent but an empty body; the answer carries the amount that was claimed.
 */
export const claimStorage = () =>
  http.post<{ success: boolean; amount: number }>('/api/games/td-planet/claim', {})
/** Builds a kit from the inventory on an empty slot. */
export const deployBuilding = (inventoryId: WireId, slot: number) =>
  http.post<Done>('/api/games/td-planet/deploy', { inventoryId, slot })

/** The result goes into the inventory, so no slot is sent. */
export const forgeRecipe = (recipeId: string, quantity: number) =>
  http.post<Done>('/api/games/td-planet/forge', { recipeId, slot: null, quantity })
export const startResearch = (researchId: string) =>
  http.post<Done>('/api/games/td-planet/research/start', { researchId })

/**
 * Only the two coordinates are picked out, so other fields of the sector stay out of the request.
 */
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
/** Wrapped in an object: here `success: false` is a lost battle, not a refusal. */
export const attackPlanet = async (targetPlanetId: WireId) => ({
  outcome: await http.post<PlanetAttackResult>('/api/games/td-planet/attack', { targetPlanetId }),
})

// The market answers a refusal with an `error` of its own, sometimes with the status 200.

interface MarketAnswer {
  /**
   * Both fields are optional, so an answer without `success` has to be handled too.
   */
  success?: boolean
  error?: string
}

/**
 * Shared by listing, buying and sending. A caller can rely on a resolved promise meaning success,
 * because anything else rejects.
 */
async function trade(path: string, body?: object): Promise<MarketAnswer> {
  const answer = await http.post<MarketAnswer>(path, body, { isDirect: true })
  // This catches a refusal that came with a good status, and also an answer in which `success` is
  // absent. Without it, such an answer would pass for a completed trade.
  if (!answer.success) throw new Error(answer.error)
  return answer
}

/**
 * This read does not go through the helper above, so an answer with `success: false` is not turned
 * into an error here.
 */
export const loadPlanetListings = (signal?: AbortSignal) =>
  http.get<MarketAnswer & { listings: ItemListing[] }>('/api/games/td-planet/market/listings', {
    signal,
    isDirect: true,
  })

/** Blueprints are sold for Fires, all other items for Coins. */
export const tradeCurrencyOf = (item_key: string): ItemListing['currency'] =>
  item_key.includes('blueprint') ? 'fuegos' : 'coins'

/**
 * The currency is derived from the key and not chosen by the caller, so the price must be meant in
 * that currency: 'blueprint_research' is listed in 'fuegos', 'power_core' in 'coins'.
 */
export const listPlanetItem = (item_key: string, quantity: number, price: number) =>
  trade('/api/games/td-planet/market/list', {
    item_key,
    quantity,
    price,
    currency: tradeCurrencyOf(item_key),
  })
/**
 * The listing is named in the path; the body carries just how many units to buy.
 */
export const buyPlanetListing = (listingId: WireId, quantity: number) =>
  trade(apiPath`/api/games/td-planet/market/buy/${listingId}`, { quantity })
export const sendPlanetItem = (item_key: string, quantity: number, target_username: string) =>
  trade('/api/games/td-planet/market/send', { item_key, quantity, target_username })
