import { readStoredJson, writeStored } from '@/core/storage'
import type { WireId } from '@/core/wire'
import type { Cart } from '../sale/cart'
import type { TableAccount } from './account'

/** A payment's lines that are still to be taken off their table. */
export interface Release {
  saleKey: string
  label: string
  /** The account that they are to be taken from. */
  account: TableAccount
  gone: Cart
  paidAt: number
  /** A write of it went out and got no answer, so it may be done already. */
  mayBeDone?: boolean
}

/** What this device still has to take off the store's tables, oldest first. */
export interface Releases {
  all: () => Release[]
  /** Adds one, or puts it in the place of its sale's. */
  keep: (release: Release) => void
  drop: (release: Release) => void
}

/** They are stored, or a reload would leave paid lines on a table to be charged again. */
export function releasesOf(storeId: WireId): Releases {
  const key = `pos_table_releases_${storeId}`
  let unstored: Release[] | null = null
  const all = () => {
    const stored = unstored ?? readStoredJson<Release[]>(key)
    return Array.isArray(stored) ? stored : []
  }
  const besides = ({ saleKey }: Release) => all().filter((one) => one.saleKey !== saleKey)
  const write = (releases: Release[]) => {
    unstored = writeStored(key, releases.length > 0 ? releases : null) ? null : releases
  }
  return {
    all,
    keep: (release) =>
      write([...besides(release), release].toSorted((a, b) => a.paidAt - b.paidAt)),
    drop: (release) => write(besides(release)),
  }
}
