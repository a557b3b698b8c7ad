// Speeds are board pixels for each ms, times are ms.

export interface EnemyKind {
  color: string
  hpBase: number
  speedBase: number
  radius: number
  reward: number
}

export const DefenderEnemyTypes = {
  troll: { color: '#ff2a2a', hpBase: 80, speedBase: 0.05, radius: 12, reward: 10 },
  hacker: { color: '#8a2be2', hpBase: 50, speedBase: 0.08, radius: 10, reward: 15 },
  inflacion: { color: '#ff8c00', hpBase: 250, speedBase: 0.03, radius: 16, reward: 30 },
} satisfies Record<string, EnemyKind>
export type EnemyKey = keyof typeof DefenderEnemyTypes

export interface TowerKind {
  name: string
  cost: number
  color: string
  damage: number
  range: number
  /** The time between two shots. */
  fireRate: number
  type: 'normal' | 'slow' | 'poison' | 'aoe'
  /** What the tower does, after its name: "Criogénica: frena a los enemigos". */
  purpose: string
}

/** In the order in which they are offered. */
export const DefenderTowerTypes = {
  basica: {
    name: 'Antivirus',
    cost: 50,
    color: '#3b82f6',
    damage: 25,
    range: 120,
    fireRate: 800,
    type: 'normal',
    purpose: 'dispara al más débil',
  },
  hielo: {
    name: 'Criogénica',
    cost: 80,
    color: '#a5f2f3',
    damage: 10,
    range: 100,
    fireRate: 1200,
    type: 'slow',
    purpose: 'frena a los enemigos',
  },
  veneno: {
    name: 'Corrosiva',
    cost: 100,
    color: '#32cd32',
    damage: 5,
    range: 110,
    fireRate: 700,
    type: 'poison',
    purpose: 'envenena a los enemigos',
  },
  aoe: {
    name: 'Explosiva',
    cost: 150,
    color: '#ff4500',
    damage: 40,
    range: 140,
    fireRate: 2000,
    type: 'aoe',
    purpose: 'daña a varios a la vez',
  },
} satisfies Record<string, TowerKind>
export type TowerKey = keyof typeof DefenderTowerTypes
export const TOWER_KEYS = Object.keys(DefenderTowerTypes) as TowerKey[]

export const SLOW_MS = 3900
export const POISON = { ms: 4000, biteMs: 500, damage: 5 }
export const EXPLOSION_RADIUS = 90

/** Between the end of a wave and the beginning of the next. */
export const WAVE_PAUSE_MS = 4000

// Checked, as keys also come from outside: from stored towers and from a mission's waves.
export const isTowerKey = (key: unknown): key is TowerKey =>
  typeof key === 'string' && Object.hasOwn(DefenderTowerTypes, key)
export const isEnemyKey = (key: unknown): key is EnemyKey =>
  typeof key === 'string' && Object.hasOwn(DefenderEnemyTypes, key)
