/*
 * Reads a raffle's participants and picks the lists by its mode and by who is looking. The one
 * read feeds the lists, the title and useNewRequests, which asks for it again on news. A prize
 * raffle shows requests and approved buyers, any other mode its participants with a total.
 */
import { useQuery } from '@tanstack/react-query'
import { Loaded } from '@/ui/lists/Loaded'
import type { RaffleMode } from '../records'
import { roomQueries } from '../roomQueries'
import { ApprovedParticipants, Participants } from './Participants'
import { Requests } from './Requests'
import { useNewRequests } from './useNewRequests'

export interface ParticipantsOf {
  raffleCode: string
  raffleMode: RaffleMode
  isHost: boolean
}

/** The title and the lists, for a dialog or for a panel beside the board. */
export function useParticipants(
  { raffleCode, raffleMode, isHost }: ParticipantsOf,
  isShown = true,
) {
  // While hidden, the query doesn't fetch by itself, though data already in the cache is still
  // returned.
  const read = useQuery({ ...roomQueries.participants(raffleCode), enabled: isShown })
  useNewRequests(raffleCode, read.data?.requests)
  // The title depends on the reply as well as on the mode: until requests have arrived, a prize
  // raffle is also headed "Participantes".
  const isPrize = raffleMode === 'prize'
  return {
    title: isPrize && read.data?.requests ? 'Solicitudes de Compra' : 'Participantes',
    note: `Rifa #${raffleCode}`,
    lists: (
      <div className="grid grid-cols-1 gap-4">
        <Loaded read={read} failure="Error al cargar participantes">
          {({ requests, participants, totalParticipants }) => (
            <>
              {isPrize && requests && <Requests code={raffleCode} requests={requests} />}
              {isPrize && !isHost && participants && <ApprovedParticipants of={participants} />}
              {!isPrize && participants && (
                <Participants of={participants} total={totalParticipants || participants.length} />
              )}
            </>
          )}
        </Loaded>
      </div>
    ),
  }
}
