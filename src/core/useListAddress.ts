import { useSearchParams } from 'react-router'
import { toNumber } from './numbers'

/**
 * A list's filters and page, kept in the address: they survive the back button and a reload.
 * Another filter begins at the first page again.
 */
export function useListAddress<Name extends string>(...names: Name[]) {
  const [params, setParams] = useSearchParams()
  const write = (changes: Record<string, string>) =>
    setParams((current) => {
      const next = new URLSearchParams(current)
      for (const [name, value] of Object.entries(changes)) {
        if (value) next.set(name, value)
        else next.delete(name)
      }
      return next
    })
  return {
    filters: Object.fromEntries(names.map((name) => [name, params.get(name) ?? ''])) as Record<
      Name,
      string
    >,
    offset: Math.max(0, Math.trunc(toNumber(params.get('offset')))),
    setFilter: (name: Name, value: string) => write({ [name]: value, offset: '' }),
    setOffset: (offset: number) => write({ offset: offset > 0 ? String(offset) : '' }),
  }
}
