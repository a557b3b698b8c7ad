import { CloudOff } from 'lucide-react'
import type { ReactNode } from 'react'
import { Boundary, Drawn } from '@/ui/Boundary'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { EmptyState } from '@/ui/EmptyState'
import { ListSkeleton } from '@/ui/Skeleton'
import { eachAlone } from './eachAlone'
import { List } from './List'

/** A read from the back end, as `useQuery` gives it. */
export interface Read<Data> {
  data: Data | undefined
  isError: boolean
  refetch: () => unknown
  isFetching?: boolean
  /** Whether it waits for the network to come back. */
  isPaused?: boolean
  /** Whether the data still belong to the page or filter before. */
  isPlaceholderData?: boolean
  errorUpdateCount?: number
}

/** A part of a read's answer, as a read: `partOf(history, (page) => page.rows)`. */
export function partOf<Data, Part>(read: Read<Data>, pick: (data: Data) => Part): Read<Part> {
  const { data, isError, refetch, isFetching, isPaused, isPlaceholderData, errorUpdateCount } = read
  const state = { isError, refetch, isFetching, isPaused, isPlaceholderData, errorUpdateCount }
  try {
    return { ...state, data: data === undefined ? undefined : pick(data) }
  } catch (error) {
    // Thrown on, the error would break the whole screen, and not only this section.
    console.error('Respuesta incompleta:', error)
    return { ...state, data: undefined, isError: true }
  }
}

/** Data at hand as a read, for a component that takes one. */
export const atHand = <Data,>(data: Data): Read<Data> => ({ data, isError: false, refetch() {} })

/** Whether there is no answer, and none under way; for screens that place `ReadFailure`. */
export const hasFailed = (read: Read<unknown>): boolean =>
  // Each new try clears `isError`: a poll would swap the failure for the skeleton and back.
  read.data === undefined && Boolean(read.isError || read.isPaused || read.errorUpdateCount)

export interface LoadedProps<Data> {
  read: Read<Data>
  /** Said when there is no answer to show: "No pudimos leer tus pedidos". */
  failure?: string
  /** The back end's own text about the failure. */
  detail?: ReactNode
  /** Shown until the answer comes; by default that of a list. */
  skeleton?: ReactNode
}

/** A retry button, for a place with its own text about the failure. */
export const Retry = ({
  read,
  look = 'quiet',
}: {
  read: Read<unknown>
  look?: 'quiet' | 'plain'
}) => (
  <Button look={look} size="small" isBusy={read.isFetching} onClick={() => void read.refetch()}>
    Reintentar
  </Button>
)

export function ReadFailure({
  read,
  failure = 'No pudimos cargar esta información',
  detail,
}: Omit<LoadedProps<unknown>, 'skeleton'>) {
  return (
    <div role="alert" className="rounded-card border border-line bg-panel">
      <EmptyState icon={<CloudOff />} title={failure} action={<Retry read={read} />}>
        {read.isPaused ? 'Revisa tu conexión.' : detail}
      </EmptyState>
    </div>
  )
}

/** Only a reload helps where drawing fails: the same answer would fail again. */
const ANOTHER_START = { ...atHand(undefined), refetch: () => window.location.reload() }

/**
 * Shows an answer once there is one; until then a skeleton, or the failure with "Reintentar". If a
 * refresh fails, the old answer stays below a line that says so. An answer that can't be drawn
 * breaks only its own section, until the next one comes.
 */
export function Loaded<Data>({
  read,
  failure,
  detail,
  skeleton = <ListSkeleton />,
  children,
}: LoadedProps<Data> & { children: (data: Data) => ReactNode }) {
  const { data, isError, isPaused, isPlaceholderData } = read
  if (hasFailed(read) || (isPlaceholderData && isPaused)) {
    return <ReadFailure {...{ read, failure, detail }} />
  }
  if (data === undefined) return skeleton
  return (
    // It has no box of its own, so that the content is part of the caller's grid.
    <div
      aria-busy={isPlaceholderData}
      className={cx('contents', isPlaceholderData && '*:opacity-60')}
    >
      {isError && (
        <p role="status" className="col-span-full flex items-center gap-2 text-note text-soft">
          <CloudOff className="size-4 shrink-0 text-coin" />
          No se pudo actualizar.
          <Retry read={read} look="plain" />
        </p>
      )}
      <Boundary
        resetKey={data}
        fallback={() => <ReadFailure read={ANOTHER_START} failure={failure} />}
      >
        <Drawn data={data} draw={children} />
      </Boundary>
    </div>
  )
}

/** Stands for an answer without rows: a sentence in a card, or the caller's own element. */
export const NoRows = ({ children }: { children: ReactNode }) =>
  typeof children === 'string' ? (
    <div className="rounded-card border border-line bg-panel">
      <EmptyState title={children} />
    </div>
  ) : (
    children
  )

/** The rows of a read, as a list. `empty` shows for an answer without rows, never for a failure. */
export function LoadedList<Row>({
  label,
  empty,
  children,
  ...loaded
}: LoadedProps<readonly Row[]> & {
  label: string
  /** A sentence, or an `EmptyState` with what one can do. */
  empty: ReactNode
  /** Draws one `ListRow`, with its key. */
  children: (row: Row) => ReactNode
}) {
  return (
    <Loaded {...loaded}>
      {(rows) =>
        rows.length === 0 ? (
          <NoRows>{empty}</NoRows>
        ) : (
          <List label={label}>{rows.map(eachAlone(children))}</List>
        )
      }
    </Loaded>
  )
}
