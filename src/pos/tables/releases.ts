import { rowsOf, readKept, record, asText } from '@/core/kept'
import { isOutcomeUnknown, statusOf } from '@/core/net/failures'
import { writeStored } from '@/core/storage'
import { type WireId } from '@/core/wire'
import { leftAtTable, type TableAccount, writesBetween } from '../sale/account'
import { type Cart, isSameGoods, shared, without } from '../sale/cart'
import { keptAccount, keptCart } from '../sale/keptSale'
import type { TableTabs } from './tableTabs'

export const TRIES_AT_A_BUSY_TABLE = 3

/** Paid lines that are still to be taken off their table. */
export interface Release {
  saleKey: string
  label: string
  /** The account that they are to be taken from. */
  account: TableAccount
  gone: Cart
  /** A write of it got no answer, so it may be done already. */
  mayBeDone?: boolean
}

export const keptRelease = record<Release>({
  saleKey: asText,
  label: asText,
  account: keptAccount,
  gone: keptCart,
})

/** What this device still has to take off the store's tables. */
export interface Releases {
  all: () => Release[]
  /** Adds a release, or replaces the one of the same sale. */
  keep: (release: Release) => void
  drop: (release: Release) => void
}

/** Stored on the device: if a reload forgets them, the paid lines are charged again. */
export function releasesOf(storeId: WireId): Releases {
  const key = `pos_table_releases_${storeId}`
  const all = () => readKept(key, rowsOf(keptRelease)) ?? []
  const besides = ({ saleKey }: Release) => all().filter((one) => one.saleKey !== saleKey)
  const write = (releases: Release[]) => {
    writeStored(key, releases.length > 0 ? releases : null)
  }
  return {
    all,
    keep: (release) => write([...besides(release), release]),
    drop: (release) => write(besides(release)),
  }
}

/**
 * Takes paid lines off their table, even while others write it. `isUnsure`: after many writes
 * equal lines may be the next guests', and stay. `twice`: lines that another till has taken off
 * since the payment was checked, most likely because it has charged them, too.
 */
export async function takeOff(
  release: Release,
  tabs: TableTabs,
  keep: Releases['keep'],
): Promise<{ account: TableAccount; isUnsure?: boolean; twice?: Cart }> {
  const { label } = release
  let { account, gone, mayBeDone } = release
  let twice: Cart | undefined
  for (let tries = 1; ; tries++) {
    const left = without(account.lines, gone)
    keep({ ...release, account, gone, mayBeDone: true })
    try {
      return { account: await tabs.write(label, left, account.version), twice }
    } catch (error) {
      if (!isOutcomeUnknown(error)) keep({ ...release, account, gone, mayBeDone })
      if (statusOf(error) !== 409 || tries === TRIES_AT_A_BUSY_TABLE) throw error
    }
    const current = await tabs.read(label, account)
    gone = shared(gone, leftAtTable(account, current))
    // After a write without an answer, this till may have taken them off itself.
    if (!release.mayBeDone) twice ??= without(gone, current.lines)
    if (shared(gone, current.lines).length === 0) return { account: current, twice }
    if (writesBetween(account, current) > 1) return { account: current, isUnsure: true }
    if (mayBeDone && isSameGoods(current.lines, left)) return { account: current }
    mayBeDone = false
    account = current
  }
}
