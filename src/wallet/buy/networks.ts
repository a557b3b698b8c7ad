import type { UsdtNetwork } from '../records'

/** The names of each network, and how long it takes. */
export const NETWORKS: Record<
  UsdtNetwork,
  Record<'name' | 'short' | 'tag' | 'time' | 'blocks' | 'hashSample' | 'hashKind', string>
> = {
  usdt_tron: {
    name: 'TRON (TRC20)',
    short: 'TRON',
    tag: '(TRON/TRC20)',
    time: '~1 min',
    blocks: '19 bloques TRON',
    hashSample: 'a1b2c3d4...',
    hashKind: 'TRON (64 caracteres hex)',
  },
  usdt_bsc: {
    name: 'BSC (BEP20)',
    short: 'BSC',
    tag: '(BSC/BEP20)',
    time: '~3 min',
    blocks: '15 bloques BSC',
    hashSample: '0x...',
    hashKind: 'BSC (0x...)',
  },
}
