/*
 * Shows the bingo lobby: a header, the tournament, a filtered list of rooms, and the dialogs to
 * create or join a room. `Rooms` owns the filters and the list, and decides what a tap does: a
 * room of the player's own is entered directly, another is handed up to `BingoLobby`. There it is
 * stored as `chosen` before the join dialog opens. Both dialogs report a room code on success, and
 * `enter` leads the player on to that room.
 */
import { useQuery } from '@tanstack/react-query'
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { paths } from '@/core/links/paths'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { useLeadOn } from '@/core/screens/useLeadOn'
import { searchIn } from '@/core/search'
import { LobbyHeader } from '@/games/rooms/LobbyHeader'
import { RoomList } from '@/games/rooms/RoomList'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { SearchField } from '@/ui/fields/SearchField'
import { FilterChoice } from '@/ui/lists/FilterChoice'
import { partOf } from '@/ui/lists/Loaded'
import { toast } from '@/ui/overlays/toast'
import { BingoRoomCard, ROOM_CARD_PX } from './bingo/BingoRoomCard'
import { HelpButton } from './bingo/HelpButton'
import { bingoQueries, type RoomFilters } from './bingo/queries'
import { Tournament } from './bingo/Tournament'
import { useOwnRooms } from './bingo/useOwnRooms'
import type { BingoRoom } from './bingoRecords'

/**
 * The two dialogs are imported dynamically, so their code isn't part of the lobby's own bundle.
 */
const BingoCreateRoomModal = lazyPart(() =>
  import('./BingoCreateRoomModal').then((m) => m.BingoCreateRoomModal),
)
const BingoJoinRoomModal = lazyPart(() =>
  import('./bingo/BingoJoinRoomModal').then((m) => m.BingoJoinRoomModal),
)

const CURRENCIES = [
  { value: 'coins', label: 'Solo Monedas' },
  { value: 'fires', label: 'Solo Fuegos' },
] as const
const MODES = [
  { value: '75', label: '75 números' },
  { value: '90', label: '90 números' },
] as const
/**
 * A typed search is matched against the room's code and its host's name, and against no other
 * field.
 */
const roomSearch = searchIn((room: BingoRoom) => [room.code, room.host_name])

/**
 * Holds no state: it shows `value` and reports just the filter that changed. The parent must merge
 * that change into the rest.
 */
function Filters({
  value,
  onChange,
}: {
  value: RoomFilters
  onChange: (change: Partial<RoomFilters>) => void
}) {
  // Translates between two ways to say "no filter": the choice control uses an empty string, the
  // filters use 'all'. So 'all' is shown as '', and a chosen '' is stored as 'all', while 'coins'
  // passes unchanged both ways.
  const choice = (name: 'currency' | 'mode') => ({
    value: value[name] === 'all' ? '' : value[name],
    onChange: (chosen: string) => onChange({ [name]: chosen || 'all' }),
  })
  return (
    <search className="flex flex-wrap items-center gap-2">
      <span className="text-note font-semibold text-soft">Filtros:</span>
      <FilterChoice
        label="Moneda"
        allLabel="Todas las monedas"
        options={CURRENCIES}
        {...choice('currency')}
      />
      <FilterChoice label="Modo" allLabel="Todos los modos" options={MODES} {...choice('mode')} />
      <SearchField
        label="Buscar por código o host..."
        className="grow basis-64"
        value={value.search}
        onChange={(search) => onChange({ search })}
      />
    </search>
  )
}

function Rooms({ onCreate, onJoin }: { onCreate: () => void; onJoin: (room: BingoRoom) => void }) {
  const [filters, setFilters] = useState<RoomFilters>({ currency: 'all', mode: 'all', search: '' })
  // The filters are handed to the query, and the typed search is also applied to its answer
  // further down. `rooms.data` therefore still counts rooms that the search has hidden: with 4
  // rooms loaded and none matching, the list is empty but the message says to try other filters
  // and doesn't offer to create the first room.
  const rooms = useQuery(bingoQueries.rooms(filters))
  const own = useOwnRooms()
  // Someone who already has a place in the room skips the join dialog. The early return matters:
  // without it, a room that isn't the player's own would be entered as well as offered for
  // joining.
  const open = (room: BingoRoom) => {
    if (!own.has(room.code)) return onJoin(room)
    toast.success(`Volviendo a tu sala #${room.code}`)
    own.enter(room.code)
  }
  const die = <span className="text-figure">🎲</span>
  return (
    <>
      <Filters
        value={filters}
        onChange={(change) => setFilters((now) => ({ ...now, ...change }))}
      />
      <RoomList
        label="Salas de Bingo"
        read={partOf(rooms, (all) => all.filter(roomSearch(filters.search)))}
        cardPx={ROOM_CARD_PX}
        empty={
          rooms.data?.length ? (
            <EmptyState icon={die} title="No hay salas que coincidan">
              Prueba con otros filtros
            </EmptyState>
          ) : (
            <EmptyState
              icon={die}
              title="No hay salas disponibles"
              action={<Button onClick={onCreate}>Crear Primera Sala</Button>}
            >
              ¡Sé el primero en crear una sala de Bingo!
            </EmptyState>
          )
        }
      >
        {(room) => (
          <BingoRoomCard room={room} isActive={own.has(room.code)} onClick={() => open(room)} />
        )}
      </RoomList>
    </>
  )
}

export function BingoLobby() {
  // Held apart from the dialog, so that its chosen number of cards stays when it closes.
  const dialogs = useDialogPile<{ create: void; join: void }>()
  // The room as it was listed when tapped; later updates of the list don't change it. It is
  // undefined until the first tap, and the join dialog isn't rendered before then. Closing doesn't
  // clear it, so the dialog keeps its room while it goes away.
  const [chosen, setChosen] = useState<BingoRoom>()
  const leadOn = useLeadOn()
  // Shared by both dialogs, as creating and joining end in the same place: the page of the room
  // with this code.
  const enter = (code: string) => leadOn(paths.bingoRoom(code))
  return (
    <div className="grid grid-cols-1 gap-4">
      <LobbyHeader title="🎰 Lobby de Bingo">
        <HelpButton about="lobby">Cómo crear salas</HelpButton>
        <Button
          icon={<Plus />}
          data-tutorial-target="bingo-create-room-btn"
          onClick={() => dialogs.open('create')}
        >
          Crear Sala
        </Button>
      </LobbyHeader>
      <Tournament />
      <Rooms
        onCreate={() => dialogs.open('create')}
        onJoin={(room) => {
          // Set together with the opening, so that the dialog never opens on the room of an
          // earlier tap.
          setChosen(room)
          dialogs.open('join')
        }}
      />
      <PiledDialog of={dialogs} name="create">
        {({ isOpen, onClose }) => (
          <BingoCreateRoomModal show={isOpen} onClose={onClose} onSuccess={enter} />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="join">
        {({ isOpen, onClose }) =>
          chosen && (
            <BingoJoinRoomModal show={isOpen} room={chosen} onClose={onClose} onSuccess={enter} />
          )
        }
      </PiledDialog>
    </div>
  )
}
