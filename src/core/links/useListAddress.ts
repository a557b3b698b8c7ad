import { useState } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import { toNumber } from '@/core/numbers'
import type { Sort } from '@/ui/lists/tableColumns'

export interface ListStart<Name extends string> {
  /** Each filter with its value at the start. */
  filters?: Record<Name, string>
  /** Rows on a page. */
  limit?: number
}

/**
 * A list's filters, order and page, kept in the address under its name (`?orders.status=paid`).
 * They survive a reload and Back, and add no step to the history. Changing the filter or order
 * leads to the first page. A list without a name, as in a dialog, keeps nothing.
 */
export function useListAddress<Name extends string = never>(
  list: string | null,
  { filters: defaults, limit }: ListStart<Name> = {},
) {
  const [params] = useSearchParams()
  const navigate = useNavigate()
  const [unnamed, setUnnamed] = useState<Record<string, string | undefined>>({})
  const atStart: Record<string, string> = { ...defaults, sort: '', page: '1' }
  const read = (name: string) =>
    (list === null ? unnamed[name] : params.get(`${list}.${name}`)) ?? atStart[name]!
  const write = (asked: Record<string, string | undefined>) => {
    const changes = { page: '1', ...asked }
    if (list === null) return setUnnamed((others) => ({ ...others, ...changes }))
    // The router's copy of the address lags behind: a second change would undo the first.
    const next = new URLSearchParams(window.location.search)
    // Without this, each change would open again the dialog that the address has opened.
    next.delete('open')
    for (const [name, value] of Object.entries(changes)) {
      if (value === undefined || value === atStart[name]) next.delete(`${list}.${name}`)
      else next.set(`${list}.${name}`, value)
    }
    void navigate({ search: next.toString(), hash: window.location.hash }, { replace: true })
  }

  const names = Object.keys(defaults ?? {})
  const filters = Object.fromEntries(names.map((name) => [name, read(name)]))
  const order = read('sort')
  return {
    filters: filters as Record<Name, string>,
    isFiltered: names.some((name) => read(name) !== atStart[name]),
    setFilters: (changes: Partial<Record<Name, string>>) => write(changes),
    clearFilters: () => write({ ...defaults }),
    /** For the control of one filter: `<FilterChoice {...list.filter('status')} />`. */
    filter: (name: Name) => ({
      value: read(name),
      onChange: (value: string) => write({ [name]: value }),
    }),
    sort: order ? { key: order.replace(/^-/, ''), isDescending: order.startsWith('-') } : null,
    setSort: (sort: Sort | null) =>
      write({ sort: sort ? `${sort.isDescending ? '-' : ''}${sort.key}` : '' }),
    limit,
    /** Counted from 1. */
    page: Math.max(1, Math.trunc(toNumber(read('page')))),
    setPage: (page: number) => write({ page: String(page) }),
    /** Leaves a page that doesn't exist, unless another one was chosen meanwhile. */
    leavePage: (to: number) => {
      const now = new URLSearchParams(window.location.search).get(`${list}.page`)
      if (list === null || now === params.get(`${list}.page`)) write({ page: String(to) })
    },
  }
}
