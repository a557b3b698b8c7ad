/*
 * Gathers the ways into a tic-tac-toe game: quick match, creating a room, joining by code and the
 * list of public rooms. The two writes, creating and joining, are held by the lobby itself and
 * shared with the parts that start them or show their outcome. A room the user is already in is
 * announced at the top and its code is given to the quick match. Staff also see an extra list of
 * rooms.
 */
import { useQuery } from '@tanstack/react-query'
import { CircleHelp, Plus } from 'lucide-react'
import { useBalancePoll } from '@/core/money/balance'
import { pollEvery } from '@/core/net/polling'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { LateHelpDialog } from '@/core/screens/lateDialogs'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { JoinByCode } from '@/games/rooms/JoinByCode'
import { JoinOutcome } from '@/games/rooms/JoinOutcome'
import { LobbyHeader } from '@/games/rooms/LobbyHeader'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { useCreateRoom, useJoinRoom } from './tictactoe/entrances'
import { LOBBY_HELP } from './tictactoe/help'
import { ActiveRoomNotice, AdminRooms, PublicRooms } from './tictactoe/LobbyRooms'
import { ticTacToeQueries } from './tictactoe/queries'
import { QuickMatch } from './tictactoe/QuickMatch'

/**
 * Fetched separately from the lobby, which needs it only after a create button is pressed.
 */
const CreateRoomDialog = lazyPart(() =>
  import('./tictactoe/CreateRoomDialog').then((m) => m.CreateRoomDialog),
)

export function TicTacToeLobby() {
  const { user } = useAuth()
  const dialogs = useDialogPile<{ create: void; help: void }>()
  // Only the data is used, so a read that is loading or has failed without data looks the same as
  // having no active room: no notice is shown and QuickMatch receives undefined.
  const activeRoom = useQuery(ticTacToeQueries.activeRoom).data
  // The lobby owns this write so that its outcome can be shown on the page as well as used by the
  // dialog, which may close first.
  const creation = useCreateRoom()
  // One instance serves both the code field and the public list, so a join begun in one makes the
  // other busy too.
  const joining = useJoinRoom()
  useBalancePoll(pollEvery(15_000))
  // Without a signed-in user the optional chain gives undefined, and ?? turns that into false.
  // This decides what is drawn here; it doesn't check rights on the server.
  const isStaff = user?.roles.some((role) => role === 'admin' || role === 'mavo') ?? false
  // Stays true after the request has ended for as long as its outcome is open, so a new join waits
  // until the previous one is settled.
  const isJoining = joining.isRunning || joining.open !== undefined

  return (
    <div className="grid grid-cols-1 gap-4">
      <LobbyHeader
        title="La Vieja - Lobby"
        note="Duelos rápidos de 3 en raya • 15 seg por turno • Sin comisión"
      >
        <Button
          look="quiet"
          size="small"
          icon={<CircleHelp />}
          onClick={() => dialogs.open('help')}
        >
          Cómo crear y usar salas de La Vieja
        </Button>
      </LobbyHeader>
      {activeRoom && <ActiveRoomNotice room={activeRoom} />}
      <OpenOutcome of={creation}>{() => 'La creación de tu sala.'}</OpenOutcome>
      <JoinOutcome of={joining} />
      <div className="grid grid-cols-1 gap-3 md:grid-cols-2">
        <QuickMatch activeCode={activeRoom?.code} />
        <Card className="grid content-center gap-3">
          <Button look="quiet" icon={<Plus />} onClick={() => dialogs.open('create')}>
            Crear Sala
          </Button>
          <JoinByCode placeholder="Código de sala" isBusy={isJoining} onJoin={joining.run} />
        </Card>
      </div>
      <PublicRooms
        {...{ isStaff, isJoining }}
        onJoin={(code) => void joining.run(code)}
        onCreate={() => dialogs.open('create')}
      />
      {isStaff && <AdminRooms />}

      <PiledDialog of={dialogs} name="create">
        {(control) => <CreateRoomDialog {...control} creation={creation} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="help">
        {(control) => <LateHelpDialog {...control} help={LOBBY_HELP} />}
      </PiledDialog>
    </div>
  )
}
