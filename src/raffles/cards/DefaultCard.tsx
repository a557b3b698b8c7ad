/*
 * Draws a raffle as a full card: visibility and status on top, then name, host and description,
 * price and pot, and sales. `stakesOf` and `salesOf` derive the texts and figures, while the parts
 * from `cardParts` receive the raffle whole. The caller may add its own `action` beside `WayIn`.
 * Statuses and visibilities without an entry have fallbacks, so the card can still be drawn.
 */
import { Building2, Globe, Lock } from 'lucide-react'
import type { ReactNode } from 'react'
import { formatCount, formatDate } from '@/core/format'
import { Badge } from '@/ui/Badge'
import { RAFFLE_STATUS_COLORS, RAFFLE_STATUS_LABELS } from '../constants'
import type { Raffle } from '../records'
import { CancelButton, CardFrame, CardName, Description, WayIn } from './cardParts'
import { SalesBar } from './SalesProgress'
import { isPromotion, salesOf, stakesOf } from './stakes'

const VISIBILITIES = {
  public: { Icon: Globe, name: 'Pública' },
  private: { Icon: Lock, name: 'Privada' },
  company: { Icon: Building2, name: 'Empresa' },
}

function StatusBadge({ status }: Pick<Raffle, 'status'>) {
  // A status without an entry takes the draft colour and appears below as its raw value. The tint
  // appends `29` to the colour as hex alpha, 41 of 255 or about 16 percent, so the colours must be
  // written as `#rrggbb`.
  const colour = RAFFLE_STATUS_COLORS[status] ?? RAFFLE_STATUS_COLORS.draft
  return (
    // Only a tint of the colour: text isn't readable on every colour in full.
    <span
      className="flex items-center gap-1.5 rounded-full px-2.5 py-1 text-note font-semibold"
      style={{ background: `${colour}29` }}
    >
      <span className="size-2 shrink-0 rounded-full" style={{ background: colour }} />
      {RAFFLE_STATUS_LABELS[status] ?? status}
    </span>
  )
}

export function DefaultCard({ raffle, action }: { raffle: Raffle; action?: ReactNode }) {
  const { price, pot } = stakesOf(raffle)
  // The bar gets `progress` as it is and only the text is rounded: 66.6 is shown as 67%.
  const { available, progress } = salesOf(raffle)
  // An unlisted visibility is shown as public. The name is lower case, yet `<visibility.Icon>`
  // counts as a component in JSX because of its dot.
  const visibility = VISIBILITIES[raffle.visibility] ?? VISIBILITIES.public
  return (
    <CardFrame>
      <div className="flex items-center">
        <span className="mr-auto flex items-center gap-1.5 pr-2 text-note text-soft">
          <visibility.Icon className="size-3.5" />
          {visibility.name}
        </span>
        <StatusBadge status={raffle.status} />
        <CancelButton raffle={raffle} />
      </div>
      <div className="grid grow content-start justify-items-start gap-1">
        <CardName raffle={raffle} className="text-section" />
        <p className="text-note text-faint">por @{raffle.hostUsername}</p>
        {isPromotion(raffle) && <Badge tone="good">Promoción</Badge>}
        <Description raffle={raffle} />
      </div>
      <p className="flex flex-wrap items-baseline justify-between gap-x-3">
        <span className="text-soft">
          Precio: <b className="text-ink">{price}</b>
        </span>
        <span className={raffle.mode === 'prize' ? 'text-section text-accent' : 'text-title'}>
          {pot}
        </span>
      </p>
      <div className="grid gap-1.5 text-note text-soft">
        <p className="flex justify-between">
          <span>{formatCount(raffle.numbersSold)} vendidos</span>
          <span>{formatCount(available)} disponibles</span>
        </p>
        <SalesBar progress={progress} />
        <p className="flex justify-between">
          <span>{formatDate(raffle.createdAt)}</span>
          <span>{Math.round(progress)}% completado</span>
        </p>
      </div>
      <div className="flex items-center gap-2">
        <WayIn raffle={raffle} look="quiet">
          Ver Detalles
        </WayIn>
        {action}
      </div>
    </CardFrame>
  )
}
