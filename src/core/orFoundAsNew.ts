import type { FetchQueryOptions, QueryKey } from '@tanstack/react-query'
import { orFoundInPlace } from './orFoundInPlace'
import { appQueryClient } from './queryClient'
import { readNow } from './useCheckedWrite'
import { sameId, type WireId } from './wire'

/** For the creation of a row: when its answer gets lost, a new one of that name in the list is it. */
export function orFoundAsNew<
  Answer,
  Row extends { id: WireId; name?: string | null },
  Key extends QueryKey,
>(
  creating: Promise<Answer>,
  name: string,
  list: FetchQueryOptions<Row[], Error, Row[], Key>,
): Promise<Answer | Row> {
  const known = appQueryClient.getQueryData<Row[]>(list.queryKey)
  return orFoundInPlace<Answer | Row>(
    creating,
    async () =>
      known &&
      (await readNow(list)).find(
        (row) => row.name === name && !known.some(({ id }) => sameId(id, row.id)),
      ),
  )
}
