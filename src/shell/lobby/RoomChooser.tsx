/*
 * Shows a dialog in which the user picks the kind of room they want. TicTacToe and the games from
 * MORE_GAMES hand a lobby path to onLobby, while Bingo has a callback of its own; the remaining
 * props go to the Dialog unchanged.
 */
import { Grid3x3, Hash } from 'lucide-react'
import { paths } from '@/core/links/paths'
import type { DialogControl } from '@/core/screens/dialogPile'
import { MORE_GAMES } from '@/games/tables/moreGames'
import { List, ListRow } from '@/ui/lists/List'
import { Dialog } from '@/ui/overlays/Dialog'

export const RoomChooser = ({
  onLobby,
  onBingo,
  ...control
}: DialogControl & {
  /** Opens the lobby where rooms of that game are created. */
  onLobby: (path: string) => void
  /**
   * Takes no path, unlike onLobby, so the caller decides what follows a press on Bingo.
   */
  onBingo: () => void
}) => (
  <Dialog {...control} title="Selecciona el Tipo de Sala">
    <List>
      <ListRow
        icon={<Hash className="text-accent" />}
        title="TicTacToe"
        note="Juego clásico 1v1"
        onPress={() => onLobby(paths.ticTacToe)}
      />
      <ListRow
        icon={<Grid3x3 className="text-fire" />}
        title="Bingo"
        note="Multijugador con cartones"
        onPress={onBingo}
      />
      {MORE_GAMES.map(({ id, to, ...row }) => (
        <ListRow key={id} {...row} onPress={() => onLobby(to)} />
      ))}
    </List>
  </Dialog>
)
