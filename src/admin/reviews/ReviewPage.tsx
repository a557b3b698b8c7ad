import {
  type DefaultError,
  type QueryKey,
  useQuery,
  type UseQueryOptions,
} from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { useListAddress } from '@/core/links/useListAddress'
import { CardsInSight } from '@/core/screens/CardsInSight'
import { type DialogControl, PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { sameId } from '@/core/wire'
import { ChipRow } from '@/ui/ChipRow'
import { Loaded, NoRows, partOf } from '@/ui/lists/Loaded'
import { useRowsInPlace } from '@/ui/lists/useRowsInPlace'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { SectionHead } from '../shared/SectionHead'
import { useActionsUnderWay } from '../shared/useAction'
import { ALL } from './queries'
import { type CardTexts, type Review, ReviewCard } from './ReviewCard'
import { actsOn } from './useDecision'

interface Decision<Row> {
  of: Row
  isAccepted: boolean
}

export type DecisionProps<Row> = Decision<Row> &
  DialogControl & {
    /** Whether the list shows by now that it was already decided. */
    isLate: boolean
  }

interface ReviewPageProps<Row, Key extends QueryKey> extends CardTexts<Row> {
  title: string
  /** The word after "No hay …". */
  plural: string
  failure: string
  /** The texts of the filters, by the state that each asks for. */
  filters: Record<string, string>
  /** The `name` of its decisions. */
  name: string
  /** The most rows that its read gives. */
  most?: number
  readOf: (state: string) => UseQueryOptions<Row[], DefaultError, Row[], Key>
  decision: (decision: DecisionProps<Row>) => ReactNode
}

/** Requests by state, each with a card. One dialog decides about them. */
export function ReviewPage<Row extends Review, Key extends QueryKey>({
  title,
  plural,
  failure,
  filters,
  name,
  most = Infinity,
  readOf,
  decision,
  ...card
}: ReviewPageProps<Row, Key>) {
  const list = useListAddress('requests', { filters: { status: 'pending' } })
  const state = list.filters.status
  const read = useQuery(readOf(state))
  const dialogs = useDialogPile<{ decision: Decision<Row> }>()
  const { open } = dialogs
  const isLate = ({ id }: Row) => {
    const now = read.data?.find((row) => sameId(row.id, id))
    return now ? now.status !== 'pending' : read.data !== undefined && state === 'pending'
  }
  const underWay = useActionsUnderWay()
  const isChanging = ({ id }: Row) => underWay.includes(actsOn(name, id))
  const data = useRowsInPlace(read.data, { keyOf: ({ id }) => id, isChanging })
  return (
    <>
      <SectionHead title={title} />
      <ChipRow
        label="Estado"
        options={Object.entries(filters).map(([value, label]) => ({ value, label }))}
        value={state}
        onChange={(next) =>
          next === state ? void read.refetch() : list.setFilters({ status: next })
        }
      />
      <div className="mt-4">
        <Loaded key={state} read={{ ...partOf(read, (rows) => rows), data }} failure={failure}>
          {(rows) =>
            rows.length === 0 ? (
              <NoRows>{`No hay ${plural} ${state === ALL ? '' : state}`}</NoRows>
            ) : (
              <>
                {rows.length >= most && (
                  // Says that the list is cut off, as a missing payment would seem never to have come.
                  <p className="mb-3 text-soft">
                    {state === 'pending'
                      ? `Solo caben ${most}, las más antiguas: las demás aparecen cuando decidas estas.`
                      : `Solo caben las últimas ${most}.`}
                  </p>
                )}
                <ReviewCards label={title} {...{ rows, card, isChanging, open }} />
              </>
            )
          }
        </Loaded>
      </div>
      <PiledDialog of={dialogs} name="decision">
        {(control, chosen) => decision({ ...control, ...chosen, isLate: isLate(chosen.of) })}
      </PiledDialog>
    </>
  )
}

/** A component of its own, so that opening a dialog doesn't draw all cards again. */
function ReviewCards<Row extends Review>({
  label,
  rows,
  card,
  isChanging,
  open,
}: {
  label: string
  rows: readonly Row[]
  card: CardTexts<Row>
  isChanging: (row: Row) => boolean
  open: (name: 'decision', decision: Decision<Row>) => void
}) {
  const columns = useMediaQuery('(width >= 64rem)', { noSsr: true }) ? 2 : 1
  return (
    <CardsInSight
      {...{ label, columns }}
      items={rows}
      rowPx={230}
      // Up to this number all cards are drawn, so that the browser's search finds references and accounts.
      wholeUpTo={300 / columns}
      keyOf={({ id }) => id}
    >
      {(row) => (
        <ReviewCard
          {...card}
          of={row}
          isChanging={isChanging(row)}
          onDecide={(isAccepted) => open('decision', { of: row, isAccepted })}
        />
      )}
    </CardsInSight>
  )
}
