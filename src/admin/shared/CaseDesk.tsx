import { ChevronRight } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { type WireId, sameId } from '@/core/wire'
import { cx } from '@/ui/cx'
import { LoadedList, type Read } from '@/ui/lists/Loaded'
import { useRowsInPlace } from '@/ui/lists/useRowsInPlace'
import { useActionsUnderWay } from './useAction'

/**
 * Cases that wait for a decision, with the open one beside the queue; on a phone it opens below its row. It
 * stays open while the queue is read again, as long as it is still there.
 */
export function CaseDesk<Case extends { id: WireId }>({
  label,
  cases: read,
  actsOn,
  failure,
  empty,
  head,
  foot,
  opens,
  titleOf,
  row,
  children,
}: {
  /** The name of the list. */
  label: string
  cases: Read<readonly Case[]>
  /** The `on` of a case's decision. */
  actsOn: (one: Case) => string
  failure: string
  empty: string
  head: ReactNode
  /** A pager, if there are several pages. */
  foot?: ReactNode
  /** The text for opening a row: "Ver documentos". */
  opens: string
  /** Tells a row from the others, such as a name. */
  titleOf: (one: Case) => string
  row: (one: Case) => ReactNode
  /** The open case, with its actions. */
  children: (one: Case, close: () => void) => ReactNode
}) {
  const [open, setOpen] = useState<Case | null>(null)
  const underWay = useActionsUnderWay()
  const isChanging = (one: Case) => underWay.includes(actsOn(one))
  const data = useRowsInPlace(read.data, { keyOf: ({ id }) => id, isChanging })
  const cases = { ...read, data }
  const hasOpen = cases.data?.some(({ id }) => sameId(id, open?.id)) ?? false
  const close = (id: WireId) => setOpen((one) => (sameId(one?.id, id) ? null : one))
  return (
    <div className="lg:w-97">
      {head}
      <p role="status" className="text-coin not-empty:mb-3">
        {open &&
          cases.data &&
          !hasOpen &&
          `${titleOf(open)} ya no está en esta lista: puede que otro administrador ya decidiera.`}
      </p>
      <LoadedList {...{ label, failure, empty }} read={cases}>
        {(one) => {
          const isOpen = sameId(one.id, open?.id)
          return (
            <li key={one.id} className={cx('scroll-mt-(--console-top)', isOpen && 'bg-accent/15')}>
              <div
                aria-busy={isChanging(one)}
                data-openable
                className="flex cursor-pointer items-center gap-2 p-4 transition-colors duration-150 hover:bg-ink/5 aria-busy:opacity-60"
              >
                <div className="min-w-0 flex-1">{row(one)}</div>
                <button
                  type="button"
                  title={opens}
                  aria-expanded={isOpen}
                  aria-label={`${opens}: ${titleOf(one)}`}
                  data-opener
                  onClick={() => setOpen(isOpen ? null : one)}
                >
                  <ChevronRight
                    className={cx(
                      'size-5 text-faint transition-transform duration-150',
                      isOpen && 'max-lg:rotate-90',
                    )}
                  />
                </button>
              </div>
              {isOpen && (
                <section
                  ref={showBelowRow}
                  aria-label={titleOf(one)}
                  className={cx(DESK, 'max-lg:p-4 max-lg:pt-0')}
                >
                  {children(one, () => close(one.id))}
                </section>
              )}
            </li>
          )
        }}
      </LoadedList>
      {foot && <div className="mt-4">{foot}</div>}
      {!hasOpen && (
        <div className={cx(DESK, 'max-lg:hidden')}>
          <p className="grid h-full place-content-center text-faint">
            Elige un caso de la lista para verlo aquí.
          </p>
        </div>
      )}
    </div>
  )
}

/** Scrolls to the row, as on a phone its case would open below the screen. */
function showBelowRow(section: HTMLElement | null): void {
  if (!section || getComputedStyle(section).position === 'fixed') return
  section.closest('li')!.scrollIntoView({ behavior: 'smooth' })
}

/** The open case fills the rest of a desktop's window, and scrolls by itself. */
const DESK = cx(
  'lg:fixed lg:top-(--console-top) lg:right-0 lg:bottom-0 lg:left-[calc(var(--rail)+27.25rem)]',
  'lg:overflow-y-auto lg:border-l lg:border-line lg:py-5 lg:pr-(--corner) lg:pl-6',
)
