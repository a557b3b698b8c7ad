/*
 * Draws the store's cover with its logo and name on top, and below them a row of details with the
 * way to its map. The store's own setting picks one of three sizes, which governs the cover, logo
 * and name together. Both pictures name a fallback as their second source.
 */
import { Clock, Star, Store as StoreSign } from 'lucide-react'
import { mediaUrlVersioned } from '@/core/links/media'
import { safeHref } from '@/core/links/sitePaths'
import { FALLBACK_STORE_COVER, FALLBACK_STORE_LOGO } from '@/core/settings'
import type { Store } from '@/store/records'
import { openLocationSearch, openMapWithAutoClose } from '@/transport/openMap'
import { cx } from '@/ui/cx'
import { Photo } from '@/ui/Photo'
import { StaffShortcut } from './StaffShortcut'

/**
 * The keys are the values that `header_layout` may hold. The header compares its layout with the
 * `compact` object itself, so a copy of that entry would bring the details row back.
 */
const LAYOUTS = {
  compact: {
    cover: 'h-40 md:h-48',
    logo: 'size-14',
    name: 'text-[1.5rem] md:text-[1.875rem]',
  },
  normal: {
    cover: 'h-64 md:h-80',
    logo: 'size-20',
    name: 'text-[1.875rem] md:text-[2.25rem]',
  },
  full: {
    cover: 'h-80 md:h-96',
    logo: 'size-24',
    name: 'text-[2.25rem] md:text-[3rem]',
  },
}

/** The store's name on its own picture. */
export function StoreHeader({ store }: { store: Store }) {
  const { name, logo_url, cover_url, settings } = store
  // Goes into the addresses of both cover and logo. A store without `updated_at` uses its id,
  // which does not change when a picture does.
  const version = store.updated_at ?? store.id
  // Two fallbacks for two cases: a missing setting becomes 'normal' before the lookup, and a value
  // without an entry, such as 'wide', finds undefined and gets the normal layout after it.
  const layout = LAYOUTS[settings?.header_layout ?? 'normal'] ?? LAYOUTS.normal
  return (
    <header
      className={cx(
        'relative flex flex-col justify-end overflow-hidden rounded-card bg-veil text-white',
        layout.cover,
      )}
    >
      <Photo
        isFirstInSight
        sources={[mediaUrlVersioned(cover_url, version), FALLBACK_STORE_COVER]}
        className="absolute inset-0 bg-veil"
      />
      <span className="absolute inset-0 bg-linear-to-t from-veil/90 via-veil/40 to-veil/10" />
      <StaffShortcut store={store} />
      <div className="relative grid gap-2 p-4">
        <div className="flex items-center gap-3">
          <Photo
            isFirstInSight
            sources={[mediaUrlVersioned(logo_url, version), FALLBACK_STORE_LOGO]}
            sign={<StoreSign className="size-1/2" />}
            className={cx('shrink-0 rounded-field', layout.logo)}
          />
          <h1
            className={cx(
              'line-clamp-2 min-w-0 leading-tight font-extrabold tracking-tight wrap-anywhere',
              layout.name,
            )}
          >
            {name}
          </h1>
        </div>
        {layout !== LAYOUTS.compact && (
          <div className="flex min-h-11 flex-wrap items-center gap-x-4 text-note font-semibold [&_svg]:size-4">
            <span className="flex items-center gap-1.5">
              <Star className="fill-current" />
              4.8 (120+)
            </span>
            <span className="flex items-center gap-1.5">
              <Clock />
              30-45 min
            </span>
            <Location location={store.location} />
          </div>
        )}
      </div>
    </header>
  )
}

/**
 * Opens the store's map link if there is one, and otherwise searches for its address. A location
 * that is missing altogether counts as an empty one.
 */
function Location({ location }: Pick<Store, 'location'>) {
  const { address, maps_url, google_maps_url } = location ?? {}
  // An address that `safeHref` turns down with null or undefined gives way to the next, so
  // `google_maps_url` serves when `maps_url` does not.
  const map = safeHref(maps_url) ?? safeHref(google_maps_url)
  // This return is what makes `address!` below hold: past it, a missing map means that there is an
  // address.
  if (!map && !address) return null
  return (
    <button
      type="button"
      onClick={() => (map ? openMapWithAutoClose(map) : openLocationSearch(address!))}
      className="flex min-h-11 items-center gap-1.5 hover:underline"
    >
      📍 Ubicación
      {address && <span className="hidden font-normal text-white/80 md:inline">{address}</span>}
    </button>
  )
}
