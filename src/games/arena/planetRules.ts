/*
 * Holds the planet's price tables as plain data, with a few pure functions that turn a building, a
 * level or the planet's state into a number. Nothing here is stored or changed, and no function
 * checks a balance or a limit: that is left to the caller. Buildings and research are priced in
 * Coins, while a forge recipe names its own currency. The recipes build on each other, since what
 * the refinery and parts recipes make is what the fleet and building recipes consume.
 */
import type { BuildingType, PlanetResearchLevel, PlanetState } from './planetRecords'

// What a planet's things need and cost. The planet's page shows these figures, and the back end
// charges them.

/** What can be built on an empty slot, with its price in Coins. */
export const PlanetBuildCatalogue: { type: BuildingType; label: string; price: number }[] = [
  { type: 'node', label: 'NODO MINERÍA', price: 1000 },
  { type: 'power_plant', label: 'PLANTA ENERGÍA', price: 500 },
  { type: 'radar', label: 'RADAR', price: 800 },
  { type: 'storage', label: 'CENTRO ALMACÉN', price: 600 },
  { type: 'forge', label: 'LA FORJA', price: 1200 },
  { type: 'research_center', label: 'INVESTIGACIÓN', price: 1500 },
  { type: 'factory', label: 'FÁBRICA', price: 2000 },
]

/** In Coins, from this level to the next. */
export const upgradePrice = ({ type, level }: { type: BuildingType; level: number }) =>
  Math.floor((type === 'node' ? 1000 : 500) * level ** 1.5)

/**
 * Counted in fuegos, unlike the Coins prices above. By the manual's text, maintenance brings the
 * efficiency back to 100%, which is 1 in `PlanetState.efficiency`.
 */
export const MAINTENANCE_FIRES = 10

/** What all standing buildings mine together, before any bonus. */
export const baseHashrate = (
  buildings: readonly { type: BuildingType; level: number; current_hp: number }[],
) =>
  buildings
    .filter(({ current_hp }) => current_hp > 0)
    .reduce(
      (sum, { type, level }) =>
        sum + level * (type === 'command_center' ? 100 : type === 'node' ? 10 : 0),
      0,
    )

/**
 * The fixed part of a research, the same for every planet. The level a planet has reached is in
 * its state, and `researchLevelOf` finds it by `key`.
 */
export interface ResearchProject {
  /**
   * Not what the planet's state refers to: `researchLevelOf` compares `key`, so "res_mining" would
   * find nothing and give level 0.
   */
  id: string
  /**
   * Taken from the record's own type, so a project whose key the state can't contain doesn't
   * compile.
   */
  key: PlanetResearchLevel['research_key']
  name: string
  description: string
}

/** 0 for a research that hasn't begun. */
export const researchLevelOf = ({ researches }: PlanetState, key: ResearchProject['key']) =>
  researches?.find(({ research_key }) => research_key === key)?.level ?? 0

/**
 * `researchPrice` doesn't know this limit: for level 5 it still returns 3000, so a caller has to
 * compare the level first. The five steps cost 500, 1000, 1500, 2000 and 2500 Coins, 7500
 * together.
 */
export const MAX_RESEARCH_LEVEL = 5
/** In Coins, from this level to the next. */
export const researchPrice = (level: number) => 500 * (level + 1)

/**
 * Being an array, it isn't checked for completeness: a new `research_key` compiles without an
 * entry here. The percentages are only text, and no function in this module calculates with them.
 */
export const PlanetResearchList: ResearchProject[] = [
  {
    id: 'res_mining',
    key: 'mining',
    name: 'Eficiencia de Minería',
    description: 'Aumenta el Hashrate base en un 10% por nivel.',
  },
  {
    id: 'res_storage',
    key: 'storage',
    name: 'Logística de Almacén',
    description: 'Aumenta el límite de almacenamiento en un 20% por nivel.',
  },
  {
    id: 'res_defense',
    key: 'defense',
    name: 'Protocolos de Defensa',
    description: 'Aumenta el daño de todas las torres en un 15% por nivel.',
  },
  {
    id: 'res_engineering',
    key: 'engineering',
    name: 'Ingeniería Avanzada',
    description: 'Reduce el costo de construcción en un 10% por nivel.',
  },
]

