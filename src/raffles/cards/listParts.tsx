import type { ReactNode } from 'react'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { EmptyState } from '@/ui/EmptyState'
import { Spinner } from '@/ui/Spinner'

export const LIST_FAILURE = 'Error al cargar rifas'

export const LoadingRaffles = () => (
  <EmptyState icon={<Spinner className="size-8" />} title="Cargando rifas..." />
)

/** Cards in up to three columns, which appear one after the other. */
export const CardGrid = ({ children }: { children: ReactNode }) => (
  <ul
    aria-label="Rifas"
    className="appear-in-turn grid grid-cols-1 gap-4 md:grid-cols-2 xl:grid-cols-3"
  >
    {children}
  </ul>
)

export const ListHeader = ({
  title,
  note,
  children,
}: {
  title: string
  note: string
  children: ReactNode
}) => (
  <header className="flex flex-wrap items-center justify-between gap-3">
    <div>
      <h1 className="text-title">{title}</h1>
      <p className="text-soft">{note}</p>
    </div>
    <div className="flex gap-2 max-sm:w-full max-sm:*:grow">{children}</div>
  </header>
)

export interface Tally {
  label: string
  /** Undefined until the answer is there: a zero looks like a result. */
  value: ReactNode
  colour?: string
}

/** The figures above a list, in one low strip: a phone's screen belongs to the raffles. */
export const Tallies = ({ tallies, columns }: { tallies: Tally[]; columns: string }) => (
  <Card className="px-3! py-3! sm:px-5!">
    <dl className={cx('grid gap-2', columns)}>
      {tallies.map(({ label, value, colour }) => (
        <div key={label}>
          <dt className="text-[0.6875rem] text-soft sm:text-note">{label}</dt>
          <dd className={cx('text-section wrap-anywhere sm:text-title', colour)}>{value ?? '–'}</dd>
        </div>
      ))}
    </dl>
  </Card>
)
