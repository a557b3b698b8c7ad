import type { ReactNode } from 'react'
import { Button } from '@/ui/Button'

export interface Paging {
  offset: number
  limit: number
  total: number
  onOffset: (offset: number) => void
}

/** Where a long list stands, with the way to its neighbours; `children` stand between the two ways. */
export function Pager({
  offset,
  limit,
  total,
  onOffset,
  children,
}: Paging & { children?: ReactNode }) {
  const last = Math.min(offset + limit, total)
  return (
    <div className="flex flex-wrap items-center justify-between gap-x-3 gap-y-1">
      <span className="text-note text-faint">
        {total > 0
          ? `Mostrando ${Math.min(offset + 1, total)} - ${last} de ${total}`
          : 'Sin resultados'}
      </span>
      <span className="flex items-center gap-2">
        <Button
          look="quiet"
          size="small"
          disabled={offset === 0}
          onClick={() => onOffset(Math.max(0, offset - limit))}
        >
          Anterior
        </Button>
        {children}
        <Button
          look="quiet"
          size="small"
          disabled={last >= total}
          onClick={() => onOffset(offset + limit)}
        >
          Siguiente
        </Button>
      </span>
    </div>
  )
}
