/*
 * Turns several reads into one message: an error with a retry button, a loading text, or an empty
 * line of the same minimum height.
 */
import { Button } from '@/ui/Button'
import { hasFailed, type Read } from '@/ui/lists/Loaded'
import { Spinner } from '@/ui/Spinner'

/** One line for the state of all the page's reads. It is always there, so that the page doesn't move. */
export function ReadState({ reads }: { reads: readonly Read<unknown>[] }) {
  // Failures come before loading, so one failed read hides the loading text while others still
  // wait. The retry calls `refetch` on these reads only and leaves the rest alone.
  const failed = reads.filter((read) => read.isError || hasFailed(read))
  return (
    <span className="flex min-h-6 flex-wrap items-center gap-x-3">
      {failed.length > 0 ? (
        <>
          <span role="alert" className="text-bad">
            Error al cargar datos de referidos. Revisa los logs del servidor.
          </span>
          <Button
            look="quiet"
            size="small"
            isBusy={failed.some(({ isFetching }) => isFetching)}
            onClick={() => failed.forEach(({ refetch }) => void refetch())}
          >
            Reintentar
          </Button>
        </>
      ) : (
        reads.some(({ data }) => data === undefined) && (
          <>
            <Spinner className="size-4" />
            Cargando configuración de referidos...
          </>
        )
      )}
    </span>
  )
}
