import type { UseInfiniteQueryResult } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { Section } from '@/ui/Card'
import { Loaded, ReadFailure } from '@/ui/lists/Loaded'
import { Spinner } from '@/ui/Spinner'

/** The next page is read this far ahead, so that it is there even for a fast scroll. */
const AHEAD = '0px 0px 3000px'

interface PagedListProps<Row> {
  read: UseInfiniteQueryResult<Row[]>
  title?: string
  failure: string
  skeleton: ReactNode
  children: (rows: Row[]) => ReactNode
}

/** A list of the market that reads its next page as its end comes near. An empty one shows nothing. */
export function PagedList<Row>({ read, title, failure, skeleton, children }: PagedListProps<Row>) {
  const titled = (content: ReactNode) =>
    title ? <Section title={title}>{content}</Section> : content
  return (
    <Loaded
      // A failure of a further page is shown at the end of the list, not in place of it.
      read={{ ...read, isError: read.isError && !read.isFetchNextPageError }}
      failure={failure}
      skeleton={titled(skeleton)}
    >
      {(rows) => (
        <>
          {rows.length > 0 && titled(children(rows))}
          {read.hasNextPage && <NextPage {...{ read, failure }} />}
        </>
      )}
    </Loaded>
  )
}

function NextPage({ read, failure }: Pick<PagedListProps<unknown>, 'read' | 'failure'>) {
  const { isFetching, isPaused, isFetchNextPageError, fetchNextPage } = read
  if (isFetchNextPageError || isPaused) {
    const next = { data: undefined, isError: true, isFetching, isPaused, refetch: fetchNextPage }
    return <ReadFailure read={next} failure={failure} />
  }
  const readOnceNear = (end: HTMLDivElement) => {
    const observer = new IntersectionObserver(
      (entries) => entries.at(-1)?.isIntersecting && void fetchNextPage({ cancelRefetch: false }),
      { rootMargin: AHEAD },
    )
    observer.observe(end)
    return () => observer.disconnect()
  }
  return (
    <div ref={isFetching ? undefined : readOnceNear} className="grid h-16 place-items-center">
      <Spinner className="text-accent" />
    </div>
  )
}
