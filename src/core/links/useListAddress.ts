import { useNavigate, useSearchParams } from 'react-router'
import { toNumber } from '@/core/numbers'
import type { Sort } from '@/ui/lists/tableColumns'

/**
 * A list's filters, order and page, kept in the address under its name (`?orders.status=paid`):
 * they survive a reload and the way back, yet add no step to the history. `filters` names each
 * one with its value at the start. Another filter or order begins at the first page again.
 */
export function useListAddress<Name extends string = never>(
  list: string,
  { filters: defaults, limit }: { filters?: Record<Name, string>; limit?: number } = {},
) {
  const [params] = useSearchParams()
  const navigate = useNavigate()
  const atStart: Record<string, string> = { ...defaults, sort: '', offset: '0' }
  const read = (name: string) => params.get(`${list}.${name}`) ?? atStart[name]!
  const write = (changes: Record<string, string | undefined>) => {
    // The router's own copy lags behind: a second change in a row would undo the first.
    const next = new URLSearchParams(window.location.search)
    for (const [name, value] of Object.entries({ offset: '0', ...changes })) {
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
    offset: Math.max(0, Math.trunc(toNumber(read('offset')))),
    setOffset: (offset: number) => write({ offset: String(offset) }),
  }
}
