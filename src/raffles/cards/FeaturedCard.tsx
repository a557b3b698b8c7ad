/*
 * Lays out the large card of a raffle: badges and the cancel button on top, then the name, a
 * ticket with pot, price and free numbers, the sales bar, and the closing date beside a link. It
 * keeps no state. The figures are worked out by stakesOf and salesOf from the raffle passed in,
 * and the shared card parts get the same raffle, so a new raffle object redraws everything
 * together.
 */
import { formatCount, formatDate, formatDecimals } from '@/core/format'
import { mediaUrl } from '@/core/links/media'
import { Badge } from '@/ui/Badge'
import type { Raffle } from '../records'
import './ticket.css'
import { CancelButton, CardFrame, CardName, Description, WayIn } from './cardParts'
import { SalesBar } from './SalesProgress'
import { isPromotion, salesOf, stakesOf } from './stakes'

export function FeaturedCard({ raffle }: { raffle: Raffle }) {
  const { companyConfig, endsAt } = raffle
  // Both are finished texts, sign included, or the fixed words of a prize raffle. The ticket picks
  // the pot's text size by string length: a space and an emoji take three units, so a number of up
  // to six characters keeps text-figure, while "Ver Premio", with ten, gets text-title.
  const { price, pot } = stakesOf(raffle)
  // One sold of three gives 33.33…: the text rounds it to one decimal, the bar gets it unrounded.
  const { available, progress } = salesOf(raffle)
  return (
    <CardFrame>
      <div className="flex items-center justify-end gap-2">
        {companyConfig?.logoUrl && (
          <img
            src={mediaUrl(companyConfig.logoUrl)}
            alt={companyConfig.companyName}
            className="mr-auto size-11 rounded-field object-contain"
          />
        )}
        <Badge tone="warning">DESTACADA</Badge>
        {isPromotion(raffle) && <Badge tone="good">PROMOCIÓN</Badge>}
        <CancelButton raffle={raffle} />
      </div>
      <div className="-mt-2">
        <CardName raffle={raffle} className="text-title" />
        <Description raffle={raffle} />
      </div>
      <div className="raffle-ticket grid grow rounded-card text-note font-semibold text-white">
        <p className="grid content-center px-4 py-3">
          Pote Actual
          <span className={pot.length > 9 ? 'text-title' : 'text-figure'}>{pot}</span>
        </p>
        <div className="my-3 grid content-center gap-1 border-l-2 border-dashed border-white/50 pr-2 pl-4">
          <p className="grid">
            Precio <span className="text-section">{price}</span>
          </p>
          <p className="grid">
            Disponibles <span className="text-section">{formatCount(available)}</span>
          </p>
        </div>
      </div>
      <div className="grid gap-1.5">
        <p className="flex justify-between text-note text-soft">
          Progreso <b className="text-ink">{formatDecimals(progress, 1)}%</b>
        </p>
        <SalesBar progress={progress} />
      </div>
      <div className="flex flex-wrap items-center gap-3">
        <p className="flex-1 text-note text-soft">
          {endsAt ? `Termina ${formatDate(endsAt)}` : 'Sin fecha límite'}
        </p>
        <WayIn raffle={raffle} look="main">
          Participar
        </WayIn>
      </div>
    </CardFrame>
  )
}
