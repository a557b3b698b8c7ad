/*
 * Gathers the ways into a match on one page. `useMatchmaking` holds the queue's state: a running
 * search, an offered match and a room still held. `useCustomRooms` creates and joins private
 * rooms. The page keeps just one state of its own, whether the form for a new room is open.
 */
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { JoinByCode } from '@/games/rooms/JoinByCode'
import { LostSignal } from '@/games/rooms/LostSignal'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { ActiveRooms } from './match/ActiveRooms'
import { useCustomRooms } from './match/customRoom'
import { HeldRoom } from './match/HeldRoom'
import { InView } from './match/InView'
import { Poster } from './match/Poster'
import { Offer, QueueButtons, Searching } from './match/Queues'
import { RoomPlanForm } from './match/RoomPlanForm'
import { useMatchmaking } from './match/useMatchmaking'

const LONGEST_CODE = 8

/** The ways into a match: the queue for live rivals, and private rooms. */
export function MobaLobby() {
  const matchmaking = useMatchmaking()
  // A search replaces the queue buttons and hides the held room, while an offer shows at the top
  // with or without one. The held room is keyed by its code, so another room starts with fresh
  // state.
  const { search, offer, heldRoom } = matchmaking
  const { creation, joining } = useCustomRooms()
  const [isPlanning, setIsPlanning] = useState(false)
  // Shared by the typed code and the list of active rooms, and both are told when a join is
  // running.
  const join = (code: string) => void joining.run(code)

  return (
    <div className="mx-auto grid w-full max-w-5xl grid-cols-1 gap-4">
      <Poster />
      {offer && (
        <InView>
          <Offer offer={offer} onAccept={matchmaking.accept} onDecline={matchmaking.decline} />
        </InView>
      )}
      {!search && heldRoom && (
        <HeldRoom key={heldRoom.code} room={heldRoom} onLeave={matchmaking.leaveHeldRoom} />
      )}
      {search ? (
        <Searching search={search} onCancel={matchmaking.cancel} />
      ) : (
        <QueueButtons onStart={matchmaking.start} />
      )}
      <JoinByCode
        placeholder="Codigo de sala"
        takesLetters
        longest={LONGEST_CODE}
        isBusy={joining.isRunning}
        onJoin={join}
      />
      <Section
        title="Salas Activas"
        action={
          <Button
            look="quiet"
            size="small"
            icon={<Plus />}
            aria-expanded={isPlanning}
            onClick={() => setIsPlanning(!isPlanning)}
          >
            Crear Sala
          </Button>
        }
      >
        {isPlanning && (
          <RoomPlanForm
            isCreating={creation.isRunning}
            onCreate={(plan) => void creation.run(plan)}
            onCancel={() => setIsPlanning(false)}
          />
        )}
        <ActiveRooms isJoining={joining.isRunning} onJoin={join} />
      </Section>
      <LostSignal />
    </div>
  )
}
