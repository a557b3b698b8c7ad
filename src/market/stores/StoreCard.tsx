/*
 * Draws one store as a picture card that links to its page. The cover, a dark gradient and the
 * text row are stacked inside the link, in that order, so the text stays readable on a bright
 * photo. What varies between lists comes in through optional slots, and an omitted slot leaves no
 * gap. The actions are placed after the link and over it, not inside it, so pressing one of them
 * doesn't follow the link.
 */
import { ChevronRight } from 'lucide-react'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { FALLBACK_STORE_COVER } from '@/core/settings'
import type { PublicStoreSummary } from '@/store/publicStores'
import { Avatar } from '@/ui/Avatar'
import { cx } from '@/ui/cx'
import { Photo } from '@/ui/Photo'
import { cardCoverOf, cardLogoOf } from '../storeListing'

/** A store's cover with its name below. The whole card is a link to the store. */
export function StoreCard({
  store,
  mark,
  note,
  actions,
  fallbackCover = FALLBACK_STORE_COVER,
  tourTarget,
}: {
  store: PublicStoreSummary
  /** Beside the name. */
  mark?: ReactNode
  /** Under the name. */
  note?: string | null
  /** Buttons that lie on the card and don't open it. */
  actions?: ReactNode
  /** Shown when the cover doesn't load. */
  fallbackCover?: string
  /**
   * Ends up in the data-tutorial-target attribute; when undefined, React leaves the attribute out.
   */
  tourTarget?: string
}) {
  const { slug } = store
  const name = store.name || slug
  // Without a cover address no photo is drawn at all, fallback included, and the plain veil
  // background shows. The fallback is only the second source of an existing cover.
  const cover = cardCoverOf(store)
  return (
    <div data-tutorial-target={tourTarget} className="relative text-white">
      <Link
        to={paths.store(slug)}
        className="group relative flex h-44 items-end overflow-hidden rounded-card bg-veil"
      >
        {cover && (
          <Photo
            sources={[cover, fallbackCover]}
            className="absolute inset-0 transition-[scale] duration-200 group-hover:scale-103"
          />
        )}
        <span
          className={cx(
            'absolute inset-0 bg-linear-to-t from-veil/90 via-veil/70 to-transparent',
            note ? 'via-45% to-75%' : 'via-33% to-60%',
          )}
        />
        <span className="relative flex min-w-0 items-end gap-3 p-3.5">
          <Avatar isSquare name={name} src={cardLogoOf(store)} className="size-12" />
          <span className="grid min-h-12 min-w-0 grid-cols-1 content-center">
            <span className="flex items-baseline gap-2">
              <span className="truncate text-section">{name}</span> {mark}
            </span>
            {note && <span className="line-clamp-2 text-note text-white/90">{note}</span>}
            <span className="flex items-center gap-0.5 text-note font-medium">
              Entrar a la tienda <ChevronRight className="size-3.5" />
            </span>
          </span>
        </span>
      </Link>
      {actions && <div className="absolute top-2.5 right-2.5 flex gap-2">{actions}</div>}
    </div>
  )
}
