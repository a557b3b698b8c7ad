/*
 * Draws a button that opens a chooser, and goes from there either to the path that the chooser
 * gives or on to a second dialog for bingo. Both dialogs hang on one pile. The code of a newly
 * made bingo room leads to that room's page.
 */
import { Plus } from 'lucide-react'
import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { Button } from '@/ui/Button'

const RoomChooser = lazyPart(() => import('./RoomChooser').then((m) => m.RoomChooser))
const BingoCreateRoomModal = lazyPart(() =>
  import('@/games/tables/BingoCreateRoomModal').then((m) => m.BingoCreateRoomModal),
)

/** Creates a room for a new game. */
export function CreateRoom() {
  const navigate = useNavigate()
  // Void means that neither dialog is opened with data. The keys are the names that open, replace
  // and the two PiledDialog elements use.
  const dialogs = useDialogPile<{ chooser: void; bingo: void }>()
  return (
    <>
      <Button look="quiet" isWide icon={<Plus />} onClick={() => dialogs.open('chooser')}>
        Crear Sala
      </Button>
      <PiledDialog of={dialogs} name="chooser">
        {(control) => (
          <RoomChooser
            {...control}
            onLobby={(path) => void navigate(path)}
            onBingo={() => dialogs.replace('chooser', 'bingo')}
          />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="bingo">
        {({ isOpen, onClose }) => (
          <BingoCreateRoomModal
            show={isOpen}
            onClose={onClose}
            onSuccess={(code) => void navigate(paths.bingoRoom(code))}
          />
        )}
      </PiledDialog>
    </>
  )
}
