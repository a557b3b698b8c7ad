/*
 * Shows the statistics, achievements and active games in full. It is given the data by the
 * component that opens it, and either part may still be undefined. Each group has its own
 * condition, so a title doesn't stand above an empty list.
 */
import { Trophy } from 'lucide-react'
import type { DialogControl } from '@/core/screens/dialogPile'
import { List, ListRow } from '@/ui/lists/List'
import { Sentence } from '../page/ProfileSection'
import type { UserActiveGames, UserStats } from '../records'
import { GroupTitle, ProfileSheetModal } from './ProfileSheetModal'
import { bingoTiles, Tiles } from './Tiles'

/**
 * What remains in `control` is the dialog's own handling, passed on unchanged to the sheet.
 */
export function MyActivityModal({
  stats,
  games,
  ...control
}: DialogControl & { stats: UserStats | undefined; games: UserActiveGames | undefined }) {
  // The defaults let the conditions below test a length without asking whether the data has
  // arrived.
  const achievements = stats?.achievements ?? []
  const rooms = games?.bingo ?? []
  // The empty message needs both `stats` and the games to be missing. Statistics that are all 0
  // still count as activity and show their tiles. Achievements needn't be tested, since they are
  // part of `stats`.
  return (
    <ProfileSheetModal {...control} icon={<Trophy />} title="Mi actividad">
      {!stats && rooms.length === 0 && <Sentence>Aún no hay actividad registrada.</Sentence>}
      {stats && (
        <>
          <GroupTitle>Estadísticas</GroupTitle>
          <Tiles tiles={bingoTiles(stats)} />
        </>
      )}
      {achievements.length > 0 && (
        <>
          <GroupTitle>Logros</GroupTitle>
          <List>
            {achievements.map(({ icon, name, description }) => (
              <ListRow key={name} icon={icon} title={name} note={description} />
            ))}
          </List>
        </>
      )}
      {rooms.length > 0 && (
        <>
          <GroupTitle>Partidas activas</GroupTitle>
          <List>
            {rooms.map(({ id, name, code, cards_count }) => (
              <ListRow
                key={id}
                icon={<b>B</b>}
                title={name}
                note={`Código: ${code} • Cartones: ${cards_count}`}
              />
            ))}
          </List>
        </>
      )}
    </ProfileSheetModal>
  )
}
