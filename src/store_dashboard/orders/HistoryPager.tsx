/*
 * Shows which rows of a paged list are in view and offers buttons for the neighbouring and the
 * numbered pages. The caller holds the page and changes it through onPage.
 */
import { formatCount } from '@/core/format'
import { Button } from '@/ui/Button'
import { pageWindow } from './pageWindow'

export function HistoryPager({
  page,
  size,
  total,
  onPage,
}: {
  /**
   * Counts from zero; only the button texts add one.
   */
  page: number
  size: number
  total: number
  onPage: (page: number) => void
}) {
  // An empty list gives 0 pages and a single full page gives 1; neither needs a pager.
  const pages = Math.ceil(total / size)
  if (pages <= 1) return null
  // With 45 rows at 20 a page, page 2 runs from 41 to 45, because the total caps the 60 that the
  // sum would give.
  const [first, last] = [page * size + 1, Math.min((page + 1) * size, total)]
  // Disables itself beyond either end: on page 0 the previous button aims at -1, on the last page
  // the next one aims at pages.
  const turn = (to: number, label: string) => (
    <Button
      look="quiet"
      size="small"
      className="px-2.5! whitespace-nowrap"
      disabled={to < 0 || to >= pages}
      onClick={() => onPage(to)}
    >
      {label}
    </Button>
  )
  return (
    <nav
      aria-label="Páginas del historial"
      className="flex flex-wrap items-center justify-center gap-3 sm:justify-between"
    >
      <span className="text-note text-faint">
        Mostrando {formatCount(first)}–{formatCount(last)} de {formatCount(total)}
      </span>
      <span className="flex flex-wrap justify-center gap-1">
        {turn(page - 1, '← Ant.')}
        {pageWindow(page, pages).map((index) => (
          <Button
            key={index}
            look={index === page ? 'main' : 'quiet'}
            size="small"
            className="min-w-9 px-1.5!"
            aria-current={index === page ? 'page' : undefined}
            onClick={() => onPage(index)}
          >
            {index + 1}
          </Button>
        ))}
        {turn(page + 1, 'Sig. →')}
      </span>
    </nav>
  )
}
