import { useQuery } from '@tanstack/react-query'
import { Music } from 'lucide-react'
import { useState } from 'react'
import { useLocation } from 'react-router'
import { formatAmount } from '@/core/format'
import { storeSection } from '@/core/links/paths'
import { bcvRateOf, fiatQuery } from '@/core/money/fiat'
import { pollEvery, untilItComes } from '@/core/net/polling'
import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { cx } from '@/ui/cx'
import { Skeleton } from '@/ui/Skeleton'
import type { MusicReport } from '../music/RateMusicOverlay'
import type { FrameDialogs } from './useFrameDialogs'

const RateMusicOverlay = lazyPart(() =>
  import('../music/RateMusicOverlay').then((m) => m.RateMusicOverlay),
)

const inTenMinutes = pollEvery(600_000)

/** Today's rate. A press opens the calculator and the music player. */
export function RateBadge({
  dialogs: { pile, panels, openPanels, closePanels },
}: {
  dialogs: FrameDialogs
}) {
  const { pathname } = useLocation()
  // Nothing is read here at the till: it reads the rates itself, and waits with that while somebody pays.
  const isAtTill = storeSection(pathname)?.section === 'pos'
  const {
    data: fiat,
    isPending,
    errorUpdateCount,
  } = useQuery({
    ...fiatQuery,
    // Read again by itself: the frame stays open for days, and would show an old rate.
    refetchInterval: (query) => !isAtTill && (untilItComes(query) || inTenMinutes()),
  })
  const [music, setMusic] = useState<MusicReport>()
  const rate = bcvRateOf(fiat)
  return (
    <>
      <button
        type="button"
        title="Tasa BCV / Reproductor"
        onClick={openPanels}
        // Hidden where large letters would make the header wider than the phone.
        className="flex h-11 shrink-0 items-center gap-1.5 rounded-full border border-line bg-raised px-3 text-soft @max-[calc(12rem+10ch)]:hidden"
      >
        {/* The skeleton shows only on the first try: without a connection, each further one
            would bring it back. */}
        {isPending && errorUpdateCount === 0 && (
          <Skeleton className="h-4 w-14 @min-[calc(14rem+14ch)]:w-22" />
        )}
        {rate !== null && (
          <>
            <span className="text-note @max-[calc(14rem+14ch)]:hidden">BCV</span>
            <span className="font-bold text-ink">{formatAmount(rate)}</span>
            <span aria-hidden className="h-4 w-px bg-line @max-[calc(13.5rem+11ch)]:hidden" />
          </>
        )}
        <Music
          aria-hidden
          className={cx(
            'size-4',
            music?.hasTrack && music.volume > 0 && 'text-accent',
            // With large letters, a phone has room for the rate alone.
            rate !== null && '@max-[calc(13.5rem+11ch)]:hidden',
          )}
        />
      </button>
      <MountOnOpen isOpen={panels.calculator || panels.music} onClose={closePanels}>
        <RateMusicOverlay
          {...{ panels, rate }}
          onClose={closePanels}
          onBuy={() => {
            closePanels()
            pile.open('buy')
          }}
          onHistory={(tab) => {
            closePanels()
            pile.open('history', tab)
          }}
          onMusicReport={setMusic}
        />
      </MountOnOpen>
    </>
  )
}
