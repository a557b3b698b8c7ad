import { Grid3x3, Hash, Plus } from 'lucide-react'
import { useState } from 'react'
import { useNavigate } from 'react-router'
import { lazyPart } from '@/core/lazyPart'
import { MountOnOpen } from '@/core/MountOnOpen'
import { paths } from '@/core/paths'
import { Button } from '@/ui/Button'
import { Dialog } from '@/ui/Dialog'
import { List, ListRow } from '@/ui/List'

const BingoCreateRoomModal = lazyPart(() =>
  import('@/games/tables/BingoCreateRoomModal').then((m) => m.BingoCreateRoomModal),
)

/** Starts a game of the user's own. */
export function CreateRoom() {
  const navigate = useNavigate()
  const [open, setOpen] = useState<'chooser' | 'bingo' | null>(null)
  const close = () => setOpen(null)
  return (
    <>
      <Button look="quiet" isWide icon={<Plus />} onClick={() => setOpen('chooser')}>
        Crear Sala
      </Button>
      <Dialog isOpen={open === 'chooser'} title="Selecciona el Tipo de Sala" onClose={close}>
        <List>
          <ListRow
            icon={<Hash className="text-accent" />}
            title="TicTacToe"
            note="Juego clásico 1v1"
            onPress={() => {
              close()
              void navigate(paths.ticTacToe)
            }}
          />
          <ListRow
            icon={<Grid3x3 className="text-fire" />}
            title="Bingo"
            note="Multijugador con cartones"
            onPress={() => setOpen('bingo')}
          />
        </List>
      </Dialog>
      <MountOnOpen isOpen={open === 'bingo'}>
        <BingoCreateRoomModal
          show={open === 'bingo'}
          onClose={close}
          onSuccess={(code) => {
            close()
            void navigate(paths.bingoRoom(code))
          }}
        />
      </MountOnOpen>
    </>
  )
}
