/*
 * Shows two counters of a store beside its public link and a button that downloads a QR code. The
 * counters come from a metrics query by the store's id, while the link and the QR code are built
 * from the slug alone, so these two work before the query has answered.
 */
import { useQuery } from '@tanstack/react-query'
import { QrCode } from 'lucide-react'
import { formatCount } from '@/core/format'
import { storeQrUrl } from '@/core/links/links'
import { paths } from '@/core/links/paths'
import { downloadQrForUrl } from '@/core/links/qr'
import type { Store } from '@/store/records'
import { storeQueries } from '@/store/storeQueries'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { FigureCard, figureOf } from '@/ui/FigureCard'

/** How many people find the store, and the two links to it. */
export function StoreFigures({ store: { id, slug } }: { store: Store }) {
  // One query result feeds both figures. figureOf is given the whole result, not just its data,
  // and each callback only picks and formats its own count.
  const metrics = useQuery(storeQueries.metrics(id))
  return (
    <div className="grid grid-cols-1 gap-4 @3xl:grid-cols-2">
      <FigureCard
        figures={[
          {
            label: 'Vistas de la tienda',
            ...figureOf(metrics, ({ views_count }) => ({ value: formatCount(views_count) })),
          },
          {
            label: 'Clientes registrados',
            ...figureOf(metrics, ({ customers_count }) => ({
              value: formatCount(customers_count),
            })),
          },
        ]}
      />
      <Card className="flex flex-wrap items-center justify-between gap-3">
        <div className="grid min-w-0">
          <span className="text-note font-medium text-soft">Link público</span>
          <a
            href={paths.store(slug)}
            target="_blank"
            rel="noopener noreferrer"
            className="truncate py-1 font-semibold text-accent hover:underline"
          >
            {paths.store(slug)}
          </a>
        </div>
        <Button
          look="quiet"
          size="small"
          icon={<QrCode />}
          onClick={() => void downloadQrForUrl(storeQrUrl(slug), `tienda-${slug}-qr.png`)}
        >
          Descargar QR de la tienda
        </Button>
      </Card>
    </div>
  )
}
