import type { UseInfiniteQueryResult } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { Section } from '@/ui/Card'
import { Loaded, ReadFailure } from '@/ui/lists/Loaded'
import { Spinner } from '@/ui/Spinner'

/** So far below the screen that the next page is there before a fling is. */
const AHEAD = '0px 0px 3000px'

interface PagedListProps<Row> {
  read: UseInfiniteQueryResult<Row[]>
  title?: string
  failure: string
  skeleton: ReactNode
  children: (rows: Row[]) => ReactNode
}

/** A list of the market, which reads on as its end comes near. Without rows it isn't there. */
export function PagedList<Row>({ read, title, failure, skeleton, children }: PagedListProps<Row>) {
  const titled = (content: ReactNode) =>
    title ? <Section title={title}>{content}</Section> : content
  return (
    <Loaded
      // A further page that fails says so at the end, where it is missed.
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
