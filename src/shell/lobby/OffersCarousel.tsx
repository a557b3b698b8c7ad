/*
 * Shows the offers as slides that change by a timer or by the arrow buttons. The hook holds the
 * index, the last direction and a count of moves; from these the carousel derives the slide in
 * view and the one it replaced. Both are drawn at once, so that one slides in while the other
 * slides out. Pressing a slide remembers its offer and opens it in the store.
 */
import { useQuery } from '@tanstack/react-query'
import { ChevronLeft, ChevronRight } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { useNavigate } from 'react-router'
import { mediaUrl } from '@/core/links/media'
import { paths } from '@/core/links/paths'
import { rememberOffer } from '@/store/products/lastOfferScan'
import { cx } from '@/ui/cx'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import type { LobbyOffer } from '../records'
import { lobbyQueries } from './queries'

const TURN_MS = 7000

interface Position {
  index: number
  direction: 1 | -1
  /** Counts the moves: the slide of the last one is on its way out. */
  move: number
}

/** The carousel's position. It moves by itself if there is more than one offer. */
function useCarousel(count: number) {
  const [position, setPosition] = useState<Position>({ index: 0, direction: 1, move: 0 })
  // Adding count keeps the remainder from going negative. With 3 offers, back from 0 gives (0 - 1
  // + 3) % 3 = 2, and forward from 2 gives (2 + 1 + 3) % 3 = 0. The updater form lets two quick
  // presses count as two moves.
  const turn = (direction: 1 | -1) =>
    setPosition(({ index, move }) => ({
      index: (index + direction + count) % count,
      direction,
      move: move + 1,
    }))
  const advance = useEffectEvent(() => turn(1))
  // Only a new count restarts the timer. A press on an arrow doesn't, so the slide it brings may
  // stay for less than TURN_MS.
  useEffect(() => {
    if (count < 2) return
    const timer = setInterval(() => advance(), TURN_MS)
    return () => clearInterval(timer)
  }, [count])
  // A later read may bring fewer offers than the stored index needs: index 4 of 3 offers shows the
  // first one.
  return { ...position, index: position.index < count ? position.index : 0, turn }
}

function Slide({
  offer,
  direction,
  state,
}: {
  offer: LobbyOffer
  direction: 1 | -1
  /**
   * The first slide is still and has no entrance. An entering one starts transparent and to one
   * side; a leaving one is inert, so it takes no press or focus while it lies there unseen.
   */
  state: 'still' | 'entering' | 'leaving'
}) {
  const navigate = useNavigate()
  const { id, store_slug, lobby_image_url } = offer
  const title = offer.title || 'Oferta'
  const open = () => {
    // The path needs both, so an offer that lacks one is shown but does nothing when pressed.
    if (!store_slug || !id) return
    rememberOffer({
      offer_id: id,
      scope: offer.scope || 'store',
      store_id: offer.store_id || null,
      short_code: null,
    })
    void navigate(paths.storeOffer(store_slug, id))
  }
  const isForward = direction === 1
  return (
    <button
      type="button"
      onClick={open}
      inert={state === 'leaving'}
      className={cx(
        'absolute inset-0 flex items-end text-left transition-[translate,opacity] duration-280 ease-out',
        state === 'entering' && 'starting:opacity-0',
        state === 'entering' &&
          (isForward ? 'starting:translate-x-20' : 'starting:-translate-x-20'),
        state === 'leaving' && 'opacity-0',
        state === 'leaving' && (isForward ? '-translate-x-20' : 'translate-x-20'),
      )}
    >
      {lobby_image_url && (
        <img
          src={mediaUrl(lobby_image_url)}
          alt={title}
          className="absolute inset-0 size-full object-cover"
        />
      )}
      <span className="relative w-full bg-linear-to-t from-veil/85 to-transparent p-4 pt-10 pr-30">
        <span className="block text-note font-medium text-white/80">
          {offer.store_name || 'Tienda'}
        </span>
        <span className="line-clamp-2 text-[1.25rem] leading-tight font-extrabold text-white">
          {title}
        </span>
      </span>
    </button>
  )
}

const arrowClass =
  'grid size-11 place-items-center rounded-full bg-veil/60 backdrop-blur transition-colors duration-150 hover:bg-veil [&>svg]:size-5'

/** The stores' offers, one at a time. */
export function OffersCarousel() {
  const read = useQuery(lobbyQueries.offers)
  const { data: offers = [], isPending } = read
  const count = offers.length
  const { index, direction, move, turn } = useCarousel(count)
  const current = offers[index]
  // Undoes the last move: after a step forward from 2 to 0 of 3 offers, (0 - 1 + 3) % 3 = 2 is the
  // one that leaves. Before the first move, none does.
  const previous = move > 0 ? offers[(index - direction + count) % count] : undefined
  if (hasFailed(read)) return <ReadFailure read={read} failure="No pudimos leer las ofertas" />
  // The slide drawn with the key "move" gets the key "move - 1" at the next turn, which is the
  // same number. React thus keeps its element, and the changed classes animate it out; a new
  // element would be transparent from the start. With a single offer, the same one would be coming
  // and going, so none leaves.
  return (
    <section className="relative aspect-[15/8] overflow-hidden rounded-card border border-line bg-veil bg-linear-to-br from-accent/30 to-accent/5 text-white sm:aspect-[5/2]">
      {previous && count > 1 && (
        <Slide key={move - 1} offer={previous} direction={direction} state="leaving" />
      )}
      {current ? (
        <Slide
          key={move}
          offer={current}
          direction={direction}
          state={move > 0 ? 'entering' : 'still'}
        />
      ) : (
        <p className="grid h-full place-items-center text-white/80">
          {isPending ? 'Cargando ofertas…' : 'Aún no hay ofertas publicadas.'}
        </p>
      )}
      <div className="pointer-events-none absolute inset-x-0 top-0 flex min-h-18 items-center justify-between bg-linear-to-b from-veil/70 to-transparent p-4 pb-8 text-note font-semibold">
        <h2>Ofertas Gran Tarvo</h2>
        {count > 0 && (
          <span className="rounded-full bg-veil/60 px-3 py-1">
            {index + 1}/{count}
          </span>
        )}
      </div>
      {count > 1 && (
        <div className="absolute right-3 bottom-3 flex gap-2">
          <button
            type="button"
            aria-label="Anterior"
            onClick={() => turn(-1)}
            className={arrowClass}
          >
            <ChevronLeft />
          </button>
          <button
            type="button"
            aria-label="Siguiente"
            onClick={() => turn(1)}
            className={arrowClass}
          >
            <ChevronRight />
          </button>
        </div>
      )}
    </section>
  )
}
