/*
 * Sells permanent tower upgrades for Fires, one card for each kind. The levels come from a query,
 * and each card works out its next price from the level owned. A purchase runs through
 * `useGameWrite`, and its answer goes back into the same query, so levels and prices on the cards
 * change together.
 */
import { useQuery } from '@tanstack/react-query'
import { formatAmount } from '@/core/format'
import { useBalance } from '@/core/money/balance'
import { appQueryClient } from '@/core/net/queryClient'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Loaded } from '@/ui/lists/Loaded'
import type { DefenderLevels, UpgradeType } from '../defenceRecords'
import { useGameWrite } from '../play/useGameWrite'
import { buyDefenderUpgrade } from './calls'
import { defenderQueries } from './queries'

/**
 * `type` names the upgrade when buying, and `field` is where its level stands in the player's
 * record. The two are spelled differently, as in 'fireRate' and `fire_rate_level`.
 */
interface Line {
  type: UpgradeType
  field: keyof DefenderLevels
  label: string
  text: string
  /** The price of the first level, in Fires. Each further level costs this much more. */
  price: number
}

/**
 * The percentages in the texts must agree with `multipliersOf` in the engine. There damage and
 * range grow by a fixed 0.2 per level, while the fire rate compounds: two levels above the first
 * give 1.15 * 1.15, about 1.32.
 */
const LINES: Line[] = [
  {
    type: 'damage',
    field: 'damage_level',
    label: '💥 Daño',
    text: '+20% daño por nivel',
    price: 25,
  },
  {
    type: 'range',
    field: 'range_level',
    label: '📡 Alcance',
    text: '+20% rango por nivel',
    price: 30,
  },
  {
    type: 'fireRate',
    field: 'fire_rate_level',
    label: '⚡ Cadencia',
    text: '+15% velocidad por nivel',
    price: 35,
  },
]

/**
 * The price of the next level is the base price times the level owned: damage costs 25 at level 1,
 * 50 at level 2 and 75 at level 3.
 */
const priceOf = ({ price, field }: Line, owned: DefenderLevels) => price * owned[field]

/** Upgrades that are bought with Fires, and count in every later game. */
export function Laboratory() {
  const { fires } = useBalance()
  const levels = useQuery(defenderQueries.levels)
  // One purchase state is shared by all cards, so every button shows as busy while any upgrade is
  // being bought.
  const purchase = useGameWrite({
    name: 'laboratory',
    send: ({ type }: Line) => buyDefenderUpgrade(type),
    state: defenderQueries.levels,
    // The level of the bought line has to have risen. The other levels say nothing about this
    // purchase.
    hasHappened: (before, now, { field }) => now[field] > before[field],
    priceIn: (owned, line) => priceOf(line, owned),
    failure: 'Error al comprar mejora',
    // Puts the new levels straight into the query's cache, so the cards update without another
    // read. Without an answer the cache is left as it is.
    onSuccess: (answer) => {
      if (answer) appQueryClient.setQueryData(defenderQueries.levels.queryKey, answer.upgrades)
    },
  })
  return (
    <>
      <header className="flex flex-wrap items-end justify-between gap-x-6 gap-y-2">
        <div>
          <h1 className="text-title">Laboratorio de Mejoras</h1>
          <p className="text-soft">Mejoras permanentes para todas tus partidas</p>
        </div>
        <p className="text-soft">
          Tu balance: <b className="text-section text-fire">🔥 {formatAmount(fires)}</b>
        </p>
      </header>
      <Loaded read={levels} failure="No pudimos leer tus mejoras">
        {(owned) => (
          <ul className="grid gap-3 md:grid-cols-3">
            {LINES.map((line) => {
              // Worked out again on each render, so the button's label and its check against the
              // balance use the same figure.
              const price = priceOf(line, owned)
              return (
                <li key={line.type}>
                  <Card className="flex flex-wrap items-center gap-3 md:grid">
                    <div className="grow">
                      <h2 className="flex items-baseline justify-between gap-3 text-section">
                        {line.label}
                        <span className="text-note font-semibold text-accent">
                          Nivel {owned[line.field]}
                        </span>
                      </h2>
                      <p className="text-note text-soft">{line.text}</p>
                    </div>
                    <Button
                      isWide
                      isBusy={purchase.isRunning}
                      disabled={fires < price}
                      onClick={() => purchase.run(line)}
                    >
                      Mejorar (🔥 {price})
                    </Button>
                  </Card>
                </li>
              )
            })}
          </ul>
        )}
      </Loaded>
    </>
  )
}
