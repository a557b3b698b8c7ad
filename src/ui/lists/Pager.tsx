import type { ReactNode } from 'react'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { pageWindow } from './pageWindow'

export interface Paging {
  /** Counted from 1. */
  page: number
  setPage: (page: number) => void
  pages: number
  total: number
  /** Rows on a page. */
  limit?: number
}

interface PagerProps {
  /** The list, as `usePagedList` gives it. */
  of: Paging
  label?: string
  /** The text for the rows in sight; null for none. */
  range?: ((first: number, last: number, total: number) => string) | null
  previous?: ReactNode
  next?: ReactNode
  /** Adds a button for each page near this one. */
  hasNumbers?: boolean
  /** Called after a change of page, to scroll to the first row where that is far above. */
  onTurn?: () => void
  /** Stands between the two buttons. */
  children?: ReactNode
}

const usualRange = (first: number, last: number, total: number) =>
  `Mostrando ${first} - ${last} de ${total}`

/** Says which part of a long list shows, and leads to its other pages. */
export function Pager({
  of: { page, setPage, pages, total, limit = total },
  label = 'Páginas',
  range = usualRange,
  previous = 'Anterior',
  next = 'Siguiente',
  hasNumbers = false,
  onTurn,
  children,
}: PagerProps) {
  const turnTo = (to: number) => ({
    size: 'small' as const,
    disabled: to < 1 || to > pages,
    className: cx(hasNumbers && 'min-w-9 px-2.5!'),
    onClick: () => {
      setPage(to)
      onTurn?.()
    },
  })
  return (
    <nav
      aria-label={label}
      className={cx(
        'flex flex-wrap items-center gap-x-3 gap-y-2',
        range ? 'justify-between' : 'justify-center',
      )}
    >
      {range && (
        <span className="text-note text-faint">
          {range((page - 1) * limit + 1, Math.min(page * limit, total), total)}
        </span>
      )}
      <span
        className={cx(
          'flex flex-wrap items-center justify-center gap-1',
          !hasNumbers && 'sm:gap-2',
        )}
      >
        <Button look="quiet" {...turnTo(page - 1)}>
          {previous}
        </Button>
        {hasNumbers && (
          <span
            className={cx(
              'flex justify-center gap-1',
              // On a phone, the numbers don't fit between the two words.
              !range && 'max-sm:order-first max-sm:w-full',
            )}
          >
            {pageWindow(page, pages).map((number) => (
              <Button
                key={number}
                look={number === page ? 'main' : 'quiet'}
                aria-current={number === page ? 'page' : undefined}
                {...turnTo(number)}
              >
                {number}
              </Button>
            ))}
          </span>
        )}
        {children}
        <Button look="quiet" {...turnTo(page + 1)}>
          {next}
        </Button>
      </span>
    </nav>
  )
}
