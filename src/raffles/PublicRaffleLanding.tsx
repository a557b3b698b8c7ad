/*
 * Opens a raffle from the code in its address. The query's answer is either a view of the raffle,
 * passed to `SharedRaffle`, or an object whose `missing` holds a message to show. Until there is
 * an answer, the page shows a failure or a spinner. `readPublicRaffle` builds its early read from
 * the same `publicRaffleQuery`, so that both concern the same data.
 */
import { useQuery } from '@tanstack/react-query'
import { TicketX } from 'lucide-react'
import { Link, useParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { readAhead } from '@/core/net/readAhead'
import { buttonClass } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import { Spinner } from '@/ui/Spinner'
import { RAFFLE_TEXTS } from './constants'
import { publicRaffleQuery } from './public/publicRaffleQuery'
import { SharedRaffle } from './public/SharedRaffle'

const { NOT_FOUND } = RAFFLE_TEXTS.ERRORS

/** Tried only once: the page says a failure itself, without delay. */
export const readPublicRaffle = (code: string) =>
  readAhead({ ...publicRaffleQuery(code), retry: false })

/** What a raffle's shared link opens, with or without an account. */
export function PublicRaffleLanding() {
  const { code = '' } = useParams()
  const read = useQuery(publicRaffleQuery(code))
  const answer = read.data
  // The key mounts a new `SharedRaffle` for another code, so no state passes between raffles. The
  // answer is tested before `hasFailed`, so a raffle already read stays on screen when a later
  // read fails.
  if (answer && !('missing' in answer)) return <SharedRaffle key={code} view={answer} />
  return (
    <main className="glow grid min-h-dvh place-content-center p-4">
      {answer ? (
        <EmptyState
          icon={<TicketX />}
          title={<h1 className="text-title">{NOT_FOUND}</h1>}
          action={
            <Link to={paths.raffles} className={buttonClass()}>
              Ver todas las rifas
            </Link>
          }
        >
          {answer.missing !== NOT_FOUND && answer.missing}
        </EmptyState>
      ) : hasFailed(read) ? (
        <ReadFailure read={read} failure="No se pudo cargar la información de la rifa" />
      ) : (
        <EmptyState icon={<Spinner className="size-8" />} title="Cargando rifa..." />
      )}
    </main>
  )
}
