import {
  keepPreviousData,
  type QueryKey,
  useQuery,
  type UseQueryOptions,
} from '@tanstack/react-query'
import { useEffect } from 'react'
import { toNumber } from '@/core/numbers'
import type { WireNumber } from '@/core/wire'
import { partOf } from '@/ui/lists/Loaded'
import type { Sort } from '@/ui/lists/tableColumns'
import { type ListStart, useListAddress } from './useListAddress'

interface Asked<Name extends string> {
  filters: Record<Name, string>
  sort: Sort | null
  /** Counted from 1. */
  page: number
  /** How many rows come before the page, for a list with a `limit`. */
  offset: number
}

interface PagedList<
  Name extends string,
  Answer,
  Row,
  Key extends QueryKey,
> extends ListStart<Name> {
  query: (asked: Asked<Name>) => UseQueryOptions<Answer, Error, Answer, Key>
  /** Picks out of the answer the rows on the page, and the count of all. */
  pageOf: (answer: Answer) => {
    rows?: readonly Row[]
    total?: WireNumber
    /** Where the back end decides how many rows a page has. */
    pages?: number
  }
}

/**
 * A list that the back end filters, orders and pages; all three stand in the address, as with
 * `useListAddress`. `<DataTable list={list} read={list.rows} … />` shows it with its pager; any
 * other list takes `list.rows` and a `<Pager of={list} />`. `list.read` is the whole answer.
 */
export function usePagedList<Answer, Row, Key extends QueryKey, Name extends string = never>(
  name: string | null,
  { query, pageOf, ...start }: PagedList<Name, Answer, Row, Key>,
) {
  const list = useListAddress(name, start)
  const { page, leavePage, limit = 0 } = list
  const read = useQuery({
    // Until the next page has come, the one before stays in its place.
    placeholderData: keepPreviousData,
    ...query({ ...list, offset: (page - 1) * limit }),
  })

  const answer = read.data && pageOf(read.data)
  const total = toNumber(answer?.total)
  const pages = Math.max(1, answer?.pages ?? Math.ceil(total / (limit || Infinity)))

  // The page of an old link, or one whose last row was deleted, no longer exists.
  const isPastTheEnd = read.isSuccess && !read.isPlaceholderData && page > pages
  useEffect(() => {
    if (isPastTheEnd) leavePage(pages)
  }, [isPastTheEnd, pages, leavePage])

  const rows = partOf(read, () => answer?.rows ?? [])
  // An empty page beyond the end, or of the filters before, doesn't mean that there is nothing.
  const tellsNothing = rows.data?.length === 0 && (isPastTheEnd || read.isPlaceholderData)
  return {
    ...list,
    read,
    rows: tellsNothing ? { ...rows, data: undefined } : rows,
    total,
    pages,
  }
}
