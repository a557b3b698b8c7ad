/*
 * Renders settlement groups as rows and gives each row a button that runs the caller's settlement
 * step for that group. The label, the failure text and the empty text pass straight through to
 * `DataTable`, while the rest shapes the columns. The caller's naming columns come first, then the
 * shared ones for currency, count, amount, state and action. The table keeps no state of its own:
 * what a button may do follows from the group, the read and the step.
 */
import { formatCount, formatDecimals } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { Badge } from '@/ui/Badge'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { partOf, type Read } from '@/ui/lists/Loaded'
import type { Waiting, WaitingGroup } from '../referralRecords'
import { ActionButton } from '../shared/ActionButton'
import type { useSettlement } from './useSettlement'

/** The groups that wait for one of the two steps, each with the button for it. */
export function WaitingTable<Group extends WaitingGroup>({
  read,
  step,
  names,
  nameOf,
  texts,
  ...table
}: {
  label: string
  /**
   * An answer without `groups`, such as the `{}` that queries.ts puts in place of a missing one,
   * counts as a list with no rows.
   */
  read: Read<Waiting<Group>>
  failure: string
  empty: string
  step: ReturnType<typeof useSettlement<Group, unknown>>
  /** The columns that name a row; `nameOf` gives the same as text. */
  names: Column<Group>[]
  /**
   * Must differ between groups of the same currency, as the name and the currency together make
   * the row's key.
   */
  nameOf: (group: Group) => string
  texts: { ready: string; idle: string; action: string; busy: string }
}) {
  return (
    <DataTable
      {...table}
      read={partOf(read, ({ groups }) => groups ?? [])}
      keyOf={(group) => `${nameOf(group)} ${group.currency}`}
      columns={[
        ...names,
        { title: 'Moneda', cell: ({ currency }) => currency },
        {
          title: 'Registros',
          isNumber: true,
          cell: ({ records_count }) => formatCount(toNumber(records_count)),
        },
        {
          title: 'Monto pendiente',
          isNumber: true,
          isMain: true,
          cell: ({ total_pending }) => formatDecimals(total_pending, 4),
        },
        {
          title: 'Estado',
          cell: ({ can_settle }) => (
            <Badge tone={can_settle ? 'good' : 'warning'}>
              {can_settle ? texts.ready : texts.idle}
            </Badge>
          ),
        },
        {
          title: 'Acción',
          isControl: true,
          // Each row gets a copy of the step whose `run` is bound to its own group. The other
          // fields of the step are the same in every row.
          cell: (group) => (
            <ActionButton
              of={{ ...step, run: () => step.run(group) }}
              whom={nameOf(group)}
              busy={texts.busy}
              size="small"
              look="quiet"
              // Closed while the list is old, as it would offer what was just settled.
              disabled={!group.can_settle || read.isFetching || read.isError}
            >
              {texts.action}
            </ActionButton>
          ),
        },
      ]}
    />
  )
}
