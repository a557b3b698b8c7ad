/*
 * Draws the row of links and buttons that goes with an invoice and is hidden in print. The way
 * back comes from the `from` query parameter, the map button from the store's location and the
 * print button from the caller's callback. Nothing is fetched or kept here, so each render follows
 * the URL and the props alone.
 */
import { ArrowLeft, ClipboardList, MapPin, Printer, ReceiptText } from 'lucide-react'
import type { ReactNode } from 'react'
import { Link, useSearchParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { safeHref } from '@/core/links/sitePaths'
import type { Store } from '@/store/records'
import { openLocationSearch, openMapWithAutoClose } from '@/transport/openMap'
import { Button, buttonClass } from '@/ui/Button'
import { cx } from '@/ui/cx'

/** The way back to the page from which the invoice was opened. */
function useWayBack(slug: string) {
  const [params] = useSearchParams()
  const from = params.get('from')
  // `from` is only compared with known words and never used as a path, so the URL can't send the
  // link elsewhere. A missing or different word leads to the store's own page.
  if (from === 'orders') return { label: 'Volver a mis pedidos', path: paths.myOrders }
  if (from === 'reports')
    return { label: 'Volver a pedidos', path: paths.dashboard(slug, 'orders') }
  return { label: 'Volver a la tienda', path: paths.store(slug) }
}

/** Texts that a phone leaves out, to show only the icons. */
const Words = ({ children }: { children: ReactNode }) => (
  <span className="max-lg:sr-only">{children}</span>
)

export function InvoiceToolbar({
  slug,
  location,
  onPrint,
}: {
  slug: string
  location: Store['location']
  /** Undefined until there is something to print. */
  onPrint?: () => void
}) {
  const back = useWayBack(slug)
  // With `||`, an empty `maps_url` also gives way to `google_maps_url`.
  const map = safeHref(location?.maps_url || location?.google_maps_url)
  const address = location?.address
  // A map link wins over the address, which is only searched for. With neither, this stays
  // undefined and the button isn't drawn.
  const openLocation = map
    ? () => openMapWithAutoClose(map)
    : address
      ? () => openLocationSearch(address)
      : undefined
  const quiet = buttonClass({ look: 'quiet', size: 'small' })
  return (
    <div className="flex items-center gap-2 print:hidden">
      <Link to={back.path} className={cx(buttonClass({ look: 'plain', size: 'small' }), 'px-0!')}>
        <ArrowLeft />
        {back.label}
      </Link>
      <span className="flex-1" />
      {openLocation && (
        <Button look="quiet" size="small" icon={<MapPin />} onClick={openLocation}>
          <Words>Ubicación de la tienda</Words>
        </Button>
      )}
      <Link to={paths.myOrders} className={quiet}>
        <ReceiptText />
        <Words>Mis pedidos</Words>
      </Link>
      <Link to={paths.dashboard(slug, 'orders')} className={cx(quiet, 'max-lg:hidden')}>
        <ClipboardList />
        Pedidos
      </Link>
      <Button size="small" icon={<Printer />} disabled={!onPrint} onClick={onPrint}>
        <Words>Descargar / PDF</Words>
      </Button>
    </div>
  )
}
