/*
 * Renders a chat message as a header above either a text bubble or a product card. The metadata
 * decides between the two: if a card can be read from it, the message's text isn't shown. The
 * store's slug and logo are handed on to the card, which links to the store and the product only
 * if there is a slug.
 */
import { Clock } from 'lucide-react'
import type { MouseEvent } from 'react'
import { Link, useNavigate } from 'react-router'
import { formatTime, formatUsd } from '@/core/format'
import { productShareUrl } from '@/core/links/links'
import { mediaUrl } from '@/core/links/media'
import { paths } from '@/core/links/paths'
import { Avatar } from '@/ui/Avatar'
import { cx } from '@/ui/cx'
import { type ProductCardData, readProductCard } from './productCard'

export interface ChatMessageProps {
  username?: string
  message?: string
  timestamp?: string | number | Date | null
  isOwn?: boolean
  /**
   * Has no effect on an anonymous message.
   */
  showUsername?: boolean
  isAnonymous?: boolean
  isBot?: boolean
  /**
   * The error colours win over those of an own message or of the bot.
   */
  isError?: boolean
  /** Written here, and not known to have arrived yet. */
  isOnItsWay?: boolean
  /** Additional data of the message, as an object or as JSON text. */
  metadata?: unknown
  /** The store of this conversation. Product cards lead to it. */
  storeSlug?: string | null
  /**
   * Preferred to the logo in the card's data, which is used if this one is empty.
   */
  storeLogo?: string | null
}

/** One message of any chat: a text, or a product that a store recommends. */
export function ChatMessage({
  username,
  message,
  timestamp,
  isOwn = false,
  showUsername = true,
  isAnonymous = false,
  isBot = false,
  isError = false,
  isOnItsWay = false,
  metadata,
  storeSlug,
  storeLogo,
}: ChatMessageProps) {
  const card = readProductCard(metadata)
  // The username of an anonymous message is not shown, whatever `showUsername` says: 'Ana' becomes
  // 'Anónimo', and above a product card there is no author at all.
  const author = isAnonymous ? !card && 'Anónimo' : showUsername && username
  // If this is empty and there is no author either, the whole header goes, and with it the clock
  // of a message on its way.
  const time = formatTime(timestamp)
  return (
    <article className={cx('grid w-fit max-w-[85%] grid-cols-1 gap-1', isOwn && 'ml-auto')}>
      {(author || time) && (
        <header className={cx('flex items-baseline gap-2 px-1 text-note', isOwn && 'justify-end')}>
          {isOnItsWay && (
            <Clock aria-label="Enviando…" className="size-3.5 self-center text-soft" />
          )}
          {author && (
            <span className="min-w-0 truncate font-semibold text-soft">
              {isBot && '🤖 '}
              {author}
            </span>
          )}
          {time && <time className="text-faint">{time}</time>}
        </header>
      )}
      {card ? (
        <ProductCard card={card} storeSlug={storeSlug} storeLogo={storeLogo} />
      ) : (
        <p
          className={cx(
            'w-fit rounded-card border px-3.5 py-2 wrap-anywhere whitespace-pre-wrap',
            isOwn && 'ml-auto',
            isAnonymous && 'italic',
            isError
              ? 'border-bad bg-bad/10 text-bad'
              : isOwn
                ? 'rounded-tr-md border-accent bg-accent text-on-accent'
                : cx('rounded-tl-md bg-raised', isBot ? 'border-accent' : 'border-line'),
          )}
        >
          {message}
        </p>
      )}
    </article>
  )
}

/**
 * Without a slug, logo and product are plain content. A product without an id isn't a link either,
 * but its logo still leads to the store.
 */
function ProductCard({
  card: { product, store_logo },
  storeSlug,
  storeLogo,
}: { card: ProductCardData } & Pick<ChatMessageProps, 'storeSlug' | 'storeLogo'>) {
  const navigate = useNavigate()
  const openHere = (event: MouseEvent) => {
    // The link has the public address, for copying. A plain press stays in the application.
    if (!storeSlug || event.ctrlKey || event.metaKey || event.shiftKey) return
    // Without this the browser would follow the link's address as well. It comes after the check
    // above, so that a press with Ctrl, Meta or Shift keeps the browser's own behaviour.
    event.preventDefault()
    // The product takes the place of the current history entry, so going back doesn't lead to the
    // screen where the card was pressed.
    void navigate(paths.storeProduct(storeSlug, String(product.id)), { replace: true })
  }
  const logo = (
    <Avatar
      name="Tienda"
      src={mediaUrl(storeLogo || store_logo)}
      fallback="🏬"
      className="size-11"
    />
  )
  const details = (
    <>
      <Avatar
        isSquare
        name={product.name}
        src={mediaUrl(product.image_url)}
        fallback="📦"
        className="size-16 text-title"
      />
      <span className="min-w-0">
        <span className="block font-semibold wrap-anywhere">{product.name}</span>
        <span className="block font-bold">{formatUsd(product.price)}</span>
        <span className="block text-note font-semibold text-accent">Ver Detalle</span>
      </span>
    </>
  )
  return (
    <div className="flex items-center gap-2 rounded-card border border-line bg-panel p-2">
      {storeSlug ? (
        <Link to={paths.store(storeSlug)} title="Ir a la tienda" aria-label="Ir a la tienda">
          {logo}
        </Link>
      ) : (
        logo
      )}
      {storeSlug && product.id ? (
        <a
          href={productShareUrl(storeSlug, product.id)}
          onClick={openHere}
          className="flex min-w-0 items-center gap-3"
        >
          {details}
        </a>
      ) : (
        <span className="flex min-w-0 items-center gap-3">{details}</span>
      )}
    </div>
  )
}
