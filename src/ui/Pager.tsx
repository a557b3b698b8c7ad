/*
 * Tells which rows of a list are in view and steps one `limit` back or forward. It keeps no
 * position: a click only reports the new offset, which the caller must pass back in.
 */
import { Button } from './Button'

export interface Paging {
  /**
   * Counts from 0; the text shown adds 1.
   */
  offset: number
  limit: number
  total: number
  onOffset: (offset: number) => void
}

/** Where a long list stands, with the way to its neighbours. */
export function Pager({ offset, limit, total, onOffset }: Paging) {
  // Offset 40, limit 20 and total 45 give 45, which also disables the next button.
  const last = Math.min(offset + limit, total)
  return (
    <div className="flex items-center justify-between gap-3">
      <span className="text-note text-faint">
        {total > 0
          ? `Mostrando ${Math.min(offset + 1, total)} - ${last} de ${total}`
          : 'Sin resultados'}
      </span>
      <span className="flex gap-2">
        <Button
          look="quiet"
          size="small"
          disabled={offset === 0}
          onClick={() => onOffset(Math.max(0, offset - limit))}
        >
          Anterior
        </Button>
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
