import type { FetchQueryOptions, QueryKey } from '@tanstack/react-query'
import { sameId, type WireId } from '@/core/wire'
import { storedNow } from './useCheckedWrite'

/**
 * A row of a list as it is stored by now. A change that carries untouched fields too is laid over it:
 * a page that is open since the morning would else undo what another device has saved.
 */
export const rowNow = async <Row extends { id: WireId }, Key extends QueryKey>(
  list: FetchQueryOptions<Row[], Error, Row[], Key>,
  shown: Row,
): Promise<Row> => (await storedNow(list)).find(({ id }) => sameId(id, shown.id)) ?? shown
