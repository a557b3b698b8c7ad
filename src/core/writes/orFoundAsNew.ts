import type { FetchQueryOptions, QueryKey } from '@tanstack/react-query'
import { appQueryClient } from '@/core/net/queryClient'
import { sameId, type WireId } from '@/core/wire'
import { orFoundInPlace } from './orFoundInPlace'
import { readNow } from './storedNow'

interface Named {
  id: WireId
  name?: string | null
}

/**
 * For a call that creates a named row. If its answer is lost, a new row of that name is the answer.
 */
export const orFoundAsNew = <Answer, Row extends Named, Key extends QueryKey>(
  creating: Promise<Answer>,
  name: string,
  list: FetchQueryOptions<Row[], Error, Row[], Key>,
) => orFoundAsNewIn(creating, name, list, (rows) => rows)

/** `orFoundAsNew` for a list that is only a part of what is read. */
export function orFoundAsNewIn<Answer, Data, Row extends Named, Key extends QueryKey>(
  creating: Promise<Answer>,
  name: string,
  read: FetchQueryOptions<Data, Error, Data, Key>,
  rowsOf: (data: Data) => Row[],
): Promise<Answer | Row> {
  const known = appQueryClient.getQueryData<Data>(read.queryKey)
  return orFoundInPlace<Answer | Row>(
    creating,
    async () =>
      known !== undefined &&
      rowsOf(await readNow(read)).find(
        (row) => row.name === name && !rowsOf(known).some(({ id }) => sameId(id, row.id)),
      ),
  )
}
