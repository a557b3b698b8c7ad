import type { Biome } from '../planetRecords'

/** The planet's own words and colours, the same in both themes. */
export const PlanetItemIcons: Record<string, string> = {
  scrap: '⚙️',
  vazeduri_red: '🔥',
  cryon_blue: '❄️',
  aurum_yellow: '⚡',
  violet_alloy: '🟣',
  emerald_glass: '🟢',
  amber_crystal: '💎',
  stellar_iridium: '✨',
  structure_frame: '🏗️',
  logic_circuit: '🧠',
  power_core: '🔋',
  quantum_chip_v1: '⚛️',
  scout_vehicle_v1: '🛰️',
  orbital_satellite_v1: '📡',
  humanoid_droid_v1: '🤖',
  fighter_ship_v1: '🚀',
  defense_frigate_v1: '🛡️',
  coins: '💰',
  fuegos: '🔥',
  node: '⛏️',
  radar: '📡',
  factory: '🏭',
  storage: '📦',
  research_center: '🧪',
  power_plant: '⚡',
}

export const iconOf = (itemKey: string): string => PlanetItemIcons[itemKey] ?? '📦'
/** For example "vazeduri red". */
export const wordsOf = (itemKey: string | null | undefined): string =>
  itemKey?.replaceAll('_', ' ') ?? ''
export const capitalsOf = (itemKey: string | null | undefined): string =>
  wordsOf(itemKey).toUpperCase()

interface BiomeLook {
  label: string
  /** What a base in this biome gains. */
  bonus: string
  /** The colour of the light on the planet's page. */
  tint: string
  /** The colours of a sector on the map, before and after it was explored. */
  dim: string
  explored: string
}

const NIGHT = 'rgb(10 12 18 / 0.95)'
const tint = (...colours: string[]) =>
  `linear-gradient(135deg, ${colours.map((colour) => `rgb(${colour})`).join(', ')}, ${NIGHT})`

/** In the order of the map's legend. */
export const PlanetBiomes: Record<Biome, BiomeLook> = {
  frozen: {
    label: 'Frozen',
    bonus: '+15% suerte exploración',
    tint: tint('0 191 255 / 0.2', '240 248 255 / 0.2'),
    dim: '#1a3a5a',
    explored: '#2a5a8a',
  },
  wasteland: {
    label: 'Wasteland',
    bonus: '-20% costo construcción',
    tint: tint('210 105 30 / 0.2', '139 69 19 / 0.2'),
    dim: '#5a3a1a',
    explored: '#8a5a2a',
  },
  cybernetic: {
    label: 'Cybernetic',
    bonus: '+10% hashrate base',
    tint: tint('0 242 255 / 0.25'),
    dim: '#1a4a3a',
    explored: '#2a7a5a',
  },
  crystal: {
    label: 'Crystal',
    bonus: '+25% almacenamiento',
    tint: tint('255 255 255 / 0.3', '135 206 250 / 0.2'),
    dim: '#3a1a5a',
    explored: '#5a2a8a',
  },
  volcanic: {
    label: 'Volcanic',
    bonus: '+20% DC/h',
    tint: tint('255 69 0 / 0.3', '255 140 0 / 0.15'),
    dim: '#5a1a1a',
    explored: '#8a2a2a',
  },
}

/** An unknown biome looks cybernetic. */
export const biomeLook = (biome: string | null | undefined): BiomeLook =>
  PlanetBiomes[biome as Biome] ?? PlanetBiomes.cybernetic
