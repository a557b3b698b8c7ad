/*
 * Shows a ride quote as figures, a choice between its routes, and a map. The quote and the chosen
 * index are turned into figures by rideFigures, and the parent holds that index, so choosing a
 * card goes up through onChoose and comes back as new figures. A quote with a single route gets no
 * cards.
 */
import { formatAmount, formatDecimals } from '@/core/format'
import type { TransportQuote } from '@/transport/records'
import { ChoiceCard } from '@/ui/fields/ChoiceCard'
import { Figures } from '@/ui/Figures'
import { QuotedRoute } from './QuotedRoute'
import { rideFigures } from './rideFigures'

/**
 * Only limits the cards, which stand in three columns. A route after the third could still be the
 * chosen one, but no card would be marked for it.
 */
const MOST_SHOWN = 3

/** The price for the passenger and the driver's earnings, for each route. */
export function QuotedRide({
  quote,
  chosen,
  onChoose,
}: {
  quote: TransportQuote
  /** The index of the chosen route. */
  chosen: number
  /**
   * Gets a position in the full list of routes. The cards are cut from the start of that list, so
   * their own index is the same number: the card "Ruta 2" passes 1.
   */
  onChoose: (route: number) => void
}) {
  const { routes, route, from, to, hasMap, ...figures } = rideFigures(quote, chosen)
  return (
    <>
      <Figures
        figures={[
          { label: 'Distancia (km)', value: formatDecimals(figures.distance, 3) },
          { label: 'Total cliente (🔥)', value: formatAmount(figures.fare), isTotal: true },
          { label: 'Comisión (🔥)', value: formatAmount(figures.commission) },
          { label: 'Pago transportista (🔥)', value: formatAmount(figures.payout) },
        ]}
      />
      {routes.length > 1 && (
        <div role="group" aria-label="Rutas" className="grid grid-cols-3 gap-2">
          {routes.slice(0, MOST_SHOWN).map((one, index) => (
            <ChoiceCard
              key={index}
              label={`Ruta ${index + 1}`}
              note={
                <>
                  {formatDecimals(one.distance_km, 3)} km
                  <span className="block">{formatAmount(one.gross_fare_fires)} 🔥</span>
                </>
              }
              isChosen={one === route}
              onClick={() => onChoose(index)}
            />
          ))}
        </div>
      )}
      {hasMap && <QuotedRoute from={from} to={to} geometry={route?.geometry} />}
    </>
  )
}
