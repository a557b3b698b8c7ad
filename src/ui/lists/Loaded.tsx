import { CloudOff } from 'lucide-react'
import type { ReactNode } from 'react'
import { Boundary, Drawn } from '@/ui/Boundary'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { EmptyState } from '@/ui/EmptyState'
import { ListSkeleton } from '@/ui/Skeleton'
import { eachAlone } from './eachAlone'
import { List } from './List'

/** Something asked of the back end: what `useQuery` gives fits. */
export interface Read<Data> {
  data: Data | undefined
  isError: boolean
  refetch: () => unknown
  isFetching?: boolean
  /** It waits for the network to come back. */
  isPaused?: boolean
  /** The data belong to the page or filter before; the right ones are on their way. */
  isPlaceholderData?: boolean
  errorUpdateCount?: number
}

/** The same read, of a part of its answer: `partOf(history, (page) => page.rows)`. */
export function partOf<Data, Part>(read: Read<Data>, pick: (data: Data) => Part): Read<Part> {
  const { data, isError, refetch, isFetching, isPaused, isPlaceholderData, errorUpdateCount } = read
  const state = { isError, refetch, isFetching, isPaused, isPlaceholderData, errorUpdateCount }
  try {
    return { ...state, data: data === undefined ? undefined : pick(data) }
  } catch (error) {
    // Thrown here it would take the whole screen; so the section says that it can't be read.
    console.error('Respuesta incompleta:', error)
    return { ...state, data: undefined, isError: true }
  }
}

/** What is at hand already, for a piece that demands a read. */
export const atHand = <Data,>(data: Data): Read<Data> => ({ data, isError: false, refetch() {} })

/** Whether no answer is there and none is about to come; for a screen that places `ReadFailure` itself. */
export const hasFailed = (read: Read<unknown>): boolean =>
  // Each new try clears `isError`: a poll would swap the failure for the skeleton and back.
  read.data === undefined && Boolean(read.isError || read.isPaused || read.errorUpdateCount)

export interface LoadedProps<Data> {
  read: Read<Data>
  /** Said when there is no answer to show: "No pudimos leer tus pedidos". */
  failure?: string
  /** What the back end said of it. */
  detail?: ReactNode
  /** Keeps the place meanwhile; that of a list, unless another is given. */
  skeleton?: ReactNode
}

/** For a place that says the failure in its own words. */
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

/** Reading the same answer again would break again, and the fault may be missing code. */
const ANOTHER_START = { ...atHand(undefined), refetch: () => window.location.reload() }

/**
 * Shows an answer only once there is one. Until then a skeleton stands there, or the failure with
 * "Reintentar". An answer whose refresh failed stays, under a line that says so.
 * One that can't be drawn costs only its own section, until the next answer.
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
    // Without a box of its own, so that the content lies in the caller's grid.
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

/** What stands for an answer without rows: a sentence in a card, or whatever the caller drew. */
export const NoRows = ({ children }: { children: ReactNode }) =>
  typeof children === 'string' ? (
    <div className="rounded-card border border-line bg-panel">
      <EmptyState title={children} />
    </div>
  ) : (
    children
  )

/** A list of what was read. Its empty text is for an answer without rows, never for a failure. */
export function LoadedList<Row>({
  label,
  empty,
  children,
  ...loaded
}: LoadedProps<readonly Row[]> & {
  label: string
  /** A sentence, or an `EmptyState` with what to do about it. */
  empty: ReactNode
  /** One `ListRow`, with its key. */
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