export interface ForgeRecipe {
  /**
   * Can't be derived from `result`: "fleet_satellite" makes "orbital_satellite_v1".
   */
  id: string
  name: string
  /**
   * Decides how `result` and `blueprint` are to be read. In the list below, the refinery and parts
   * recipes have no blueprint, while each fleet and building recipe names one. The type doesn't
   * enforce this.
   */
  category: 'refinery' | 'parts' | 'fleet' | 'buildings'
  /** The item that it makes. Those in `buildings` are kits that can be built on a slot. */
  result: string
  /** How many of each item one unit needs. */
  ingredients: Record<string, number>
  /**
   * Means nothing without `currency`: 50 is Coins for the violet alloy, but fuegos for the
   * satellite.
   */
  price: number
  /**
   * Tells which balance of `PlanetState` the price compares with: `walletBalance` for coins,
   * `firesBalance` for fuegos.
   */
  currency: 'coins' | 'fuegos'
  /** The level that the command centre must have. */
  commandLevel: number
  /** A fleet recipe needs this blueprint once, a building each time. */
  blueprint?: string
}

/**
 * Spread into a recipe, it sets price and currency together, so that neither is forgotten. Without
 * `as const` the currency would widen to `string`, and the recipe would no longer fit
 * `ForgeRecipe`.
 */
const coins = (price: number) => ({ price, currency: 'coins' as const })
const fires = (price: number) => ({ price, currency: 'fuegos' as const })

/**
 * Item keys are plain strings here, so a misspelt ingredient compiles but matches no inventory
 * row. No recipe has a lower `commandLevel` than the recipes of its ingredients; otherwise it
 * would be unlocked before its parts can be forged. Costs add up along the chain: an attack ship
 * takes 5 frames, 2 violet alloys and 3 power cores, which come to 400 scrap, 45 vazeduri red, 20
 * cryon blue, 15 aurum yellow and 260 Coins, before its own 100 fuegos.
 */
