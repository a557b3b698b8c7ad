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
  /** How many rows the pages before have, for a list with a `limit`. */
  offset: number
}

interface PagedList<
  Name extends string,
  Answer,
  Row,
  Key extends QueryKey,
> extends ListStart<Name> {
  query: (asked: Asked<Name>) => UseQueryOptions<Answer, Error, Answer, Key>
  /** Picks the page's rows and the count of all rows out of the answer. */
  pageOf: (answer: Answer) => {
    rows?: readonly Row[]
    total?: WireNumber
    /** The number of pages, where the back end decides how many rows one has. */
    pages?: number
  }
}

/**
 * A list that the back end filters, orders and pages; the address holds all three, as with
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
    // The page before stays until the next one has come.
    placeholderData: keepPreviousData,
    ...query({ ...list, offset: (page - 1) * limit }),
  })

  const answer = read.data && pageOf(read.data)
  const total = toNumber(answer?.total)
  const pages = Math.max(1, answer?.pages ?? Math.ceil(total / (limit || Infinity)))

  // A page may be gone: the link is old, or its last row was deleted.
  const isPastTheEnd = read.isSuccess && !read.isPlaceholderData && page > pages
  useEffect(() => {
    if (isPastTheEnd) leavePage(pages)
  }, [isPastTheEnd, pages, leavePage])

  const rows = partOf(read, () => answer?.rows ?? [])
  // No rows beyond the last page, or for the filters before, doesn't mean that the list is empty.
  const tellsNothing = rows.data?.length === 0 && (isPastTheEnd || read.isPlaceholderData)
  return {
    ...list,
    read,
    rows: tellsNothing ? { ...rows, data: undefined } : rows,
    total,
    pages,
  }
}
