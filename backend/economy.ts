/*
 * Answers two read-only requests: one for the two balances of the user who asks, one for the
 * exchange rates kept in the shared world. The state factory builds a new array, map and set of
 * rates on each call, so two worlds made from it share nothing.
 */
import type { FiatContext } from '@/core/fiat'
import type { Family } from './backend.ts'
import type { Movement } from './money.ts'

export interface EconomyState {
  movements: Movement[]
  /** Transfers that were carried out, by their `client_operation_id`. */
  transfers: Map<string, { success: true; amount: number; fee: number }>
  fiat: FiatContext
}

export const economyState = (): EconomyState => ({
  movements: [],
  transfers: new Map(),
  fiat: {
    bcvRate: { rate: 245.1 },
    operationalRate: { rate: 248.5 },
    buyRate: { rate: 243 },
    sellRate: { rate: 254 },
    config: { fires_per_usdt: 100, is_enabled: true },
  },
})

export const economy: Family = {
  routes(router, backend) {
    const { world } = backend
    router.get('/economy/balance', (req, res) => {
      const { coins_balance, fires_balance } = backend.userOf(req)
      res.json({ coins_balance, fires_balance })
    })
    router.get('/economy/fiat-context', (_req, res) => {
      res.json(world.fiat)
    })
  },
}
