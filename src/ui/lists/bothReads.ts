import type { Read } from './Loaded'

/** Two reads as one: it has data once both have, and has failed if either has. */
export const bothReads = <A, B>(a: Read<A>, b: Read<B>): Read<[A, B]> => ({
  data: a.data === undefined || b.data === undefined ? undefined : [a.data, b.data],
  isError: a.isError || b.isError,
  isFetching: a.isFetching || b.isFetching,
  isPaused: a.isPaused || b.isPaused,
  errorUpdateCount: [a, b].some((one) => one.data === undefined && one.errorUpdateCount) ? 1 : 0,
  refetch: () => Promise.all([a.refetch(), b.refetch()]),
})
