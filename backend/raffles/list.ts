/*
 * Answers a query for the raffle list. Each stored raffle is first turned into the item that the
 * viewer would see, because the privacy rule, the filters and the ranks work on those items. The
 * matches are then sorted and cut into pages.
 */
import type { Request } from 'express'
import { plainText } from '@/core/search'
import type { RaffleListItem, RaffleListPage, RaffleSort } from '@/raffles/records'
import type { StoredUser, World } from '../server/world.ts'
import { listItemOf } from './views.ts'

const PAGE_SIZE = 24

/**
 * A raffle without a readable date counts as ending last.
 */
const endOf = ({ scheduledDrawAt, endsAt }: RaffleListItem) =>
  Date.parse(scheduledDrawAt ?? endsAt ?? '') || Number.MAX_SAFE_INTEGER

/** Raffles with a higher rank come first. */
const RANKS: Record<RaffleSort, (raffle: RaffleListItem) => number> = {
  created: ({ createdAt }) => Date.parse(createdAt),
  // Negated, so the earliest end has the highest rank.
  ending: (raffle) => -endOf(raffle),
  pot: ({ potFires, potCoins }) => potFires || potCoins,
  sold: ({ numbersSold }) => numbersSold,
}

export const takesPart = ({ myNumbers }: RaffleListItem) => Boolean(myNumbers?.length)

export function listRaffles(
  world: World,
  query: Request['query'],
  viewer?: StoredUser,
): RaffleListPage {
  const search = typeof query.search === 'string' ? plainText(query.search.trim()) : ''
  // A filter comes as `mode[]`, with one value or several. Without it, the raffle's own value is
  // compared with itself and passes.
  const passes = (raffle: RaffleListItem, field: 'visibility' | 'status' | 'mode') =>
    [query[`${field}[]`] ?? raffle[field]].flat().includes(raffle[field])
  // A private raffle is listed only for its host, for participants, and for people who search for its code.
  const isKnown = (raffle: RaffleListItem) =>
    raffle.visibility !== 'private' ||
    raffle.hostId === viewer?.id ||
    raffle.code === search ||
    takesPart(raffle)
  // A lookup in a map finds only the four keys above, so a `sortBy` like "toString" falls back to
  // `created`.
  const rank = new Map(Object.entries(RANKS)).get(query.sortBy as string) ?? RANKS.created

  const found = world.raffles
    .map((raffle) => listItemOf(raffle, viewer))
    .filter(isKnown)
    .filter((one) => passes(one, 'visibility') && passes(one, 'status') && passes(one, 'mode'))
    .filter(({ name, code }) => plainText(name).includes(search) || code.includes(search))
    .toSorted((one, other) => rank(other) - rank(one) || RANKS.created(other) - RANKS.created(one))
  // Missing, unreadable, zero and negative pages become 1, and "2.7" becomes 2, which shows items
  // 25 to 48.
  const page = Math.max(1, Math.trunc(Number(query.page)) || 1)
  return {
    raffles: found.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE),
    total: found.length,
    page,
    totalPages: Math.max(1, Math.ceil(found.length / PAGE_SIZE)),
  }
}
