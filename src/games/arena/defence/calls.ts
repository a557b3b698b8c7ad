import { http } from '@/core/net/http'
import type {
  DefenderLevels,
  DefenderMyScore,
  DefenderRankEntry,
  DefenseTower,
  SentTower,
  UpgradeType,
} from '../defenceRecords'

interface Upgraded {
  success: boolean
  upgrades: DefenderLevels
  /** In Fires. */
  newBalance: number
}

export const loadDefenderUpgrades = (signal?: AbortSignal) =>
  http.get<Omit<Upgraded, 'newBalance'>>('/api/games/td-planet/upgrades', { signal })
export const buyDefenderUpgrade = (type: UpgradeType) =>
  http.post<Upgraded>('/api/games/td-planet/upgrades/buy', { type })

export const loadPlanetDefenses = (signal?: AbortSignal) =>
  http.get<{ success: boolean; towers: DefenseTower[] }>('/api/games/td-planet/defenses', {
    signal,
  })
/** Replaces the whole stored set. */
export const savePlanetDefenses = (towers: SentTower[]) =>
  http.post('/api/games/td-planet/save-defenses', { towers })

/** Buys this much of the game's own money (DC) for a running game, at one Coin each. */
export const buyGameMoney = (amount: number) =>
  http.post<{ success: boolean; newBalance: number }>('/api/games/td/buy-money', { amount })

// Sent directly: a game goes on without these answers, and only its own screen shows a refusal.
const direct = { isDirect: true }

export const loadDefenderRanking = (signal?: AbortSignal) =>
  http.get<{ ranking?: DefenderRankEntry[] }>('/api/games/td/ranking', {
    ...direct,
    signal,
    params: { limit: 15 },
  })
/** Null for a player who hasn't lost a game yet. */
export async function loadDefenderScore(signal?: AbortSignal): Promise<DefenderMyScore | null> {
  type Answer = { score?: DefenderMyScore | null } | undefined
  const answer = await http.get<Answer>('/api/games/td/my-score', { ...direct, signal })
  return answer?.score ?? null
}
export const sendDefenderScore = (waves_survived: number) =>
  http.post<{ wonPrize?: boolean }>('/api/games/td/score', { waves_survived }, direct)
