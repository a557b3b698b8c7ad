/*
 * Sums up a user's activity as tiles and opens the full lists in a dialog. Two separate reads feed
 * it, and each adds its tiles once it has data, so one can show without the other. The dialog gets
 * the same data and reads nothing again.
 */
import { useQuery } from '@tanstack/react-query'
import { Trophy } from 'lucide-react'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { ProfileSection } from '../page/ProfileSection'
import { profileQueries } from '../queries'
import { bingoTiles, type Tile, Tiles } from './Tiles'

/**
 * The dynamic import keeps the dialog's code out of this bundle.
 */
const MyActivityModal = lazyPart(() => import('./MyActivityModal').then((m) => m.MyActivityModal))

export function MyActivity({ userId }: { userId: string }) {
  const dialogs = useDialogPile<{ all: void }>()
  const { data: stats } = useQuery(profileQueries.stats(userId))
  const { data: games } = useQuery(profileQueries.games(userId))
  // Absent lists count as 0, and the filter below drops such tiles. With 3 achievements and no
  // games, only "Logros" follows the bingo tiles.
  const further: Tile[] = [
    ['Logros', stats?.achievements?.length ?? 0],
    ['Partidas Activas', games?.bingo?.length ?? 0],
  ]
  const tiles = [...(stats ? bingoTiles(stats) : []), ...further.filter(([, count]) => count > 0)]
  // This also hides the section while neither read has data.
  if (tiles.length === 0) return null

  return (
    <ProfileSection icon={<Trophy />} title="Mi actividad" onSeeAll={() => dialogs.open('all')}>
      <Tiles tiles={tiles} />
      <PiledDialog of={dialogs} name="all">
        {(control) => <MyActivityModal {...control} {...{ stats, games }} />}
      </PiledDialog>
    </ProfileSection>
  )
}
