import type { ArenaCharacter } from '@/games/arena/matchRecords'

const free = { free: true, unlocked: true, unlock_cost_fires: 0 }

export const CHARACTERS: ArenaCharacter[] = [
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

export const FIRST_CHARACTER = CHARACTERS[0]!.id

interface Strength {
  maxHp: number
  /** In tiles per second. */
  speed: number
  damage: number
  /** The seconds between two attacks. */
  reload: number
  /** How far a blow or a shot reaches, in tiles. */
  reach: number
  isShooter: boolean
}

/**
 * Fighters at close range hit harder and move faster, so that equally good players win equally
 * often with each character.
 */
const STRENGTHS: Record<string, Strength> = {
  nova_blade: { maxHp: 135, speed: 5.4, damage: 34, reload: 0.45, reach: 1.5, isShooter: false },
  pulse_gunner: { maxHp: 90, speed: 4.3, damage: 19, reload: 0.32, reach: 8, isShooter: true },
  iron_orbit: { maxHp: 155, speed: 4.9, damage: 38, reload: 0.58, reach: 1.5, isShooter: false },
  void_star: { maxHp: 80, speed: 5.1, damage: 21, reload: 0.4, reach: 9, isShooter: true },
}

export const strengthOf = (characterId: string): Strength =>
  STRENGTHS[characterId] ?? STRENGTHS[FIRST_CHARACTER]!