export const PlanetForgeRecipes: ForgeRecipe[] = [
  {
    id: 'refine_violet_alloy',
    name: 'Aleación Violeta',
    category: 'refinery',
    result: 'violet_alloy',
    ingredients: { vazeduri_red: 10, cryon_blue: 10 },
    ...coins(50),
    commandLevel: 1,
  },
  {
    id: 'refine_emerald_glass',
    name: 'Vidrio Esmeralda',
    category: 'refinery',
    result: 'emerald_glass',
    ingredients: { cryon_blue: 10, aurum_yellow: 10 },
    ...coins(50),
    commandLevel: 1,
  },
  {
    id: 'refine_amber_crystal',
    name: 'Cristal Ámbar',
    category: 'refinery',
    result: 'amber_crystal',
    ingredients: { vazeduri_red: 10, aurum_yellow: 10 },
    ...coins(50),
    commandLevel: 1,
  },
  {
    id: 'refine_stellar_iridium',
    name: 'Iridio Estelar',
    category: 'refinery',
    result: 'stellar_iridium',
    ingredients: { vazeduri_red: 15, cryon_blue: 15, aurum_yellow: 15 },
    ...coins(200),
    commandLevel: 2,
  },
  {
    id: 'part_structure_frame',
    name: 'Marco Estructural',
    category: 'parts',
    result: 'structure_frame',
    ingredients: { scrap: 50, vazeduri_red: 5 },
    ...coins(20),
    commandLevel: 1,
  },
  {
    id: 'part_logic_circuit',
    name: 'Circuito Lógico',
    category: 'parts',
    result: 'logic_circuit',
    ingredients: { scrap: 50, cryon_blue: 5 },
    ...coins(20),
    commandLevel: 1,
  },
  {
    id: 'part_power_core',
    name: 'Núcleo de Energía',
    category: 'parts',
    result: 'power_core',
    ingredients: { scrap: 50, aurum_yellow: 5 },
    ...coins(20),
    commandLevel: 1,
  },
  {
    id: 'fleet_scout_vehicle',
    name: 'Vehículo Explorador',
    category: 'fleet',
    result: 'scout_vehicle_v1',
    ingredients: { structure_frame: 2, power_core: 1 },
    ...coins(300),
    commandLevel: 1,
    blueprint: 'blueprint_scout_vehicle',
  },
  {
    id: 'fleet_satellite',
    name: 'Satélite de Escaneo',
    category: 'fleet',
    result: 'orbital_satellite_v1',
    ingredients: { logic_circuit: 3, stellar_iridium: 1 },
    ...fires(50),
    commandLevel: 2,
    blueprint: 'blueprint_satellite',
  },
  {
    id: 'fleet_robot',
    name: 'Robot Humanoide',
    category: 'fleet',
    result: 'humanoid_droid_v1',
    ingredients: { structure_frame: 2, logic_circuit: 2, amber_crystal: 1 },
    ...fires(40),
    commandLevel: 2,
    blueprint: 'blueprint_robot',
  },
  {
    id: 'fleet_attack_ship',
    name: 'Nave de Ataque',
    category: 'fleet',
    result: 'fighter_ship_v1',
    ingredients: { structure_frame: 5, violet_alloy: 2, power_core: 3 },
    ...fires(100),
    commandLevel: 2,
    blueprint: 'blueprint_attack_ship',
  },
  {
    id: 'fleet_defense_ship',
    name: 'Nave de Defensa',
    category: 'fleet',
    result: 'defense_frigate_v1',
    ingredients: { structure_frame: 6, emerald_glass: 2, logic_circuit: 2 },
    ...fires(100),
    commandLevel: 2,
    blueprint: 'blueprint_defense_ship',
  },
  {
    id: 'build_mining_node',
    name: 'Nodo de Minería',
    category: 'buildings',
    result: 'node',
    ingredients: { structure_frame: 3, logic_circuit: 1 },
    ...fires(50),
    commandLevel: 1,
    blueprint: 'blueprint_node',
  },
  {
    id: 'build_radar_station',
    name: 'Estación de Radar',
    category: 'buildings',
    result: 'radar',
    ingredients: { structure_frame: 2, logic_circuit: 4 },
    ...fires(80),
    commandLevel: 2,
    blueprint: 'blueprint_radar',
  },
  {
    id: 'build_power_plant',
    name: 'Planta de Energía',
    category: 'buildings',
    result: 'power_plant',
    ingredients: { structure_frame: 4, power_core: 4, amber_crystal: 1 },
    ...fires(120),
    commandLevel: 2,
    blueprint: 'blueprint_power_plant',
  },
  {
    id: 'build_factory',
    name: 'Fábrica',
    category: 'buildings',
    result: 'factory',
    ingredients: { structure_frame: 10, logic_circuit: 5, power_core: 5 },
    ...fires(200),
    commandLevel: 2,
    blueprint: 'blueprint_factory',
  },
  {
    id: 'build_storage',
    name: 'Almacén Logístico',
    category: 'buildings',
    result: 'storage',
    ingredients: { structure_frame: 8, logic_circuit: 2 },
    ...fires(100),
    commandLevel: 1,
    blueprint: 'blueprint_storage',
  },
  {
    id: 'build_research_center',
    name: 'Centro de Investigación',
    category: 'buildings',
    result: 'research_center',
    ingredients: { logic_circuit: 10, stellar_iridium: 2 },
    ...fires(250),
    commandLevel: 3,
    blueprint: 'blueprint_research',
  },
]
