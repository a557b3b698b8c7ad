import { Grid3x3, Hash } from 'lucide-react'
import type { DialogControl } from '@/core/screens/dialogPile'
import { List, ListRow } from '@/ui/lists/List'
import { Dialog } from '@/ui/overlays/Dialog'

export const RoomChooser = ({
  onTicTacToe,
  onBingo,
  ...control
}: DialogControl & { onTicTacToe: () => void; onBingo: () => void }) => (
  <Dialog {...control} title="Selecciona el Tipo de Sala">
    <List>
      <ListRow
        icon={<Hash className="text-accent" />}
        title="TicTacToe"
        note="Juego clásico 1v1"
        onPress={onTicTacToe}
      />
      <ListRow
        icon={<Grid3x3 className="text-fire" />}
        title="Bingo"
        note="Multijugador con cartones"
        onPress={onBingo}
      />
    </List>
  </Dialog>
)
